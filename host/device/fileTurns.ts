/** How many files travel at a time. Of the six connections that a browser has to a server, the others stay free for all else. */
const MOST_FILES = 3;

interface Load {
  begin: () => AbortController;
  fail: () => void;
  /** Ends the request. Undefined until the file's turn. */
  control?: AbortController;
}

/**
 * Lets files travel in turns, since a slow store of files would otherwise hold up everything. A file for which the user waits takes
 * the place of one that comes in the background, or else of the one that the user has asked for first, whose answer may be lost.
 * That one begins anew in its next turn. Records that go on after their time-out take places, too, but one is always left for files.
 */
export function createFileTurns(late: ReadonlySet<unknown>) {
  let loads: Load[] = [];

  function arrange() {
    const places = Math.max(1, MOST_FILES - late.size);
    for (const load of loads.slice(places)) {
      load.control?.abort();
      load.control = undefined;
    }
    for (const load of loads.slice(0, places)) load.control ??= load.begin();
  }

  return {
    take: <Answer>(isAwaited: boolean, send: (control: AbortController) => Promise<Answer>) =>
      new Promise<Answer>((resolve, reject) => {
        const load: Load = {
          begin() {
            const control = new AbortController();
            const end = () => {
              // Another file has taken its place.
              if (load.control !== control) return;
              loads = loads.filter(other => other !== load);
              arrange();
              answer.then(resolve, reject);
            };
            const answer = send(control);
            answer.then(end, end);
            return control;
          },
          fail: reject,
        };
        if (isAwaited) loads.unshift(load);
        else loads.push(load);
        arrange();
      }),
    /** Call this when `late` has changed. */
    arrange,
    /** Ends all of them after a logout. */
    drop() {
      const dropped = loads;
      loads = [];
      for (const { control, fail } of dropped) {
        control?.abort();
        fail();
      }
    },
  };
}
