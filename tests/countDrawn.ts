export interface Counts {
  /** Components that React drew, and how many of them weren't on the page before. */
  drawn: number;
  added: number;
  /** Milliseconds in which the page couldn't react. */
  blocked: number;
}

declare global {
  var counts: Counts;
}

/** Call it before React is loaded, which tells its developer tools each time that it has drawn something. */
export function countDrawn() {
  interface Component {
    tag: number;
    flags: number;
    child: Component | null;
    sibling: Component | null;
    /** The same component as it was drawn before. */
    alternate: Component | null;
  }
  const counts = { drawn: 0, added: 0, blocked: 0 };
  const [isDrawn, tags] = [1, [0, 1, 11, 14, 15]];
  function visit({ tag, flags, child, alternate }: Component) {
    if (tags.includes(tag) && flags & isDrawn) {
      counts.drawn++;
      if (!alternate) counts.added++;
    }
    if (alternate && child === alternate.child) return;
    for (let part = child; part; part = part.sibling) visit(part);
  }
  const onCommitFiberRoot = (_: number, { current }: { current: Component }) => visit(current);
  const ignore = () => undefined;
  Object.assign(globalThis, {
    counts,
    __REACT_DEVTOOLS_GLOBAL_HOOK__: {
      supportsFiber: true,
      inject: () => 1,
      onCommitFiberRoot,
      onCommitFiberUnmount: ignore,
      onPostCommitFiberRoot: ignore,
    },
  });
  new PerformanceObserver(list => {
    for (const { duration } of list.getEntries()) counts.blocked += duration;
  }).observe({ type: 'longtask' });
}
