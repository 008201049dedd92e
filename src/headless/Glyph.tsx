import ionicons from '@react-native-vector-icons/ionicons/glyphmaps/Ionicons.json';
import community from '@react-native-vector-icons/material-design-icons/glyphmaps/MaterialDesignIcons.json';
import material from '@react-native-vector-icons/material-icons/glyphmaps/MaterialIcons.json';
import { Text, type TextProps } from 'react-native';
import '~/device/look';

/** The icon fonts with their glyphs by name. `~/device/look` loads the fonts themselves. */
export const iconSets = {
  Material: { fontFamily: 'MaterialIcons', glyphs: material as Record<string, number> },
  MaterialCommunity: { fontFamily: 'MaterialDesignIcons', glyphs: community as Record<string, number> },
  Ionicons: { fontFamily: 'Ionicons', glyphs: ionicons as Record<string, number> },
};

export type IconSet = keyof typeof iconSets;
export type IconName = keyof typeof material | keyof typeof community | keyof typeof ionicons;

interface GlyphProps extends TextProps {
  set: IconSet;
  name: string;
  size: number;
}

/** One glyph of an icon font. It is hidden from screen readers, so the button around it needs a name. */
export function Glyph({ set, name, size, style, ...rest }: GlyphProps) {
  const { fontFamily, glyphs } = iconSets[set];
  const code = glyphs[name];
  return (
    <Text
      aria-hidden
      selectable={false}
      {...rest}
      // The width keeps everything beside the glyph in place until its font is here.
      style={[{ fontFamily, fontSize: size, lineHeight: size, minWidth: size }, style]}
    >
      {code === undefined ? '' : String.fromCodePoint(code)}
    </Text>
  );
}
