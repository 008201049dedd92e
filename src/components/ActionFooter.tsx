import { useEffect, useState } from 'react';
import { StyleSheet, View, type ViewProps } from 'react-native';
import type { IconName } from '~/headless/Glyph';
import { useTranslation } from '~/i18n';
import { ActionList, type FooterAction } from './ActionList';
import { Button } from './Button';
import { Row } from './Stack';
import { setTestID } from './testIds';
import { type ThemeColor, theme } from './theme';

interface ActionFooterProps extends ViewProps {
  /** The main button runs a single action. Several actions open as a list above the button. */
  actions?: FooterAction[];
  onAction?: (value: string) => void;
  /** A button is only shown if it has a handler. */
  onSubmit?: () => void;
  onCancel?: () => void;
  onDelete?: () => void;
  loading?: boolean;
  cancelLabel?: string;
  /** By default "Save". Empty while the text isn't known yet: then the button can't be pressed. */
  submitLabel?: string;
  /** Icons of the modal form. */
  cancelIcon?: IconName;
  submitIcon?: IconName;
  isSubmitDisabled?: boolean;
  showActions?: boolean;
  /** The compact form for dialogs: a simple row of buttons. */
  isModal?: boolean;
  backgroundSubmit?: ThemeColor;
  acceptTestId?: string;
  cancelTestId?: string;
  deleteTestId?: string;
}

/** The bar at the bottom of forms and orders: delete, cancel and the main button with its actions. */
export function ActionFooter({
  actions = [],
  onAction,
  onSubmit,
  onCancel,
  onDelete,
  loading,
  cancelLabel,
  submitLabel,
  cancelIcon,
  submitIcon,
  isSubmitDisabled,
  showActions = true,
  isModal = false,
  backgroundSubmit,
  acceptTestId,
  cancelTestId,
  deleteTestId,
  style,
  ...rest
}: ActionFooterProps) {
  const { t } = useTranslation();
  const [isOpen, setOpen] = useState(false);
  const [height, setHeight] = useState<number>(theme.dimensions.FOOTER_HEIGHT);
  const onlyAction = showActions && actions.length === 1 ? actions[0] : undefined;
  const hasList = showActions && actions.length > 1 && !isModal;
  useEffect(() => {
    if (!hasList) setOpen(false);
  }, [hasList]);

  function submit() {
    if (hasList) setOpen(!isOpen);
    else if (onlyAction) onAction?.(onlyAction.value);
    else onSubmit?.();
  }

  const remove = onDelete && (
    <Button
      {...setTestID(deleteTestId)}
      label={t('commons:delete')}
      background="red500"
      onPress={onDelete}
      style={styles.button}
    />
  );
  const cancel = onCancel && (
    <Button
      {...setTestID(cancelTestId)}
      label={cancelLabel ?? t('commons:cancel')}
      icon={isModal ? cancelIcon : undefined}
      background="grey300"
      color={isModal ? 'black' : 'primary'}
      onPress={onCancel}
      style={styles.button}
    />
  );
  const mainLabel = onlyAction?.label ?? submitLabel ?? t('commons:save');
  const main = onSubmit && (
    <Button
      {...setTestID(acceptTestId)}
      aria-expanded={hasList ? isOpen : undefined}
      {...(!mainLabel && { 'aria-label': t('commons:loading') })}
      label={mainLabel}
      icon={isModal ? submitIcon : hasList ? 'chevron-up' : undefined}
      iconAlignment={isModal ? 'start' : 'end'}
      color="white"
      background={backgroundSubmit}
      disabled={isSubmitDisabled}
      loading={loading || !mainLabel}
      onPress={submit}
      style={[styles.button, !isModal && styles.fill]}
    />
  );

  if (isModal)
    return (
      <Row justify="flex-end" style={styles.modal}>
        {remove}
        {remove && <View style={styles.fill} />}
        {cancel}
        {main}
      </Row>
    );
  return (
    <>
      {hasList && (
        <ActionList
          actions={actions}
          isOpen={isOpen}
          footerHeight={height}
          onClose={() => setOpen(false)}
          onChoose={value => {
            setOpen(false);
            onAction?.(value);
          }}
        />
      )}
      <View
        {...rest}
        onLayout={({ nativeEvent }) => setHeight(nativeEvent.layout.height)}
        style={[styles.bar, { minHeight: theme.dimensions.FOOTER_HEIGHT }, style]}
      >
        <Row align="stretch" justify="center" style={styles.row}>
          {remove}
          {cancel}
          {main}
        </Row>
      </View>
    </>
  );
}

const styles = StyleSheet.create({
  /** Below the page, or at the window's bottom if the page is short. The actions open from behind it. */
  bar: {
    zIndex: 1001,
    marginTop: 'auto',
    justifyContent: 'center',
    paddingHorizontal: 24,
    borderTopWidth: 1,
    borderColor: theme.colors.grey50,
    backgroundColor: theme.colors.white,
    boxShadow: '0 -1px 4px rgba(0, 0, 0, 0.15)',
  },
  /** Large texts need more than one line of buttons. */
  row: { flexWrap: 'wrap', rowGap: 8, paddingVertical: 6 },
  /** The buttons end where the fields above them do, 20 points from the edge of the dialog. */
  modal: { flexWrap: 'wrap', rowGap: 8, width: '100%', paddingVertical: 6, paddingHorizontal: 15 },
  button: { marginHorizontal: 5 },
  fill: { flexGrow: 1 },
});
