import { type ReactNode, type Ref, useState } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import type { IconName } from '~/headless/Glyph';
import { TouchTarget } from '~/headless/TouchTarget';
import { useTranslations } from '../config';
import { ActivityIndicator } from '../primitives/ActivityIndicator';
import { Icon } from '../primitives/Icon';
import { Pressable } from '../primitives/Pressable';
import { Text } from '../primitives/Text';
import { colors, createStylesheet, hexToRGBA } from '../theme';
import { Caption, ErrorText } from './Caption';
import type { BaseInputProps } from './useBaseInput';

interface Props extends BaseInputProps {
  children: ReactNode;
  /** Style of the bordered row. */
  baseStyle?: StyleProp<ViewStyle>;
  /** The element of the bordered row. */
  ref?: Ref<View>;
}

/** The frame of every kit input: caption, bordered row with icons and units, and error. */
export function BaseInput({ children, baseStyle, ref, ...base }: Props) {
  const { label, required, error, errorId, disabled, loading, isFilled, threshold, unit } = base;
  const { clearButton } = useTranslations().signature;
  const [isHovered, setHovered] = useState(false);
  return (
    <View style={base.style} onPointerEnter={() => setHovered(true)} onPointerLeave={() => setHovered(false)}>
      <Caption label={label} required={required} />
      <View ref={ref} style={[styles.row, getBaseStyle({ ...base, isHovered }), baseStyle]}>
        <InputIcon icon={base.leftIcon} />
        {loading && !isFilled ? <Placeholder /> : children}
        {isFilled && base.showClear && !disabled && (
          <Pressable
            onPress={base.onClear}
            aria-label={[clearButton, label].filter(Boolean).join(' ')}
            style={styles.clear}
          >
            <TouchTarget />
            <InputIcon icon="close" />
          </Pressable>
        )}
        {!!threshold && (
          <Text typography="body2" style={error ? styles.wrong : styles.hint}>
            {threshold}
          </Text>
        )}
        {!!unit && (
          <Text typography="body2" style={styles.hint}>
            {unit}
          </Text>
        )}
        {loading ? <ActivityIndicator size={20} /> : <InputIcon icon={base.rightIcon} />}
        {base.action}
      </View>
      <ErrorText id={errorId} error={error} />
    </View>
  );
}

type Looks = Pick<BaseInputProps, 'isFocused' | 'disabled' | 'error'> & { isHovered: boolean };

/** The look of the row. Focus comes before disabled, then hovering, then an error, which a focused row shows, too. */
function getBaseStyle({ isFocused, disabled, isHovered, error }: Looks): ViewStyle {
  const color = error ? colors.error : colors.primary;
  // The shadow makes the border twice as wide, to be seen in the sun, without moving the content.
  if (isFocused) return { borderColor: color, boxShadow: `0 0 0 1px ${color}` };
  if (disabled) return { borderColor: colors.grey300, backgroundColor: colors.grey100 };
  if (isHovered) return { borderColor: colors.grey500 };
  return { borderColor: error ? colors.error : colors.grey300 };
}

const InputIcon = ({ icon }: { icon: ReactNode }) =>
  typeof icon === 'string' && icon ? <Icon name={icon as IconName} style={styles.icon} /> : icon;

const Placeholder = () => (
  <View style={styles.placeholder}>
    <View style={[styles.bar, { width: 80 }]} />
    <View style={[styles.bar, { width: 60 }]} />
  </View>
);

const styles = createStylesheet(({ spacing }) => ({
  row: {
    height: 40,
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.m,
    paddingHorizontal: spacing.m,
    borderWidth: 1,
    borderRadius: 4,
    backgroundColor: colors.white,
  },
  /** Above the texts after it, so that they don't take presses from its touch target. */
  clear: { zIndex: 1 },
  icon: { color: hexToRGBA('black', 54) },
  hint: { color: hexToRGBA('black', 38) },
  wrong: { color: colors.error },
  placeholder: { flex: 1, flexDirection: 'row', gap: spacing.m },
  bar: { height: 12, borderRadius: 4, backgroundColor: colors.grey300 },
}));
