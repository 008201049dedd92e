import { type StyleProp, View, type ViewStyle } from 'react-native';
import { TouchTarget } from '~/headless/TouchTarget';
import { useTranslation } from '~/i18n';
import { Icon } from '../primitives/Icon';
import { Pressable } from '../primitives/Pressable';
import { Text } from '../primitives/Text';
import { colorValue, createStylesheet, hexToRGBA, spacing, type TypographyName } from '../theme';
import { Group } from './Group';

interface Colors {
  /** Names of the colour table or colour values. */
  color?: string;
  background?: string;
}

interface TagProps extends Colors {
  children?: string;
  typography?: TypographyName;
  style?: StyleProp<ViewStyle>;
}

interface ChipProps extends Colors {
  children?: string;
  /** Called when the chip is pressed. It then has a cross, and says that it removes what it names. */
  onClear?: () => void;
  disabled?: boolean;
  style?: StyleProp<ViewStyle>;
}

/** Without a background the tag is filled with the label's colour at half strength. Without any colour it is grey. */
const getTagStyle = ({ color, background }: Colors) => ({
  box: { backgroundColor: background ? colorValue(background) : hexToRGBA(color || 'black', color ? 50 : 8) },
  label: { color: color ? colorValue(color) : hexToRGBA('black', 87) },
});

export function Tag({ children, color, background, typography = 'label', style }: TagProps) {
  const { box, label } = getTagStyle({ color, background });
  return (
    <View style={[styles.tag, box, style]}>
      <Text typography={typography} style={[styles.label, label]}>
        {children}
      </Text>
    </View>
  );
}

export function Chip({ children, color, background, onClear, disabled, style }: ChipProps) {
  const { t } = useTranslation();
  const { box, label } = getTagStyle({ color, background });
  const text = (
    <Text typography="label" style={[styles.label, label]}>
      {children}
    </Text>
  );
  if (!onClear || disabled) return <View style={[styles.tag, styles.chip, box, style]}>{text}</View>;
  return (
    <Pressable
      aria-label={`${t('commons:remove')} ${children}`}
      onPress={onClear}
      style={[styles.tag, styles.chip, styles.clearable, box, style]}
    >
      <TouchTarget />
      {text}
      <Icon name="close-circle" size={16} style={{ color: hexToRGBA('black', 26) }} />
    </Pressable>
  );
}

Tag.Group = Group;
Chip.Group = Group;

const styles = createStylesheet(() => ({
  tag: {
    maxWidth: '100%',
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: spacing.lg,
    paddingVertical: spacing.s,
    borderRadius: 4,
  },
  /** Without a limit, a word that is longer than the tag would run out of it. */
  label: { maxWidth: '100%', textAlign: 'center' },
  chip: { flexDirection: 'row', borderRadius: 16 },
  clearable: { gap: 6, paddingHorizontal: spacing.m },
}));
