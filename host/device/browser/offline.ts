import { version } from 'pdfjs-dist/package.json';
import { clientsClaim } from 'workbox-core';
import { PrecacheController, type PrecacheEntry, PrecacheRoute } from 'workbox-precaching';
import { registerRoute, setCatchHandler } from 'workbox-routing';
import { NetworkFirst, StaleWhileRevalidate } from 'workbox-strategies';

/**
 * The service worker, which keeps the app's files on the device. Each version of the app has its own, and the browser
 * installs it beside the last one. `tools/offlineFiles.ts` builds it as `/offline.js`.
 */
declare const self: ServiceWorkerGlobalScope;

/** All files of this version with their hashes. There is no list while `npm start` runs. */
declare const FILES: PrecacheEntry[] | undefined;

/** The header `Vary` makes the browser compare the headers of requests. Those of the page and of this worker differ. */
const matchOptions = { ignoreVary: true };

/** The browser's own cache may hold a wrong answer, so the server is asked whether that is still right. */
const fetchOptions: RequestInit = { cache: 'no-cache' };

if (FILES) {
  const files = new PrecacheController();
  Object.assign(files.strategy, { matchOptions, fetchOptions: { ...fetchOptions, priority: 'low' } });
  files.addToCacheList(FILES);
  // All versions share a cache, and each removes the files of others when it takes over. It must leave those that a
  // still newer version is fetching. If it began just before, that version finds the gaps when it looks a second time.
  self.addEventListener('activate', event => {
    if (!self.registration.installing) files.activate(event);
  });
  self.addEventListener('install', event =>
    event.waitUntil(files.install(event).then(() => files.install(event))),
  );
  registerRoute(new PrecacheRoute(files, { ignoreURLParametersMatching: [/./] }));
  keepDocumentFiles();
} else {
  registerRoute(
    // Of the page `signed-in.html` the cache would also keep the address, which holds a token.
    ({ sameOrigin, url }) => sameOrigin && !/^\/(cloud|sign-in|signed-in|catalog)\b/.test(url.pathname),
    new NetworkFirst({ matchOptions }),
  );
}

/**
 * If a document doesn't contain its East Asian font, its signs can only be read with a file from the folder `cmaps`. All of these
 * files would make the first start slower, so the device only keeps those that a document has needed.
 */
function keepDocumentFiles() {
  const folder = `pdfjs-${version}`;
  registerRoute(
    ({ sameOrigin, url }) => sameOrigin && url.pathname.startsWith(`/${folder}/cmaps/`),
    // No list has their hashes. So the server is asked again each time, since a proxy may have answered in its place.
    new StaleWhileRevalidate({
      cacheName: folder,
      matchOptions,
      fetchOptions,
      plugins: [{ cacheWillUpdate: async ({ response }) => (isFile(response) ? response : null) }],
    }),
  );
  self.addEventListener('activate', event => event.waitUntil(removeOlder(folder)));
}

/** Many proxies and servers send a page in place of a file. */
const isFile = ({ ok, headers }: Response) => ok && !headers.get('Content-Type')?.startsWith('text/html');

/** Removes the files for earlier versions of the PDF library. */
async function removeOlder(folder: string) {
  for (const name of await caches.keys())
    if (name.startsWith('pdfjs-') && name !== folder) await caches.delete(name);
}

// Without this the browser would say that the app can't be reached if it can't read its cache, even with a network. The server may
// have a newer version by now. Its page names files of its own, and those aren't on the list above.
setCatchHandler(({ request }) => fetch(request));

// The page that has installed the first version gets its further files from here at once.
clientsClaim();

self.addEventListener('message', event => event.waitUntil(takeOver(event.ports[0])));

/** A page that is just starting asks this version to take over. Other open pages would lose their files by that. */
async function takeOver(refusal?: MessagePort) {
  const pages = await self.clients.matchAll({ type: 'window', includeUncontrolled: true });
  if (pages.length > 1) refusal?.postMessage(undefined);
  else await self.skipWaiting();
}
