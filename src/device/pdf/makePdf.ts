import type { Content, TDocumentDefinitions } from 'pdfmake/interfaces';
import type { ToPage, ToWorker } from './pdfWorker';

/** A part of the header or footer. The mark makes it show the number of its page: "2/5". */
type OnEachPage = Content | { isPageNumber: true };

/** The content of a PDF file, in the words of the library. It has no functions, since these can't be sent to a worker. */
export interface PdfDefinition extends Omit<TDocumentDefinitions, 'header' | 'footer' | 'pageBreakBefore'> {
  header?: OnEachPage;
  footer?: OnEachPage;
}

/** The worker could not start, or has died. Another try starts a new one. */
export class NoPdfWorker extends Error {}

/** After how many minutes without a file the worker ends, since phones have little memory. */
const IDLE = 5;

/** How many seconds the page waits for the worker's lock. Before that it can't hear of the worker's death. */
const PATIENCE = 30;

type Make = (definition: PdfDefinition) => Promise<string>;
let makeInWorker: Make | undefined;

/**
 * Creates a PDF file and answers it as base64 text. The library, which is loaded with the first file, runs in a worker, so
 * that the page can answer the user meanwhile. In Node, where only tests need it, it runs here.
 */
export async function makePdf(definition: PdfDefinition): Promise<string> {
  if (import.meta.env.SSR) return (await import('./pdfMaker')).createPdf(definition);
  makeInWorker ??= startWorker();
  return makeInWorker(definition);
}

function startWorker(): Make {
  const worker = new Worker(new URL('./pdfWorker.ts', import.meta.url), { type: 'module' });
  const open = new Map<number, { resolve: (file: string) => void; reject: (failure: Error) => void }>();
  let lastId = 0;
  let idle: ReturnType<typeof setTimeout>;
  const starting = setTimeout(() => end(), PATIENCE * 1000);

  function end(reason = 'Error generating pdf') {
    if (makeInWorker === make) makeInWorker = undefined;
    worker.terminate();
    for (const { reject } of open.values()) reject(new NoPdfWorker(reason));
    open.clear();
  }

  worker.onerror = ({ message }) => end(message);
  worker.onmessage = ({ data }: MessageEvent<ToPage>) => {
    if ('lock' in data) {
      clearTimeout(starting);
      navigator.locks.request(data.lock, () => end());
      return;
    }
    if ('file' in data) open.get(data.id)?.resolve(data.file);
    else open.get(data.id)?.reject(new Error(data.failure));
    open.delete(data.id);
    if (!open.size) idle = setTimeout(end, IDLE * 60_000);
  };

  function make(definition: PdfDefinition) {
    clearTimeout(idle);
    return new Promise<string>((resolve, reject) => {
      worker.postMessage({ id: ++lastId, definition } satisfies ToWorker);
      open.set(lastId, { resolve, reject });
    });
  }
  return make;
}
