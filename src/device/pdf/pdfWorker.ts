import type { PdfDefinition } from './makePdf';

export interface ToWorker {
  id: number;
  definition: PdfDefinition;
}

export type ToPage =
  /** The worker holds the lock of this name as long as it lives. If it dies, it can't tell. */
  | { lock: string }
  | { id: number; file: string }
  /** The library refuses the definition for this reason. */
  | { id: number; failure: string };

const post = (message: ToPage) => postMessage(message);

async function loadPdfMaker() {
  const lock = `pdf ${crypto.randomUUID()}`;
  await new Promise<void>((resolve, reject) => {
    const hold = () => {
      resolve();
      return new Promise(() => undefined);
    };
    navigator.locks.request(lock, hold).catch(reject);
  });
  post({ lock });
  return import('./pdfMaker');
}

const loading = loadPdfMaker();
// The page hears of it and ends this worker.
loading.catch(reportError);

addEventListener('message', async ({ data: { id, definition } }: MessageEvent<ToWorker>) => {
  const { createPdf } = await loading;
  createPdf(definition).then(
    file => post({ id, file }),
    failure => post({ id, failure: failure instanceof Error ? failure.message : String(failure) }),
  );
});
