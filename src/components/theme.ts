/*
 * Holds the palette, the text styles and the few sizes that the app's components share. The names
 * of colours and text styles are also exported as types, derived from the objects, so a new entry
 * extends its type by itself. `readColors` binds the colour functions to this palette.
 */
import type { TextStyle } from 'react-native';
import { getDeviceInfo } from '~/device/deviceInfo';
import { getPlatform } from '~/device/launch';
import { readColors } from '~/headless/readColors';

/**
 * Eight digits end with the opacity: in `black54`, 8A is 138 of 255, or 54 per cent. `transparent`
 * is a keyword and has no digits to calculate with.
 */
const colors = {
  primary: '#212121',
  secondary: '#666666',
  disabled: '#9E9E9E',
  main: '#4BC676',
  error: '#C62828',
  secondaryMain: '#3E5870',
  primaryLight: '#4BC6760A',
  light: '#DBF4E4',
  white: '#FFFFFF',
  black: '#000000',
  black54: '#0000008A',
  black87: '#000000DE',
  black60: '#00000099',
  black8: '#00000014',
  grey50: '#FAFAFA',
  grey100: '#F5F5F5',
  grey200: '#EEEEEE',
  grey300: '#E0E0E0',
  grey500: '#9E9E9E',
  grey700: '#616161',
  yellow50: '#FFFDE7',
  amber50: '#FFF8E1',
  amber500: '#FFC107',
  red: '#D55342',
  red50: '#FFEBEE',
  red500: '#F44336',
  red900: '#B71C1C',
  purple50: '#F3E5F5',
  purple500Transparent: '#9C27B010',
  purple500: '#9C27B0',
  lightBlue50: '#E1F5FE',
  lightBlue500Transparent: '#03A9F410',
  lightBlue500: '#03A9F4',
  teal50: '#E0F2F1',
  teal500: '#009688',
  green50: '#E8F5E9',
  green100: '#C8E6C9',
  green500: '#4CAF50',
  green700: '#388E3C',
  blueGrey50: '#ECEFF1',
  blueGrey500: '#607D8B',
  transparent: 'transparent',
  lightInfoMain: '#2C90C6',
} as const;

export type ThemeColor = keyof typeof colors;

/**
 * `satisfies` checks each entry as a text style but keeps the literal keys. Annotated as a
 * `Record<string, TextStyle>`, `TextType` would accept any string.
 */
const typography = {
  body1: { fontFamily: 'Roboto-Regular', fontWeight: '400', fontSize: 16, letterSpacing: 0.15 },
  body2: { fontFamily: 'Roboto-Regular', fontWeight: '400', fontSize: 14, letterSpacing: 0.15 },
  caption: { fontFamily: 'Roboto-Regular', fontWeight: '400', fontSize: 12, letterSpacing: 0.4 },
  label: { fontFamily: 'Roboto-Regular', fontWeight: '400', fontSize: 12, letterSpacing: 0.15 },
  title: { fontFamily: 'Roboto-Bold', fontWeight: '600', fontSize: 14, letterSpacing: 0.4 },
  h2: { fontFamily: 'Roboto-Bold', fontWeight: '600', fontSize: 40 },
  h3: { fontFamily: 'Roboto-Bold', fontWeight: '500', fontSize: 28 },
  h5: { fontFamily: 'Roboto-Bold', fontWeight: '500', fontSize: 21 },
  h7: { fontFamily: 'Roboto-Medium', fontWeight: '500', fontSize: 14, letterSpacing: 0.15 },
  h5Regular: { fontFamily: 'Roboto-Regular', fontWeight: '500', fontSize: 21 },
  h6: { fontFamily: 'Roboto-Regular', fontWeight: '500', fontSize: 16 },
} as const satisfies Record<string, TextStyle>;

export type TextType = keyof typeof typography;

export const { colorValue, hexToRGBA } = readColors(colors);

/** The theme of the app's own components. The kit has its own. */
export const theme = {
  colors,
  typography,
  dimensions: {
    /** Height of the bottom tab bar and the action footer. */
    get FOOTER_HEIGHT() {
      // Being a getter, it asks for the platform and the device at each reading, and not while the
      // module loads. On Windows the notch isn't looked up at all.
      return getPlatform() !== 'windows' && getDeviceInfo().hasNotch ? 70 : 50;
    },
  },
  utils: { hexToRGBA },
};
