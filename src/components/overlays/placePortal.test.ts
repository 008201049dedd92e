/*
 * Checks the pure calculation of a pop-over's place, with plain frames and without drawing
 * anything. `toMatchObject` compares only the properties that a row names, so the others may
 * change freely.
 */
import { expect, test } from 'vitest';
import { placePortal } from './placePortal';

const layer = { x: 0, y: 0, width: 1000, height: 800 };
const anchor = (x: number, y: number) => ({ x, y, width: 200, height: 40 });

// For the anchor at 700, 600 there are 200 points from its top to the lower edge and 600 above it,
// so AUTO opens upwards: bottom is 800 - 592 = 208, and right is 1000 - 700 - 200 = 100.
test.each([
  ['AUTO', anchor(100, 100), { top: 144, left: 100, width: 200 }],
  ['AUTO', anchor(700, 600), { bottom: 208, right: 100, width: 200 }],
  ['BOTTOM_LEFT', anchor(100, 100), { top: 144, left: 100 }],
  ['BOTTOM_RIGHT', anchor(700, 100), { top: 144, right: 100 }],
  ['TOP_FULL', anchor(100, 600), { bottom: 208, left: 100, width: 200 }],
  // There is no room on the preferred side.
  ['BOTTOM_LEFT', anchor(100, 700), { bottom: 108, left: 100 }],
  ['TOP_LEFT', anchor(100, 50), { top: 94, left: 100 }],
] as const)('%s beside %o', (position, from, place) => {
  expect(placePortal({ position, maxHeight: 280 }, from, layer, 200)).toMatchObject(place);
});

// At 400 wide, the left edge can be at most 1000 - 400 = 600.
test.each([
  ['AUTO', anchor(800, 100), { right: 0, width: 400 }],
  ['BOTTOM_LEFT', anchor(700, 100), { left: 600 }],
] as const)('%s beside %o, what is wider than that stays on the screen', (position, from, place) => {
  expect(placePortal({ position, maxHeight: 280, minWidth: 400 }, from, layer, 200)).toMatchObject(place);
});

// There are 182 points above the anchor and 156 below. A height of 200 fits neither, so it may
// cover the anchor and starts at 390 - 200 = 190.
test.each([
  [400, true, { top: 0, maxHeight: 390 }],
  [200, true, { top: 190, maxHeight: 280 }],
  [400, false, { bottom: 208, maxHeight: 182 }],
])('on a phone that is held sideways, %i points over the anchor: %s', (height, coversAnchor, place) => {
  const sideways = { x: 0, y: 0, width: 844, height: 390 };
  const maxHeight = Math.max(280, height);
  const wanted = { position: 'AUTO', maxHeight, coversAnchor } as const;
  expect(placePortal(wanted, anchor(20, 190), sideways, height)).toMatchObject(place);
});

// Beside the left field, 416 + 4 + 396 = 816 still fits into 844. Beside the widest there is no
// room, so the content ends where the field does: 824 - 480 = 344.
test.each([
  ['a field as wide as the phone', { x: 20, width: 804 }, { left: 344, width: 480 }],
  ['the left one of two fields', { x: 20, width: 396 }, { left: 420, width: 396 }],
  ['the right one', { x: 428, width: 396 }, { left: 28, width: 396 }],
])('what fits neither below nor above %s leaves its text visible', (_, across, place) => {
  const sideways = { x: 0, y: 0, width: 844, height: 390 };
  const wanted = {
    position: 'AUTO',
    maxHeight: 440,
    maxWidth: 480,
    minWidth: 300,
    coversAnchor: true,
  } as const;
  const field = { y: 170, height: 48, ...across };
  expect(placePortal(wanted, field, sideways, 360)).toMatchObject({ top: 30, ...place });
});
