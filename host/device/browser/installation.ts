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

/**
 * Downloads in the background what the app hasn't loaded yet, such as the view for documents, so that it works without
 * a connection, too. What fails now is downloaded at the next start.
 */
export async function installRest(): Promise<void> {
  if (import.meta.env.DEV || !navigator.serviceWorker?.controller) return;
  try {
    const files: string[] = await (await fetch('/files.json')).json();
    for (const file of files)
      if (!(await caches.match(`/${file}`))) await (await fetch(`/${file}`, { priority: 'low' })).blob();
  } catch {
    // There is no connection.
  }
}
