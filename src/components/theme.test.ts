/*
 * Checks the two colour calculations: an opacity in per cent becomes the last two hex digits, so
 * 50 gives 80, and a text becomes a colour by its hash.
 */
import { expect, test } from 'vitest';
import { isLight } from '~/device/colours';
import { hexToRGBA } from '~/kit/theme';
import { stringToColour } from './stringToColour';
import { theme } from './theme';

test.each([
  [theme.utils.hexToRGBA, 'black', 54, theme.colors.black54],
  [theme.utils.hexToRGBA, 'grey300', 50, '#E0E0E080'],
  [theme.utils.hexToRGBA, '#A1B2C3', 100, '#A1B2C3FF'],
  [theme.utils.hexToRGBA, '', 50, ''],
  // Halves are rounded up.
  [hexToRGBA, 'black', 30, '#0000004D'],
  [hexToRGBA, 'white', 70, '#FFFFFFB3'],
  [hexToRGBA, 'black', 8, '#00000014'],
])('a colour gets its opacity', (withOpacity, color, percent, value) => {
  expect(withOpacity(color, percent)).toBe(value);
});

test('an e-mail address always has the same colour', () => {
  // The hash of 'abc' is 96354, or 0x17862. Its bytes are written from the lowest up: 62, 78, 01.
  expect(stringToColour('')).toBe('#000000');
  expect(stringToColour('abc')).toBe('#627801');
  expect(['#627801', '#f67a47', '#40c1be'].map(isLight)).toEqual([false, true, true]);
  expect(stringToColour('petra.wassermann@example.com')).toMatch(/^#[\da-f]{6}$/);
});
