/**
 * Stores the files that the page loads, so that the app also starts without a connection. Answers of the cloud are not
 * stored.
 */
addEventListener('install', () => skipWaiting());
addEventListener('activate', event => event.waitUntil(clients.claim()));

addEventListener('fetch', event => {
  const { method, url } = event.request;
  const { origin, pathname } = new URL(url);
  if (method === 'GET' && origin === location.origin && !pathname.startsWith('/sign-in'))
    event.respondWith(answer(event));
});

async function answer(event) {
  const { request } = event;
  const cache = await caches.open('app');
  try {
    const response = await fetch(request);
    if (response.ok) event.waitUntil(cache.put(request, response.clone()));
    return response;
  } catch (failure) {
    const kept = await cache.match(request, { ignoreVary: true });
    if (kept) return kept;
    throw failure;
  }
}
