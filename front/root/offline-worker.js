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

/** What a proxy says while the game's server is away. */
const AWAY = [502, 503, 504];
/** At other addresses the server itself may say so, as where it is asked for its health. */
const GAME = /^\/(classic\/.*)?$/;

async function reach(request, spare, isGame) {
  const answer = await fetch(request).catch(() => null);
  if (answer && !(isGame && AWAY.includes(answer.status))) return answer;
  const kept = await caches.match(spare);
  if (!kept) return answer ?? Response.error();
  return request.mode === 'navigate' ? untilItIsBack(request, kept) : kept;
}

/** The page asks again for what it stands in for: the game, or the city in its frame. */
function untilItIsBack({ url }, page) {
  const { origin, pathname, search } = new URL(url);
  const headers = new Headers(page.headers);
  // To the same address with a "#" a browser would only jump, and a path alone that begins with "//" names another host.
  headers.set('refresh', `10;url=${origin}${pathname}${search}`);
  return new Response(page.body, { headers });
}

self.addEventListener('fetch', (event) => {
  const { mode, url } = event.request;
  const { origin, pathname } = new URL(url);
  const spare = mode === 'navigate' ? '/offline.html' : pathname;
  if (origin !== location.origin || !FILES.includes(spare)) return;
  event.respondWith(reach(event.request, spare, spare === pathname || GAME.test(pathname)));
});
