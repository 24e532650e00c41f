/*
 * Keeps the app's own files, so that it starts and changes pages without a network. Server scripts never pass here.
 * After a first visit that is the login page, after a login the whole release, which then starts without asking.
 */
const kept = 'velmora-app';
const hashed = /-[\w-]{8}\.(js|css)$/;
const scope = new URL(self.registration.scope).pathname;
const [start, settings, list] = ['', 'settings.json', 'files.json'].map(file => scope + file);

self.addEventListener('install', event => {
  void self.skipWaiting();
  event.waitUntil(keepFirstVisit().catch(() => undefined));
});
self.addEventListener('activate', event => event.waitUntil(self.clients.claim()));
self.addEventListener('message', event => {
  const [port] = event.ports;
  if (!port) return event.waitUntil(keepAfterLogin());
  // A newer release is offered once its files are here.
  const isHere = fetchRelease().catch(() => false);
  event.waitUntil(isHere.then(answer => port.postMessage(answer)));
});

self.addEventListener('fetch', event => {
  const { request } = event;
  const { origin, pathname } = new URL(request.url);
  if (request.method !== 'GET' || origin !== location.origin || !pathname.startsWith(scope)) return;
  const file = pathname.slice(scope.length);
  // Links in messages lead to the product path. Its files aren't kept here, so neither may its start page be.
  if (/^tesmar(\/|$)/.test(file)) return;
  // Addresses with a dot are files or scripts of the service, not pages of the app.
  if (request.mode === 'navigate' && !file.includes('.')) event.respondWith(openApp(event));
  else if (pathname === settings) event.respondWith(keptSettings(event));
  else if (hashed.test(file) || file.startsWith('assets/')) event.respondWith(cacheFirst(request));
});

/** The first visit's files came before this worker was there; most of them still lie in the browser's own cache. */
async function keepFirstVisit() {
  const cache = await caches.open(kept);
  if (await cache.match(start)) return;
  await keepSettings(cache);
  await keepStart(cache, await fetch(start));
}

async function keepAfterLogin() {
  const cache = await caches.open(kept);
  if (!(await cache.match(list))) await fetchRelease();
}

let fetching;
/** Whoever asks while the newest release is on its way waits for the same files. */
function fetchRelease(started) {
  fetching ??= caches
    .open(kept)
    .then(cache => keepRelease(cache, started))
    .finally(() => (fetching = undefined));
  return fetching;
}

/**
 * Fetches what the newest release lacks here, and tells whether it starts next. `started` is the list of the release with
 * which a window has just opened: once that is the newest, and no other window may run a former one, its files go.
 */
async function keepRelease(cache, started) {
  const listed = await fetch(list, { cache: 'no-store' });
  // The start page is the last file of a release to reach the server. Before that, others may be there only in part.
  const page = await fetch(start, { cache: 'no-store' });
  const named = await startFiles(page);
  // Here a network's login page has answered.
  if (!named.length || listed.status >= 500) return false;
  const files = await filesOf(listed);
  // Without its list a newer release can't be kept as a whole, so from now on each start asks for the newest.
  if (!files) {
    const held = await startFiles(await cache.match(start));
    if (!named.every(file => held.includes(file))) await cache.delete(list);
    return true;
  }
  if (!named.every(file => files.includes(file))) return false;
  for (const file of files) await keepFile(cache, file);
  await keepStart(cache, page);
  await cache.put(list, listed);
  const running = await started?.json();
  if (!running?.every(file => files.includes(file)) || (await self.clients.matchAll()).length > 1) return true;
  for (const { url } of await cache.keys()) {
    const [, folder, file] = /(.*\/)(.*)/.exec(new URL(url).pathname);
    if (folder === scope && hashed.test(file) && !files.includes(file)) await cache.delete(url);
  }
  return true;
}

/** The files of a release. A server may refuse lists of this kind, or lack them since its last release. */
async function filesOf(listed) {
  const text = await listed.clone().text();
  // One that broke off on its way fails here: it isn't missing.
  return text.startsWith('[') ? JSON.parse(text) : undefined;
}

/** The files that a start page names. */
const startFiles = async page => (await page?.clone().text())?.match(/\w+-[\w-]{8}\.(js|css)/g) ?? [];

/** A start page is kept after its files, so that it never stands there without them. */
async function keepStart(cache, page) {
  const files = await startFiles(page);
  for (const file of files) await keepFile(cache, file);
  // A network's login page may answer in its place.
  if (files.length && isFile(page, 'html')) await cache.put(start, page);
}

async function keepFile(cache, file) {
  if (hashed.test(file) && (await cache.match(scope + file))) return;
  const answer = await fetch(scope + file);
  if (!isFile(answer)) throw new Error(`${file} is missing`);
  await cache.put(scope + file, answer);
}

async function keepSettings(cache) {
  const answer = await fetch(settings);
  // A slip of the pen on the server must not take the place of what works here.
  const isRead =
    isFile(answer, 'json') &&
    (await answer
      .clone()
      .json()
      .then(Boolean, () => false));
  if (isRead) await keepIfRoom(cache, settings, answer);
  return answer;
}

/** What a full device can't keep serves all the same. */
const keepIfRoom = (cache, request, answer) => cache.put(request, answer.clone()).catch(() => undefined);

/** A static server may answer a missing file with the start page, which must not take the file's place. */
function isFile(answer, type) {
  const found = answer.headers.get('content-type') ?? '';
  return answer.ok && (type ? found.includes(type) : !found.includes('html'));
}

/** A release that is here as a whole starts at once, and a newer one is fetched for the next start. */
async function openApp(event) {
  const cache = await caches.open(kept);
  const held = await cache.match(start);
  const listed = await cache.match(list);
  if (held && listed) {
    event.waitUntil(
      pause(3000)
        .then(() => fetchRelease(listed))
        .catch(() => undefined),
    );
    return held;
  }
  try {
    const answer = await (held ? inTime(fetch(event.request)) : fetch(event.request));
    event.waitUntil(keepStart(cache, answer.clone()).catch(() => undefined));
    return held && answer.status >= 500 ? held : answer;
  } catch {
    return held ?? Response.error();
  }
}

async function keptSettings(event) {
  const cache = await caches.open(kept);
  const held = await cache.match(settings);
  const fresh = keepSettings(cache);
  if (!held) return fresh.catch(() => Response.error());
  event.waitUntil(fresh.catch(() => undefined));
  return held;
}

const pause = time => new Promise(done => setTimeout(done, time));

/** A weak network must not keep the user waiting for what the app has already. */
const inTime = answer => Promise.race([answer, pause(3000).then(() => Promise.reject(new Error('late')))]);

async function cacheFirst(request) {
  const cache = await caches.open(kept);
  const held = await cache.match(request, { ignoreSearch: true });
  if (held) return held;
  const answer = await fetch(request);
  if (hashed.test(request.url) && isFile(answer)) await keepIfRoom(cache, request, answer);
  return answer;
}
