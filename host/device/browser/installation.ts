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

/**
 * Fetches in the background what the app hasn't loaded yet, such as the view for documents, so that it is there when the
 * first one opens in a cellar. What the connection doesn't bring now follows at the next start.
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
