import { useState } from 'react';
import { Pressable, StyleSheet } from 'react-native';
import { afterPress } from '~/device/afterPress';
import { useFieldRef } from '~/headless/inputs/useFieldRef';
import { useInputAria } from '~/headless/inputs/useInputAria';
import { ownColour } from '~/headless/ownColour';
import { useTranslation } from '~/i18n';
import { Icon } from '../Icon';
import { Text } from '../Text';
import { theme } from '../theme';
import { Field, type TextProps } from './Field';
import { FieldBox } from './FieldBox';
import { getBorder, getErrorText, InputFrame } from './InputFrame';

interface Props extends Omit<TextProps, 'onChange' | 'onChangeText'> {
  value?: string | string[];
  /** Receives the whole new list. */
  onChangeText?: (tags: string[]) => void;
  onChange?: (tags: string[]) => void;
  /** The field refuses a tag that doesn't match. */
  pattern?: RegExp;
  /** The characters that end a tag: a comma or a semicolon, unless tags may contain them. */
  separators?: RegExp;
  /** Turns the typed text into the tag. */
  read?: (text: string) => string;
  /** Tags for which this answers false are red. */
  isValid?: (tag: string) => boolean;
}

/** An input for a list of short texts. A separator, Enter or leaving the field adds the typed text to the list. */
export function TagInput({
  value,
  onChangeText,
  onChange,
  pattern,
  separators = /[,;]/,
  read = text => text,
  isValid = () => true,
  ref,
  ...props
}: Props) {
  const { label, disabled, error, editable = true, ...rest } = props;
  const { t } = useTranslation();
  const { aria, errorId } = useInputAria({ label, error: getErrorText(error) });
  const field = useFieldRef(ref);
  const [pending, setPending] = useState('');
  const tags = [value || []].flat();
  const change = onChangeText ?? onChange;

  /** Adds the texts between the separators. What follows the last one is still being typed. */
  const commit = (text: string, typed = '') => {
    const added = text
      .split(separators)
      .map(tag => read(tag.trim()))
      .filter(Boolean);
    if (added.length) change?.([...tags, ...added]);
    setPending(typed);
  };
  const edit = (text: string) => {
    if (pattern && text.split(separators).some(tag => tag && tag.search(pattern) < 0)) return;
    const isPasted = text.length > pending.length + 2;
    const typed = isPasted ? '' : (text.split(separators).at(-1) ?? '');
    if (text.length > 1 && separators.test(text))
      commit(text.slice(0, text.length - typed.length), typed.trim());
    else setPending(text);
  };
  return (
    <InputFrame label={label} error={error} errorId={errorId}>
      <FieldBox
        field={field}
        disabled={disabled}
        style={[
          styles.box,
          tags.length > 0 && styles.belowLabel,
          getBorder(Boolean(getErrorText(error)), disabled),
        ]}
      >
        {tags.map((tag, index) => (
          <Pressable
            // biome-ignore lint/suspicious/noArrayIndexKey: the same text may stand there twice
            key={index}
            role="button"
            aria-label={`${t('commons:remove')} ${tag}`}
            aria-description={isValid(tag) ? undefined : t('validation:mixed.invalidFormat')}
            {...(!isValid(tag) && ownColour)}
            disabled={disabled}
            onPress={() => change?.(tags.filter((_, place) => place !== index))}
            style={[styles.tag, !isValid(tag) && styles.invalid]}
          >
            <Text type="caption" color={isValid(tag) ? 'primary' : 'white'}>
              {tag}
            </Text>
            {!disabled && <Icon name="close-circle" size={16} color={isValid(tag) ? undefined : 'white'} />}
          </Pressable>
        ))}
        <Field
          {...rest}
          {...aria}
          ref={field}
          editable={!disabled && editable}
          submitBehavior="submit"
          value={pending}
          onChangeText={edit}
          onSubmitEditing={() => commit(pending)}
          onBlur={event => {
            afterPress(() => commit(pending));
            rest.onBlur?.(event);
          }}
          style={styles.field}
        />
      </FieldBox>
    </InputFrame>
  );
}

const styles = StyleSheet.create({
  box: {
    flexWrap: 'wrap',
    gap: 8,
    minHeight: 48,
    paddingVertical: 6,
    paddingHorizontal: 10,
  },
  /** Large texts make the label on the border higher. */
  belowLabel: { paddingTop: 20 },
  tag: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    maxWidth: '100%',
    minHeight: 34,
    paddingHorizontal: 10,
    borderRadius: 17,
    backgroundColor: theme.colors.grey300,
  },
  invalid: { backgroundColor: theme.colors.error },
  field: { flexGrow: 1, minWidth: 80, height: 34 },
});
