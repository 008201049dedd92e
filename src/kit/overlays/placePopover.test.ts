/*
 * Checks the pure arithmetic of `placePopover` with made-up frames, so no rendering is needed.
 * Each row gives an anchor, a layer, the content's height and the Windows flag, then the expected
 * place.
 */
import { expect, test } from 'vitest';
import { placePopover } from './placePopover';

const phone = { x: 0, y: 0, width: 400, height: 800 };
const tablet = { x: 0, y: 0, width: 1280, height: 800 };
const anchor = (x: number, y: number, width = 120) => ({ x, y, width, height: 48 });

// At y 700, 100 remain below: 150 doesn't fit and opens upwards, with bottom 800 - 684 = 116,
// while 80 fits.
test.each([
  ['below, as wide as it must be', anchor(20, 100), phone, 218, false, { left: 20, width: 300, top: 84 }],
  ['as wide as a wide anchor', anchor(20, 100, 350), phone, 218, false, { left: 20, width: 350 }],
  ['above, where there is more room', anchor(20, 700), phone, 150, false, { bottom: 116 }],
  ['below after all, as it fits', anchor(20, 700), phone, 80, false, { top: 684 }],
  ['at its anchor on a wide tablet', anchor(900, 100), tablet, 80, false, { left: 900 }],
  ['inside the window', anchor(1200, 100), tablet, 80, false, { left: 972 }],
  ['beside the anchor on Windows', anchor(1200, 100), tablet, 80, true, { left: 900, top: 148 }],
])('a pop-over stands %s', (_, from, layer, height, isWindows, place) => {
  expect(placePopover(from, layer, height, isWindows)).toMatchObject(place);
});
