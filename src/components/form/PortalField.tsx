/*
 * Draws a framed field with a text and an icon, and opens whatever children it is given in a
 * pop-over anchored to it. It knows nothing of the value behind the text: the caller formats the
 * text and handles changes within the children. A press asks the portal to show itself, and the
 * portal's events then set the open state that screen readers are told about.
 */
import { type ReactNode, type Ref, type RefObject, useRef, useState } from 'react';
import { StyleSheet, View, type ViewStyle } from 'react-native';
import type { IconName } from '~/headless/Glyph';
import { useInputAria } from '~/headless/inputs/useInputAria';
import { Choice } from '~/kit/inputs/Choice';
import { Icon } from '../Icon';
import { CustomPortal, type CustomPortalHandle } from '../overlays/CustomPortal';
import type { CustomPortalPosition } from '../overlays/placePortal';
import { Text } from '../Text';
import { setTestID } from '../testIds';
import { type TextType, type ThemeColor, theme } from '../theme';
import { type FrameProps, getErrorText, InputFrame } from './InputFrame';

/** Properties that the inputs for dates and for times have in common. */
export interface PortalFieldProps extends Omit<FrameProps, 'value' | 'children' | 'component' | 'onPress'> {
  position?: CustomPortalPosition;
  onClose?: () => void;
  onBlur?: () => void;
  /** Test ids of the field and of its text. */
  inputContainerId?: string;
  labelId?: string;
  ref?: Ref<View>;
}

interface Props extends PortalFieldProps {
  /**
   * Also added to the name for screen readers: with the name 'Start' and the text '08:00' they get
   * 'Start 08:00'. An empty part is left out.
   */
  text: string;
  textType: TextType;
  /**
   * Applies only while the field is enabled, since a disabled one is grey.
   */
  textColor?: ThemeColor;
  icon: IconName;
  /**
   * Comes last among the field's styles, so it wins over the defaults and over the look of a
   * disabled field.
   */
  look: ViewStyle;
  minWidth: number;
  maxHeight?: number;
  children: ReactNode;
}

/** A field that shows a text and opens a pop-over beside it. */
export function PortalField({ text, textType, textColor = 'primary', icon, look, ref, ...props }: Props) {
  // What remains in `frame` goes to the frame and to the hook for the aria properties. A new
  // property meant for the pop-over alone has to be taken out here.
  const { minWidth, maxHeight, children, position, onClose, onBlur, inputContainerId, labelId, ...frame } =
    props;
  const { disabled } = frame;
  // The hook gets the error as a text, the same one that the frame shows under `errorId`.
  const { aria, errorId } = useInputAria({ ...frame, error: getErrorText(frame.error) });
  const portal = useRef<CustomPortalHandle>(null);
  const [isOpen, setOpen] = useState(false);
  // Two refs are at work: the portal's one marks the outer view as the anchor, and the caller's
  // one points to the element that can be pressed and focused.
  const field = (anchorRef: RefObject<View | null>) => (
    <View ref={anchorRef}>
      <Choice
        {...setTestID(inputContainerId)}
        ref={ref}
        role="combobox"
        aria-haspopup="dialog"
        aria-expanded={isOpen}
        {...aria}
        aria-label={[aria['aria-label'], text].filter(Boolean).join(' ')}
        disabled={disabled}
        onPress={() => portal.current?.show()}
        style={[styles.field, disabled && styles.disabled, look]}
      >
        <Text
          type={textType}
          color={disabled ? 'grey500' : textColor}
          {...setTestID(labelId)}
          style={styles.text}
        >
          {text}
        </Text>
        <Icon name={icon} size={18} color={disabled ? 'grey300' : 'grey700'} />
      </Choice>
    </View>
  );
  return (
    <InputFrame {...frame} errorId={errorId} component="dropdown">
      <CustomPortal
        ref={portal}
        renderHeader={field}
        position={position}
        fullScreen={false}
        minWidth={minWidth}
        maxWidth={480}
        maxHeight={maxHeight}
        onOpen={() => setOpen(true)}
        onClose={() => {
          // The caller's `onBlur` runs when the pop-over closes, not when the field loses the
          // focus on opening it.
          setOpen(false);
          onClose?.();
          onBlur?.();
        }}
      >
        {children}
      </CustomPortal>
    </InputFrame>
  );
}

const styles = StyleSheet.create({
  field: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    minHeight: 48,
    paddingHorizontal: 10,
    borderRadius: 4,
    backgroundColor: theme.colors.white,
  },
  disabled: { backgroundColor: 'transparent' },
  text: { flex: 1 },
});
