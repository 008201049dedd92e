import { getDeviceInfo } from '~/device/deviceInfo';

/** Below 0 if the first version is older, above 0 if it is newer, and NaN if one of them doesn't have three numbers. */
export const compareVersions = (one: string, other: string) =>
  [0, 1, 2].reduce((order, i) => order * 2 + Math.sign(part(one, i) - part(other, i)), 0);

const part = (version: string, i: number) => Number.parseInt(version.split('.')[i] ?? '', 10);

/** Whether `version` `operator` the installed host app's version is true, such as '1.4.0' '<'. */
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
