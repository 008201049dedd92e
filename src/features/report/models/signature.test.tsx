/*
 * Tests what happens when making a report is interrupted, by a dying worker or by a logout. A
 * subclass replaces the global Worker, keeps the latest instance and collects the answers of all
 * of them, so that a test can stop the work or wait for a certain point in it.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { registerDialogs } from '~/core/dialogs';
import { loadPdf } from '~/device/pdf/PdfView';
import type { BlobEntry } from '~/platform';
import { EReport } from '~/schema';
import { startWithOrder } from '~tests/order';
import { readPdf } from '~tests/readPdf';

/** The worker that makes the files, and its answers. */
let worker: Worker | undefined;
/**
 * This list is never emptied between tests, so a later test has to compare with an earlier count.
 */
const answers: object[] = [];
globalThis.Worker = class extends Worker {
  constructor(...given: ConstructorParameters<typeof Worker>) {
    super(...given);
    worker = this;
    this.addEventListener('message', ({ data }) => answers.push(data));
  }
};

/** A black dot. */
const base64Data =
  'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAAAAAA6fptVAAAACklEQVR4nGNgAAAAAgABSK+kcQAAAABJRU5ErkJggg==';

let app: Awaited<ReturnType<typeof startWithOrder>>;
beforeEach(async () => {
  app = await startWithOrder();
  // Vitest runs the returned function after each test.
  return () => app.stop();
});

const generate = () =>
  app.store.dispatch.signature.generateServiceReport({ reportType: EReport.SERVICE_REPORT });
const readFile = () => app.store.getState().signature.serviceReportBase64;

test('if the worker dies, the user is told, and the next try has the signature and the logo', async () => {
  const alerts: string[] = [];
  registerDialogs({ showAlert: (_, text) => void alerts.push(text) });
  const { serviceReportSettings, signature } = app.store.dispatch;
  const logo: Partial<BlobEntry> = { base64Data, mimeType: 'image/png' };
  serviceReportSettings.setServiceReportSettings({
    DEFAULT: {
      ServiceReportSettingsId: 'DEFAULT',
      HasLogo: true,
      Sections: { Signature: { IsVisible: true } },
    },
  });
  serviceReportSettings.setLogo({ id: 'DEFAULT', logo: logo as BlobEntry });
  signature.setCustomerSignature(`data:image/png;base64,${base64Data}`);

  // Not awaited, because the worker has to be terminated while the report is still being made.
  const lost = generate();
  await expect.poll(() => answers.length).toBeGreaterThan(0);
  worker?.terminate();
  // The promise must settle although no answer can come any more, and the failure reaches the user
  // as an alert, not as a rejection.
  await lost;
  expect(alerts).toEqual([expect.stringContaining('Error generating pdf')]);
  expect(readFile()).toBe('');

  await generate();
  await loadPdf();
  // The two pictures are the logo and the customer's signature.
  expect((await readPdf(readFile())).pictures).toBe(2);
  expect(alerts).toHaveLength(1);
});

test('a report that was still being made at a logout is not shown to the next user', async () => {
  const asked = vi.spyOn(Worker.prototype, 'postMessage');
  // The device's records are in a worker, too.
  const countFiles = () => answers.filter(answer => 'file' in answer).length;
  const files = countFiles();
  generate();
  const isAsked = () => asked.mock.calls.some(([message]) => 'definition' in message);
  // Asking every millisecond leaves time to log out between the request and its answer.
  await expect.poll(isAsked, { interval: 1 }).toBe(true);
  await app.store.dispatch.app.logoutUser(false);
  // Without waiting for the late file, the last check would pass before anything could have been
  // stored.
  await expect.poll(countFiles).toBeGreaterThan(files);
  expect(readFile()).toBe('');
});
