import { type ImageStyle, StyleSheet, type TextStyle, type ViewStyle } from 'react-native';
import { getPlatform } from '~/device/launch';
import { readColors } from '~/headless/readColors';
import '~/device/look';

/**
 * Colours for texts have a contrast of at least 4.5 to 1, so that they can be read in bright sun; grey500 is the
 * lightest.
 */
export const colors = {
  black: '#000000',
  white: '#FFFFFF',
  transparent: 'transparent',
  primary: '#126A36',
  secondary: '#3E5870',
  info: '#0A5F99',
  success: '#126A36',
  warning: '#8A4D00',
  error: '#B01818',
  errorDark: '#9B1515',
  warningDark: '#6B3B00',
  grey50: '#FAFAFA',
  grey100: '#F5F5F5',
  grey200: '#EAEAEA',
  grey300: '#D2D2D2',
  grey400: '#9A9A9A',
  grey500: '#686868',
  grey600: '#5A5A5A',
  grey700: '#474747',
  grey800: '#333333',
  grey900: '#1F1F1F',
  green50: '#E8F5E9',
  red500: '#D32F2F',
  blue400: '#1976D2',
  blue500: '#1565C0',
  lightBlue500: '#0277BD',
} as const;

export type ColorName = keyof typeof colors;

export const typography = {
  h2: { fontWeight: '600', fontSize: 40 },
  h3: { fontWeight: '500', fontSize: 28, letterSpacing: 0.25 },
  h5: { fontWeight: '500', fontSize: 21, letterSpacing: 0 },
  h6: { fontWeight: '500', fontSize: 16, letterSpacing: 0.15 },
  h7: { fontWeight: '500', fontSize: 14, letterSpacing: 0.15 },
  body1: { fontWeight: '400', fontSize: 16, letterSpacing: 0.15 },
  body2: { fontWeight: '400', fontSize: 14, letterSpacing: 0.15 },
  body3: { fontWeight: '500', fontSize: 12, letterSpacing: 0 },
  button: { fontWeight: '600', fontSize: 14, letterSpacing: 0.95 },
  caption: { fontWeight: '400', fontSize: 12, letterSpacing: 0.4 },
  label: { fontWeight: '400', fontSize: 12, letterSpacing: 0.15 },
} as const satisfies Record<string, TextStyle>;

export type TypographyName = keyof typeof typography;

export const spacing = { xs: 2, s: 4, md: 6, m: 8, lg: 12, xl: 16, xxl: 24, xxxl: 32 } as const;

/** Height of the kit's footer bar. */
export const footerHeight = 60;

export const { colorValue, hexToRGBA } = readColors(colors);

const platform = {
  get OS() {
    return getPlatform();
  },
  /** The entry for the platform that the app runs on, else the default. */
  select: <T>(choices: { [OS in ReturnType<typeof getPlatform>]?: T } & { default: T }): T =>
    choices[getPlatform()] ?? choices.default,
};

export const kitTheme = { colors, typography, platform, spacing, utils: { hexToRGBA, footerHeight } };

type KitTheme = typeof kitTheme;

type NamedStyles<T> = { [Name in keyof T]: ViewStyle | TextStyle | ImageStyle };

/** Builds a style sheet from the theme. Call it once, when the module loads. */
export const createStylesheet = <T extends NamedStyles<T>>(
  build: (theme: KitTheme) => T & NamedStyles<unknown>,
): T => StyleSheet.create(build(kitTheme));
