import { fromCloud, perSession } from '~/platform';

/**
 * For loads that can be overtaken by a newer one, as when the user types or selects something else. Call the answered
 * function at the start of each load. It answers a function that tells whether this load is still the newest:
 *
 *     const startSearch = latestOnly();
 *     …
 *     const isLatest = startSearch();
 *     const found = await Api.get('Asset', query);
 *     if (isLatest()) dispatch.assets.setFound(found);
 */
export function latestOnly() {
  let newest = 0;
  return () => {
    const own = ++newest;
    return () => own === newest;
  };
}

/** While a run is under way, further callers get its answer. No second run starts beside it. */
export function oneAtATime<Answer>(run: () => Promise<Answer>): () => Promise<Answer> {
  const current = perSession((): { run?: Promise<Answer> } => ({}));
  return () => {
    const own = current();
    own.run ??= run().finally(() => {
      own.run = undefined;
    });
    return own.run;
  };
}

/** Resolves as soon as `read` answers a value. It reads again after every change of the source. */
export function until<Value>(
  subscribe: (listener: () => void) => () => void,
  read: () => Value | undefined,
): Promise<Value> {
  return new Promise(resolve => {
    const look = () => {
      const value = read();
      if (value === undefined) return;
      unsubscribe();
      resolve(value);
    };
    const unsubscribe = subscribe(look);
    look();
  });
}

/**
 * Rejects if there is no answer within this time, and then calls `giveUp`. A later answer is dropped. After a logout
 * nobody waits any more, so nothing happens.
 */
export function inTime<Answer>(
  seconds: number,
  answer: Promise<Answer>,
  giveUp?: () => void,
): Promise<Answer> {
  let timer: ReturnType<typeof setTimeout>;
  const passed = new Promise<void>(resolve => {
    timer = setTimeout(resolve, seconds * 1000);
  });
  const late = fromCloud(passed).then(() => {
    giveUp?.();
    throw new Error('There was no answer in time.');
  });
  return Promise.race([answer, late]).finally(() => clearTimeout(timer));
}

/**
 * Answers a function that runs tasks one after the other, in the order of the calls. Don't let a write wait behind a
 * call to the cloud: a logout drops that call and everything that waits for it.
 */
export function inTurns() {
  const queue = perSession(() => ({ last: Promise.resolve() as Promise<unknown> }));
  return <Answer>(run: () => Promise<Answer>): Promise<Answer> => {
    const own = queue();
    const answer = own.last.then(run);
    own.last = answer.catch(() => undefined);
    return answer;
  };
}

/** A call during a run starts another run after it. All who wait for that one share it. */
export function onceMore<Answer>(run: () => Promise<Answer>): () => Promise<Answer> {
  const inTurn = inTurns();
  const waiting = perSession((): { next?: Promise<Answer> } => ({}));
  return () => {
    const own = waiting();
    own.next ??= inTurn(() => {
      own.next = undefined;
      return run();
    });
    return own.next;
  };
}
