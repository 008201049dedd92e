/**
 * Stores the files that the page loads, so that the app also starts without a connection. Answers of the cloud are not
 * stored. Each build of the app has its own cache, so that the files of old builds can be removed.
 */
addEventListener('install', () => skipWaiting());
addEventListener('activate', event => event.waitUntil(clients.claim()));

addEventListener('fetch', event => {
  const { method, url } = event.request;
  const { origin, pathname } = new URL(url);
  if (method === 'GET' && origin === location.origin && !/^\/(sign-in|catalog)\b/.test(pathname))
    event.respondWith(answer(event));
});

async function answer(event) {
  const { request } = event;
  // The names of these files change with their content. So a stored one is right, and there may be no answer for long.
  const asset = new URL(request.url).pathname.startsWith('/assets/') && (await find(request));
  if (asset) {
    event.waitUntil(keep(request, asset.clone()));
    return asset;
  }
  try {
    const response = await fetch(request);
    if (response.ok) event.waitUntil(keep(request, response.clone()));
    return response;
  } catch (failure) {
    const kept = await find(request);
    if (kept) return kept;
    throw failure;
  }
}

async function find(request) {
  for (const build of await builds()) {
    const kept = await caches.match(request, { cacheName: build, ignoreVary: true });
    if (kept) return kept;
  }
  return undefined;
}

/** The names of the caches, newest first. */
const builds = async () => (await caches.keys()).reverse();

async function keep(request, response) {
  const known = await builds();
  const build = (await readBuild(response.clone())) ?? known[0] ?? 'app';
  // After a return to an earlier build its cache must be the newest again.
  if (known.indexOf(build) > 0) await caches.delete(build);
  const cache = await caches.open(build);
  await cache.put(request, response);
  // A page of the last build may still be open.
  for (const old of (await builds()).slice(2)) await caches.delete(old);
}

/** The page's first script, whose name changes with each build. Other files don't tell their build. */
async function readBuild(response) {
  if (!response.headers.get('Content-Type')?.startsWith('text/html')) return undefined;
  return (await response.text()).match(/src="(\/assets\/[^"]+\.js)"/)?.[1];
}
