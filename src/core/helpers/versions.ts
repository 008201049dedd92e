import { getDeviceInfo } from '~/device/deviceInfo';

/** Below 0 when the first version is older, above 0 when it is newer, NaN when one lacks its three numbers. */
export const compareVersions = (one: string, other: string) =>
  [0, 1, 2].reduce((order, i) => order * 2 + Math.sign(part(one, i) - part(other, i)), 0);

const part = (version: string, i: number) => Number.parseInt(version.split('.')[i] ?? '', 10);

/** Compares the version, which stands left of the operator, with that of the installed host app. */
export function checkVersion(version: string, operator: string): boolean {
  const order = compareVersions(version, getDeviceInfo().version);
  switch (operator) {
    case '>':
      return order > 0;
    case '>=':
      return order >= 0;
    case '<':
      return order < 0;
    case '<=':
      return order <= 0;
    case '!=':
      return order !== 0;
    default:
      return order === 0;
  }
}
