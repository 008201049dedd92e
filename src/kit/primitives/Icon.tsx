/*
 * Draws a glyph by name in a theme colour, finding out which icon set has the name unless the
 * caller says so.
 */
import { useMemo } from 'react';
import type { TextProps } from 'react-native';
import { Glyph, type IconName, type IconSet, iconSets } from '~/headless/Glyph';
import { type ColorName, colors } from '../theme';

interface IconProps extends TextProps {
  name: IconName;
  size?: number;
  color?: ColorName;
  set?: 'Ionicons' | 'Material' | 'MaterialCommunity';
}

function findSet(name: string, set?: string): IconSet {
  if (set === 'Ionicons' || set === 'Material') return set;
  // Without a `set`, `Material` goes first and `MaterialCommunity` takes the names it lacks, even
  // unknown ones.
  return !set && name in iconSets.Material.glyphs ? 'Material' : 'MaterialCommunity';
}

/**
 * A colour name the theme lacks becomes black.
 */
const getIconStyle = (color: ColorName) => ({ color: colors[color] ?? colors.black });

export function Icon({ name, size = 20, color = 'grey600', set, style, ...rest }: IconProps) {
  const chosen = useMemo(() => findSet(name, set), [name, set]);
  return <Glyph {...rest} set={chosen} name={name} size={size} style={[getIconStyle(color), style]} />;
}
