/** Has the browser keep the app's files, so that it starts without a connection, too. Only the first visit waits. */
export async function installApp(): Promise<void> {
  const { serviceWorker } = navigator;
  // Browsers offer it only over a safe connection and on the same machine, and some not at all in private.
  if (!serviceWorker) return;
  const inCharge = new Promise(resolve => {
    serviceWorker.addEventListener('controllerchange', resolve, { once: true });
  });
  const registration = await serviceWorker.register('/offline.js').catch(() => undefined);
  if (registration && !registration.active) await inCharge;
}
