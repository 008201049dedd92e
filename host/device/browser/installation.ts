/**
 * Lets the browser store the app's files, so that it also starts without a connection. Only the first visit waits for
 * this.
 */
export async function installApp(): Promise<void> {
  const { serviceWorker } = navigator;
  // Browsers offer this only over HTTPS or on the same machine, and some don't offer it in private windows.
  if (!serviceWorker) return;
  const inCharge = new Promise(resolve => {
    serviceWorker.addEventListener('controllerchange', resolve, { once: true });
  });
  const registration = await serviceWorker.register('/offline.js').catch(() => undefined);
  if (registration && !registration.active) await inCharge;
}
