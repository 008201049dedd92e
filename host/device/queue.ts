/** Runs tasks one after the other. A failed task doesn't stop the next. */
export function createQueue() {
  let last: Promise<unknown> = Promise.resolve();
  return <Result>(task: () => Result | Promise<Result>): Promise<Result> => {
    const run = last.then(task);
    last = run.catch(() => undefined);
    return run;
  };
}

/**
 * A task that is requested during its run starts once more after it. All who wait for that share it, and it gets what the first of
 * them has given.
 */
export function share<Given extends unknown[]>(task: (...given: Given) => Promise<unknown>) {
  const inTurn = createQueue();
  let next: Promise<unknown> | undefined;
  return (...given: Given) => {
    next ??= inTurn(() => {
      next = undefined;
      return task(...given);
    });
    return next;
  };
}
