const loads = new Set<() => Promise<unknown>>();

/**
 * Marks the import of something large that is loaded when it is first needed:
 * `lazy(loadLater(() => import('~/device/StateTree')))`.
 */
export function loadLater<Loaded>(load: () => Promise<Loaded>) {
  loads.add(load);
  return load;
}

/** Loads everything that is marked so, since the user may need it without a connection. */
export const loadAhead = () => Promise.allSettled(Array.from(loads, load => load()));
