/*
 * Caches the app's own files, so that it starts and changes pages without a network. Requests to server scripts are
 * left alone. After the first visit the cache contains the login page, and after a login the whole release, which then
 * starts without asking the server.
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
  // The page asks whether a newer release can be offered to the user, which needs all its files here.
  const isHere = fetchRelease().catch(() => false);
  event.waitUntil(isHere.then(answer => port.postMessage(answer)));
});

self.addEventListener('fetch', event => {
  const { request } = event;
  const { origin, pathname } = new URL(request.url);
  if (request.method !== 'GET' || origin !== location.origin || !pathname.startsWith(scope)) return;
  const file = pathname.slice(scope.length);
  // Links in messages use the product path. Its files aren't cached, so its start page must not be cached, either.
  if (/^tesmar(\/|$)/.test(file)) return;
  // The local server's list of sent messages isn't a page of the app.
  if (file === 'outbox') return;
  // Addresses with a dot are files or server scripts, not pages of the app.
  if (request.mode === 'navigate' && !file.includes('.')) event.respondWith(openApp(event));
  else if (pathname === settings) event.respondWith(keptSettings(event));
  else if (hashed.test(file) || file.startsWith('assets/')) event.respondWith(cacheFirst(request));
});

/**
 * Caches the start page and its files, which were loaded before this worker ran. Most of them are still in the browser's
 * own cache.
 */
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
/** Callers that come while a release is being downloaded share that download. */
function fetchRelease(started) {
  fetching ??= caches
    .open(kept)
    .then(cache => keepRelease(cache, started))
    .finally(() => (fetching = undefined));
  return fetching;
}

/**
 * Downloads the files of the newest release that are missing here. Resolves to true if that release starts next.
 * `started` is the file list of the release with which a window has just opened. If that is the newest one, and no
 * other window may run an older one, the files of older releases are deleted.
 */
async function keepRelease(cache, started) {
  const listed = await fetch(list, { cache: 'no-store' });
  // The start page is uploaded last. As long as it is the old one, the files of a new release may be incomplete.
  const page = await fetch(start, { cache: 'no-store' });
  const named = await startFiles(page);
  // A start page without files comes from the login page of a network, such as a hotel's.
  if (!named.length || listed.status >= 500) return false;
  const files = await filesOf(listed);
  // Without a file list, the release can't be cached as a whole. If it is a newer one, the old list is deleted, so that
  // each start asks the server for the newest release.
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

/** Returns the files of a release, or undefined if the server has no list or refuses to send it. */
async function filesOf(listed) {
  const text = await listed.clone().text();
  // A truncated list throws an error here, because it must not count as missing.
  return text.startsWith('[') ? JSON.parse(text) : undefined;
}

/** The files that a start page refers to. */
const startFiles = async page => (await page?.clone().text())?.match(/\w+-[\w-]{8}\.(js|css)/g) ?? [];

/** Caches a start page after its files, so that the cache never contains it without them. */
async function keepStart(cache, page) {
  const files = await startFiles(page);
  for (const file of files) await keepFile(cache, file);
  // The response may come from the login page of a network instead.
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
  // Broken settings on the server must not replace the working ones in the cache.
  const isRead =
    isFile(answer, 'json') &&
    (await answer
      .clone()
      .json()
      .then(Boolean, () => false));
  if (isRead) await keepIfRoom(cache, settings, answer);
  return answer;
}

/** Caches a response if there is room. If the storage is full, the response can be used all the same. */
const keepIfRoom = (cache, request, answer) => cache.put(request, answer.clone()).catch(() => undefined);

/** For a missing file, a static server may send the start page, which must not be cached as that file. */
function isFile(answer, type) {
  const found = answer.headers.get('content-type') ?? '';
  return answer.ok && (type ? found.includes(type) : !found.includes('html'));
}

/** If the cache contains a whole release, it starts at once, and a newer one is downloaded for the next start. */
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

/** Fails after three seconds, so that a weak network doesn't delay what the cache can deliver. */
const inTime = answer => Promise.race([answer, pause(3000).then(() => Promise.reject(new Error('late')))]);

async function cacheFirst(request) {
  const cache = await caches.open(kept);
  const held = await cache.match(request, { ignoreSearch: true });
  if (held) return held;
  const answer = await fetch(request);
  if (hashed.test(request.url) && isFile(answer)) await keepIfRoom(cache, request, answer);
  return answer;
}
