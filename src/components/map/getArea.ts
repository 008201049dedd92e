import type { View } from '~/device/map/MapView';
import type { Position } from '~/device/position';

const average = (values: number[]) => values.reduce((sum, value) => sum + value, 0) / values.length;

/** The part of the map that shows all positions. Without any it is the whole world. */
export function getArea(positions: Position[]): View {
  if (!positions.length) return { center: { latitude: 20, longitude: 0 }, zoom: 2 };
  const center = {
    latitude: average(positions.map(({ latitude }) => latitude)),
    longitude: average(positions.map(({ longitude }) => longitude)),
  };
  const distances = positions.flatMap(({ latitude, longitude }) => [
    Math.abs(latitude - center.latitude),
    Math.abs(longitude - center.longitude),
  ]);
  // With some room for the pins at the edges.
  return { center, span: Math.max(0.01, 2.4 * Math.max(...distances)) };
}

/** About half of what the map shows at this zoom. */
const NEAR = 0.002;

/** The view of somebody who stands beside one of the positions. Anybody else wouldn't see any of them. */
export const getViewFrom = (own: Position, positions: Position[]): View | undefined =>
  positions.some(
    ({ latitude, longitude }) =>
      Math.abs(latitude - own.latitude) < NEAR && Math.abs(longitude - own.longitude) < NEAR,
  )
    ? { center: own, zoom: 17 }
    : undefined;
