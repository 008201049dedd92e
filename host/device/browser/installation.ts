/**
 * Browsers offer service workers only over HTTPS or on the same machine, and some don't offer them in private windows.
 * Without `offline.ts` each start needs the server.
 */
const { serviceWorker } = navigator as { serviceWorker?: ServiceWorkerContainer };

const SCRIPT = '/offline.js';

/** How many seconds a start or a sync waits for an answer of the browser. */
const PATIENCE = 3;

const givenUp = () => new Promise<false>(resolve => setTimeout(resolve, PATIENCE * 1000, false));

/** The version of the app that has arrived in the background and waits for the next start. */
export const findNewer = async () => (await serviceWorker?.getRegistration().catch(() => undefined))?.waiting;

/**
 * If a new version of the app has arrived since the last start, and no other page is open, the page loads again with
 * it. Call this before the user can type anything.
 */
export async function startNewest(): Promise<void> {
  // While `npm start` runs there is no list of files. The worker stores those that it sees, so it must come first.
  if (import.meta.env.DEV)
    await serviceWorker?.register(SCRIPT).then(
      () => serviceWorker.ready,
      () => undefined,
    );
  // The files of this page are gone as soon as another version is in charge.
  // If none is in charge any more, the browser has deleted the app's data. Until the page ends it can still send them.
  if (serviceWorker?.controller)
    serviceWorker.addEventListener('controllerchange', () => serviceWorker.controller && location.reload(), {
      once: true,
    });
  const waiting = await findNewer();
  if (!waiting) return;
  const { port1, port2 } = new MessageChannel();
  const refused = new Promise(resolve => {
    port1.onmessage = resolve;
  });
  waiting.postMessage(undefined, [port2]);
  await Promise.race([refused, givenUp()]);
}

/**
 * Looks for new files of the app, which then arrive in the background. Answers whether the newest are on the device. The
 * first ones are only fetched if the app `isUsed`: they would slow down the first login.
 */
export const fetchFiles = (isUsed: boolean): Promise<boolean> =>
  Promise.race([look(isUsed).catch(() => false), givenUp()]);

async function look(isUsed: boolean) {
  const registration = await serviceWorker?.getRegistration();
  if (!registration && isUsed) await serviceWorker?.register(SCRIPT);
  // Until the first version is stored the page comes from the server, and is the newest.
  if (!registration?.active) return true;
  await registration.update();
  const { installing } = registration;
  if (!installing) return true;
  return new Promise<boolean>(resolve => {
    installing.onstatechange = () => resolve(installing.state !== 'redundant');
  });
}
