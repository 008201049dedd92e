/*
 * Checks the area around two positions, and the close view for somebody who stands beside one of
 * them.
 */
import { expect, it } from 'vitest';
import { getArea, getViewFrom } from './getArea';

const at = (latitude: number, longitude: number) => ({ latitude, longitude });
const positions = [at(54, 10), at(54.2, 10.1)];

it('shows all assets, and the surroundings of a technician who is at one of them', () => {
  const { center, span = 0 } = getArea(positions);
  expect([center.latitude, center.longitude]).toEqual([expect.closeTo(54.1), expect.closeTo(10.05)]);
  // The farthest offset from the center is 0.1, so the span is 2.4 × 0.1 = 0.24.
  expect(span).toBeGreaterThan(0.2);
  expect(getArea([]).zoom).toBe(2);
  expect(getViewFrom(at(54.201, 10.1), positions)).toEqual({ center: at(54.201, 10.1), zoom: 17 });
  expect(getViewFrom(at(54.3, 10.1), positions)).toBeUndefined();
});
