/** Answers a page that cannot be reached. The server alone knows the game, so nothing of it is ever cached. */
const CACHE = 'varrow-install-4';
const FILES = ['/offline.html', '/icon-192.png', '/icon-512.png'];

self.addEventListener('install', (event) => {
  event.waitUntil(caches.open(CACHE).then((cache) => cache.addAll(FILES)));
});

self.addEventListener('activate', (event) => {
  event.waitUntil(
    caches
      .keys()
      .then((names) =>
        Promise.all(
          names
            .filter((name) => name.startsWith('varrow-install-') && name !== CACHE)
            .map((name) => caches.delete(name)),
        ),
      ),
  );
});

self.addEventListener('fetch', (event) => {
  const { mode, url } = event.request;
  const { origin, pathname } = new URL(url);
  const spare = mode === 'navigate' ? '/offline.html' : pathname;
  if (origin !== location.origin || !FILES.includes(spare)) return;
  event.respondWith(fetch(event.request).catch(() => caches.match(spare)));
});
