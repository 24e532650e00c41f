// `npm run dev` serves this instead of the app's service worker. It removes a worker that an older version of the code
// has left in the browser, because the files that it has stored don't work together with those of the next start.
self.addEventListener('install', () => void self.skipWaiting());
self.addEventListener('activate', event => event.waitUntil(removeWorker()));

async function removeWorker() {
  await caches.delete('velmora-app');
  await self.registration.unregister();
  for (const page of await self.clients.matchAll({ type: 'window' })) void page.navigate(page.url);
}
