/* Keeps the app's own files, so that it starts and changes pages without a network. Server scripts never pass here. */
const kept = 'velmora-app';
const hashed = /-[A-Z0-9]{8}\.(js|css)$/;
const scope = new URL(self.registration.scope).pathname;

self.addEventListener('install', () => self.skipWaiting());
self.addEventListener('activate', event => event.waitUntil(self.clients.claim()));
self.addEventListener('message', event => event.waitUntil(keepRelease(event.data)));

/** Fetches what the release lacks here and drops the files of older ones. `main` tells which release runs. */
async function keepRelease(main) {
  const cache = await caches.open(kept);
  const files = await (await fetch(`${scope}files.json`, { cache: 'no-store' })).json();
  // A newer release has come since: its files wait for the next start.
  if (!files.includes(main)) return;
  for (const file of ['', ...files]) {
    if (!hashed.test(file) || !(await cache.match(scope + file))) await cache.add(scope + file);
  }
  // The first visit's came before this worker was there.
  const settings = await fetch(`${scope}settings.json`).catch(() => undefined);
  if (settings) await keep(cache, `${scope}settings.json`, settings, 'json');
  for (const { url } of await cache.keys()) {
    const file = new URL(url).pathname.slice(scope.length);
    if (hashed.test(file) && !files.includes(file)) await cache.delete(url);
  }
}

self.addEventListener('fetch', event => {
  const { request } = event;
  const { origin, pathname } = new URL(request.url);
  if (request.method !== 'GET' || origin !== location.origin || !pathname.startsWith(scope)) return;
  const file = pathname.slice(scope.length);
  // Addresses with a dot are files or scripts of the service, not pages of the app.
  if (request.mode === 'navigate' && !file.includes('.')) event.respondWith(networkFirst(request, scope));
  else if (file === 'settings.json') event.respondWith(networkFirst(request, pathname));
  else if (hashed.test(file) || file.startsWith('assets/')) event.respondWith(cacheFirst(request));
});

/** A static server may answer a missing file with the start page, which must not take the file's place. */
async function keep(cache, place, answer, type) {
  if (answer.ok && answer.headers.get('content-type')?.includes(type)) await cache.put(place, answer.clone());
}

async function networkFirst(request, place) {
  const cache = await caches.open(kept);
  const held = await cache.match(place);
  try {
    const answer = await (held ? inTime(fetch(request)) : fetch(request));
    await keep(cache, place, answer, place === scope ? 'html' : 'json');
    return answer;
  } catch {
    return held ?? Response.error();
  }
}

/** A weak network must not keep the user waiting for what the app has already. */
const inTime = answer =>
  Promise.race([answer, new Promise((_, late) => setTimeout(() => late(new Error('late')), 3000))]);

async function cacheFirst(request) {
  const cache = await caches.open(kept);
  const held = await cache.match(request, { ignoreSearch: true });
  if (held) return held;
  const answer = await fetch(request);
  if (answer.ok && hashed.test(request.url)) await cache.put(request, answer.clone());
  return answer;
}
