import { useMemo, useState } from 'react';
import { spacing } from '../theme';

/** The path of a breadcrumb. Each entry is in it once. */
export function useHistory() {
  const [path, setPath] = useState<string[]>([]);
  const actions = useMemo(
    () => ({
      /** Adds an entry at the end, unless the path has it already. */
      addPath: (entry: string) => setPath(path => (path.includes(entry) ? path : [...path, entry])),
      /** Removes everything after this entry. */
      goto: (entry: string) => setPath(path => path.slice(0, path.indexOf(entry) + 1)),
      goBack: () => setPath(path => path.slice(0, -1)),
      reset: () => setPath([]),
    }),
    [],
  );
  return { ...actions, path, currentPath: path.at(-1) ?? '' };
}

const LETTER = 10;

/** How many of the newest entries fit into a row of this width, by an estimate of their widths. */
export function countFitting(path: string[], width: number, homeLabel: string) {
  const available = width - LETTER * homeLabel.length + 20;
  let used = 3 * spacing.md;
  const tooLong = path.findLastIndex(entry => {
    used += LETTER * entry.length + 2 * spacing.md;
    return used >= available;
  });
  return path.length - tooLong - 1;
}
