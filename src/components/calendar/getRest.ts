interface Heights {
  closed: number;
  /** By how much the open sheet is higher. */
  open: number;
  threshold?: number;
}

/**
 * Whether a sheet opens when it is let go after a drag by `offset`, and the height from which the next drag counts. A drag
 * that isn't far enough leaves that height as it is.
 */
export function getRest(rest: number, offset: number, { closed, open, threshold = open / 2 }: Heights) {
  const drawn = rest + offset;
  if (drawn > rest && drawn > closed + threshold) return { isOpen: true, rest: closed + open };
  if (drawn < rest && drawn < open + threshold) return { isOpen: false, rest: closed };
  return { isOpen: rest > open / 2, rest };
}
