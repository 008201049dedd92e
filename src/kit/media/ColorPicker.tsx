/*
 * Draws a row of round swatches that work as one radio group. The parent keeps the chosen colour:
 * a press reports it through `setColor`, and the swatch equal to `selectedColor` gets a ring.
 */
import { View } from 'react-native';
import { TouchTarget } from '~/headless/TouchTarget';
import { useTranslations } from '../config';
import { Choice } from '../inputs/Choice';
import { createStylesheet, spacing } from '../theme';

/** The colours for drawing on pictures. */
export const colors = {
  red_0: '#FF0000',
  red_1: '#FF4500',
  orange: '#FFA500',
  yellow: '#FFD700',
  green_0: '#ADFF2F',
  green_1: '#008000',
  green_2: '#1CBBA4',
  green_3: '#008080',
  blue_0: '#1C6FBB',
  blue_1: '#0000FF',
  violet: '#8A2BE2',
  pink: '#EE82EE',
  black: '#000000',
  white: '#FFFFFF',
};

interface Props {
  /**
   * Compared as a plain string, so it must be spelled as in `colors`: "#ff0000" in small letters
   * would mark no swatch.
   */
  selectedColor: string;
  setColor: (color: string) => void;
}

/**
 * Screen readers hear a number, the place of the colour in `colors` plus one. Reordering that
 * object renumbers the swatches, and a repeated colour would repeat a React key.
 */
export function ColorPicker({ selectedColor, setColor }: Props) {
  const texts = useTranslations().screensImageEditor;
  return (
    <View role="radiogroup" aria-label={texts.color} style={styles.swatches}>
      {Object.values(colors).map((color, index) => (
        <Choice
          key={color}
          role="radio"
          aria-label={`${texts.color} ${index + 1}`}
          aria-checked={color === selectedColor}
          onPress={() => setColor(color)}
          style={[styles.swatch, { backgroundColor: color }, color === colors.white && styles.white]}
        >
          <TouchTarget reach={spacing.s} />
          {color === selectedColor && (
            <View style={[styles.ring, color === colors.white && styles.aroundBorder]} />
          )}
        </Choice>
      ))}
    </View>
  );
}

/**
 * `colors` is the theme's palette here and hides the exported drawing colours. The ring is 30 wide
 * around a swatch of 20, hence the offset of -5. An absolute child is placed from inside the
 * border, so the white swatch with its border of 2 needs -7.
 */
const styles = createStylesheet(({ colors }) => ({
  swatches: { flexDirection: 'row', flexWrap: 'wrap' },
  swatch: { width: 20, height: 20, margin: spacing.s, borderRadius: 10 },
  white: { borderWidth: 2, borderColor: colors.grey600 },
  ring: {
    position: 'absolute',
    top: -5,
    left: -5,
    width: 30,
    height: 30,
    borderWidth: 2,
    borderRadius: 18,
    borderColor: colors.primary,
  },
  aroundBorder: { top: -7, left: -7 },
}));
