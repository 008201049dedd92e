/**
 * Keeps what the page loads, as a phone keeps the bundles installed on it: without a connection the app starts from
 * there. What the cloud answers is none of it.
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
