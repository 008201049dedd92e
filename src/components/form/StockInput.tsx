/*
 * Draws a quantity field with optional tags, a label, the available amount, a unit and a remove
 * button. The props are first reduced to an error text, a lock and a colour, and the markup reads
 * those. Nothing typed is kept here: the text goes to the change handler, and the field shows it
 * once the caller passes it back as the value. The box and the field inside it share one ref.
 */
import { StyleSheet, View } from 'react-native';
import { truncateLeadingZeros } from '~/core/helpers/numbers';
import { capitalizeFirstLetter } from '~/core/helpers/text';
import { generateKey } from '~/core/labels';
import { useFieldRef } from '~/headless/inputs/useFieldRef';
import { useInputAria } from '~/headless/inputs/useInputAria';
import { ownColour } from '~/headless/ownColour';
import { useTranslation } from '~/i18n';
import { Button } from '../Button';
import { Row } from '../Stack';
import { Tag } from '../Tag';
import { Text } from '../Text';
import { theme } from '../theme';
import { Field, type TextProps } from './Field';
import { FieldBox } from './FieldBox';
import { getErrorText } from './InputFrame';
import { Picker } from './Picker';

interface Props extends TextProps {
  /**
   * A falsy value leaves the field empty, so the number 0 shows the placeholder, while the text
   * "0" is shown as typed.
   */
  value?: string | number | null;
  /** How much there is. */
  threshold?: number;
  /** Marks the entry. */
  selected?: boolean;
  /**
   * Stands in a disabled picker whose one choice is the unit itself, so it can be read but not
   * changed here.
   */
  unit?: string;
  /**
   * The row of tags is drawn if this or the bin is given, and each of the two gets its own tag.
   */
  productId?: string;
  /** The storage bin. */
  bin?: string;
  /** The quantity of a product that has any is the sum of theirs, so it can't be typed. */
  batches?: unknown[];
  /** The label of the button that removes the entry. */
  actionText?: string;
  /**
   * The button needs this handler and an entry that isn't disabled. Batches don't hide it, so an
   * entry with a computed quantity can still be removed.
   */
  onActionPress?: () => void;
}

/** The quantity of a product against its stock. Its value is the text as it was typed. */
export function StockInput({ value, onChange, onChangeText = onChange, threshold, unit, ...props }: Props) {
  // The style belongs to the outer view and the ref goes through the hook, so neither may stay in
  // the props that are spread on the field. The default for the batches covers undefined only, not
  // null.
  const { selected, productId, bin, batches = [], actionText, onActionPress, ref, style, ...rest } = props;
  const { label, disabled = false } = rest;
  const { t } = useTranslation();
  // An empty text counts as no error: neither the red colours nor the message appear.
  const error = getErrorText(rest.error);
  // The hook gets the error as text in place of the one in the props. Its id is set on the message
  // below the row.
  const { aria, errorId } = useInputAria({ ...rest, error });
  const field = useFieldRef(ref);
  // One batch is enough. With two batches and no disabled flag the field can't be edited and turns
  // grey, yet the remove button stays, since that looks at the disabled flag alone.
  const isLocked = disabled || batches.length > 0;
  // For the label and the threshold. The number picks its own colour, and there the lock wins over
  // the error: a locked entry with an error has a grey number between a red label and a red
  // message.
  const color = error ? 'red500' : 'grey500';
  // The double negations matter: an empty string as a child of a native view would be an error,
  // false draws nothing. The threshold is compared with undefined instead, so that a stock of 0 is
  // still shown.
  return (
    <View style={[styles.input, style]}>
      {selected && <View {...ownColour} style={styles.selected} />}
      {!!(productId || bin) && (
        <Row style={styles.tags}>
          {!!productId && (
            <Tag type="contained" background="grey300" color="grey700" label={generateKey(productId)} />
          )}
          {!!bin && (
            <Tag type="contained" background="blueGrey50" color="blueGrey500" label={generateKey(bin)} />
          )}
        </Row>
      )}
      {!!label && (
        <Text type="body2" color={color} numberOfLines={1} style={styles.label}>
          {label}
        </Text>
      )}
      <Row style={styles.row}>
        <FieldBox
          field={field}
          disabled={isLocked}
          style={[styles.box, !!error && styles.wrong, isLocked && styles.locked]}
        >
          <Field
            selectTextOnFocus={!batches.length}
            placeholder="0"
            {...rest}
            {...aria}
            ref={field}
            keyboardType="decimal-pad"
            editable={!isLocked}
            value={value ? String(value) : ''}
            onChangeText={onChangeText}
            style={[
              theme.typography.body2,
              styles.field,
              { color: theme.colors[isLocked ? 'grey500' : error ? 'red500' : 'black'] },
            ]}
          />
          {threshold !== undefined && (
            <Text type="body2" color={color}>
              / {truncateLeadingZeros(threshold, true)}
            </Text>
          )}
        </FieldBox>
        {!!unit && (
          <Picker
            aria-label={t('screens:Products.unit')}
            value={unit}
            values={[{ key: unit, value: unit, title: unit }]}
            disabled
          />
        )}
        {onActionPress && !disabled && (
          <Button
            type="text"
            color="red500"
            icon="trash-can"
            iconAlignment="end"
            iconSize={18}
            label={capitalizeFirstLetter(actionText)}
            labelType="caption"
            textStyle="none"
            aria-label={actionText ? undefined : t('commons:remove')}
            onPress={onActionPress}
          />
        )}
      </Row>
      {!!error && (
        <Text id={errorId} type="body2" color="red500" aria-live="polite">
          {error}
        </Text>
      )}
    </View>
  );
}

/**
 * The mark of a selected entry is 5 wide and starts 10 to the left of the entry, so it ends 5
 * before the edge. Being absolute, it moves nothing else, but it needs that room in the parent.
 */
const styles = StyleSheet.create({
  input: { gap: 6 },
  selected: {
    position: 'absolute',
    top: 0,
    bottom: 0,
    left: -10,
    width: 5,
    backgroundColor: theme.colors.main,
  },
  tags: { flexWrap: 'wrap', gap: 6 },
  label: { maxWidth: '75%' },
  row: { flexWrap: 'wrap', gap: 10 },
  /** Keeps room for the numbers. What doesn't fit beside it stands below. */
  box: {
    flexGrow: 1,
    flexShrink: 1,
    flexBasis: 130,
    gap: 6,
    minHeight: 48,
    paddingHorizontal: 10,
    borderWidth: 2,
    borderColor: theme.colors.grey100,
  },
  wrong: { borderColor: theme.colors.red500 },
  locked: { backgroundColor: theme.colors.grey100 },
  field: { flex: 1, minWidth: 0, height: '100%' },
});
