/*
 * Draws a named icon as a picture, as a font glyph or not at all. The name is looked up among the
 * pictures first and then in the merged glyph map. One that is in neither leaves an empty wrapper
 * and is logged from an effect, so that rendering itself has no side effect.
 */
import { useEffect } from 'react';
import { Image, StyleSheet, View, type ViewProps } from 'react-native';
import { images } from '~/assets/images';
import { Glyph, type IconName, type IconSet, iconSets } from '~/headless/Glyph';
import { LogManager } from '~/platform';
import { type ThemeColor, theme } from './theme';

export const IconTheme = { Material: 'Material', MaterialCommunity: 'MaterialCommunity' } as const;
export type IconTheme = (typeof IconTheme)[keyof typeof IconTheme];

/** The glyphs of both sets by name. */
const IconMap: Record<string, number> = {
  ...iconSets.MaterialCommunity.glyphs,
  ...iconSets.Material.glyphs,
};

/** These two names show a picture in place of a glyph. */
const pictures: Record<string, (typeof images)[keyof typeof images]> = {
  'precision-manufacturing': images.machine,
  'workspace-premium': images.ribbon,
};

interface IconProps extends ViewProps {
  name: IconName;
  /** The icon set to use. */
  from?: IconTheme;
  size?: number;
  color?: ThemeColor;
}

export function Icon({ name, from, size = 20, color = 'grey500', style, ...rest }: IconProps) {
  const picture = pictures[name];
  const isUnknown = !picture && !(name in IconMap);
  // Tied to the name and the result of the lookup, so an unknown name isn't logged again each time
  // the icon is drawn.
  useEffect(() => {
    if (isUnknown) LogManager.error(`Icon ${name} could not be found.`);
  }, [name, isUnknown]);
  // Without a given set, a name that both sets have is drawn from MaterialCommunity.
  const set: IconSet = from ?? (name in iconSets.MaterialCommunity.glyphs ? 'MaterialCommunity' : 'Material');
  return (
    <View {...rest} style={[styles.wrapper, style]}>
      {picture ? (
        <Image
          source={picture}
          resizeMode="contain"
          tintColor={theme.colors[color]}
          style={{ width: size, height: size }}
        />
      ) : (
        !isUnknown && <Glyph set={set} name={name} size={size} style={{ color: theme.colors[color] }} />
      )}
    </View>
  );
}

const styles = StyleSheet.create({ wrapper: { overflow: 'visible' } });
