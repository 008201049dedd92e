/*
 * Renders text in the theme's typography and colours. The named props become one style, placed
 * between that of `fitRow` and the caller's own, so the caller has the last word. `drawText`
 * prepares the children and, like `fitRow`, depends on `numberOfLines`.
 */
import type { ComponentProps } from 'react';
import { Text as NativeText, type TextStyle } from 'react-native';
import { drawText, fitRow } from '~/headless/drawText';
import { type ColorName, colors, type TypographyName, typography as textStyles } from '../theme';

export interface TextProps extends ComponentProps<typeof NativeText> {
  typography?: TypographyName;
  color?: ColorName;
  type?: 'text' | 'hyperlink';
}

/**
 * Spread last in `getTextStyle`, so a hyperlink has this colour even if `color` is given.
 */
const link: TextStyle = {
  color: colors.info,
  textDecorationColor: colors.info,
  textDecorationLine: 'underline',
};

/** A colour or typography that the theme doesn't have becomes black or `body1`. */
const getTextStyle = ({ typography = 'body1', color = 'black', type }: TextProps): TextStyle => ({
  color: colors[color] ?? colors.black,
  ...(textStyles[typography] ?? textStyles.body1),
  ...(type === 'hyperlink' && link),
});

export function Text({ typography, color, type, style, children, ...rest }: TextProps) {
  return (
    <NativeText
      {...rest}
      style={[fitRow(rest.numberOfLines), getTextStyle({ typography, color, type }), style]}
    >
      {drawText(children, rest.numberOfLines)}
    </NativeText>
  );
}
