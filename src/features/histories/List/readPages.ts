import { logFailure } from '~/core/log';

/** The part of a list that is read so far. */
export interface Pages<Entry> {
  entries: Entry[];
  isLoading: boolean;
  /** There are no further pages. */
  isComplete: boolean;
  hasFailed: boolean;
}

export const PAGE_SIZE = 50;

export const noPages = { entries: [], isLoading: true, isComplete: false, hasFailed: false };

interface Reader<Entry> {
  /** Reads the page with this number, beginning with 0. */
  ask: (page: number) => Promise<unknown>;
  /** The entries that can be shown. By default all. */
  toEntries?: (answer: unknown) => Entry[] | undefined;
  /** Each entry is listed once, also if it moves to the next page meanwhile. */
  getId: (entry: Entry) => string | undefined;
  show: (pages: Pages<Entry>) => void;
}

/**
 * Reads a list of the cloud page by page. A page counts once it is there, so a failed one is read again by the next call of
 * `next`. After `stop` all answers are dropped.
 */
export function readPages<Entry>({ ask, toEntries, getId, show }: Reader<Entry>) {
  let pages: Pages<Entry> = { ...noPages, isLoading: false };
  let page = 0;
  let isStopped = false;

  function change(changes: Partial<Pages<Entry>>) {
    if (isStopped) return;
    pages = { ...pages, ...changes };
    show(pages);
  }

  return {
    async next() {
      if (isStopped || pages.isLoading || pages.isComplete) return;
      change({ isLoading: true, hasFailed: false });
      try {
        const answer = await ask(page);
        const sent: Entry[] = Array.isArray(answer) ? answer : [];
        const found = toEntries ? (toEntries(answer) ?? []) : sent;
        page++;
        const listed = new Set(pages.entries.map(getId));
        const added = found.filter(entry => !listed.has(getId(entry)) && listed.add(getId(entry)));
        const entries = [...pages.entries, ...added];
        change({ entries, isLoading: false, isComplete: sent.length < PAGE_SIZE });
      } catch (failure) {
        logFailure('Cannot read a history: ', failure);
        change({ isLoading: false, hasFailed: true });
      }
    },
    stop() {
      isStopped = true;
    },
  };
}
