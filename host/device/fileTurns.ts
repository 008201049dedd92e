/** How many files travel at a time. Of the six connections that a browser has to a server, the others stay free for all else. */
const MOST_FILES = 3;

/** After how many milliseconds without a further part the rest of an answer may be lost. */
const SILENCE = 10_000;

interface WantedFile {
  /** The same for all who ask for it. */
  name: string;
  /** Whether the user waits for it. */
  isAwaited: boolean;
  /** Pass the answer on to all who have asked. */
  tell: ((answer: Promise<never>) => void)[];
}

interface Load {
  file: WantedFile;
  send: (control: AbortController, onProgress: () => void) => Promise<{ status: number }>;
  /** Ends the request. Undefined until the load's turn. */
  control?: AbortController;
  /** When the last part of the answer has arrived, or 0. */
  heard: number;
}

/**
 * Lets files travel in turns, since a slow store of files would otherwise hold up everything. A file for which the user waits takes
 * the place of one that comes in the background, or else of the one that the user has asked for last. That one begins anew in its
 * next turn. So what was pressed first goes on, and the newest doesn't wait for answers that are lost. Records that go on after their
 * time-out take places, too, but one is always left for files.
 *
 * If the user asks for a file again, there is another request, since the answer may be lost. But once parts of one answer are here, all
 * wait for that one. So on a slow line the file travels only once.
 */
export function createFileTurns(late: ReadonlySet<unknown>) {
  let loads: Load[] = [];
  const countPlaces = () => Math.max(1, MOST_FILES - late.size);
  const loadsOf = (name: string) => loads.filter(({ file }) => file.name === name);

  /** What the user waits for comes first, but no second request for a file before the first ones for others. */
  const rankOf = (load: Load) => (load.file.isAwaited ? Number(loadsOf(load.file.name)[0] !== load) : 2);

  function arrange() {
    const places = countPlaces();
    loads.slice(places).forEach(stop);
    for (const load of loads.slice(0, places)) if (!load.control) begin(load);
  }

  function begin(load: Load) {
    const { file, send } = load;
    const control = new AbortController();
    load.control = control;
    /** Does nothing once another file has taken the place. */
    const inTurn = (act: () => void) => () => {
      if (load.control === control) act();
    };
    function end(over: Load[]) {
      remove(over);
      if (!loadsOf(file.name).length) for (const tell of file.tell) tell(answer as Promise<never>);
    }
    const proceed = inTurn(() => {
      // An error has only one part, and another request can still bring the file.
      if (load.heard) remove(loadsOf(file.name).filter(({ heard }) => !heard));
      load.heard = Date.now();
    });
    const answer = send(control, proceed);
    answer.then(
      ({ status }) => inTurn(() => end(status < 300 ? loadsOf(file.name) : [load]))(),
      inTurn(() => end([load])),
    );
  }

  function stop(load: Load) {
    load.control?.abort();
    load.control = undefined;
    load.heard = 0;
  }

  function remove(over: Load[]) {
    loads = loads.filter(load => !over.includes(load));
    over.forEach(stop);
    arrange();
  }

  return {
    take: <Answer extends { status: number }>(
      name: string,
      isAwaited: boolean,
      send: (...given: Parameters<Load['send']>) => Promise<Answer>,
    ) =>
      new Promise<Answer>(tell => {
        const same = loadsOf(name);
        const file = same[0]?.file ?? { name, isAwaited, tell: [] };
        file.isAwaited ||= isAwaited;
        file.tell.push(tell);
        loads = loads.toSorted((one, other) => rankOf(one) - rankOf(other));
        const isComing = same.some(({ heard }) => Date.now() - heard < SILENCE);
        if (!same.length || (isAwaited && !isComing)) {
          const load = same.find(({ control }) => !control) ?? { file, send, heard: 0 };
          loads = loads.filter(other => other !== load);
          const awaited = loads.filter(({ file }) => file.isAwaited).length;
          // The first request for the same file goes on, also if there is only one place.
          const last = Math.max(countPlaces() - 1, Math.min(same.length, 1));
          loads.splice(isAwaited ? Math.min(awaited, last) : loads.length, 0, load);
        }
        arrange();
      }),
    /** Call this when `late` has changed. */
    arrange,
    /** Ends all of them after a logout. Nobody waits for them any more. */
    drop() {
      const files = new Set(loads.map(({ file }) => file));
      remove(loads);
      for (const { tell } of files) for (const fail of tell) fail(Promise.reject());
    },
  };
}
