/** Files with their content's hash in the name ("/chunk-B8hud0AT.js"): any copy is the right one. */
const HASHED_FILE = /^\/((chunk|worker|rolldown-runtime)-[\w-]{8}\.js|media\/.+-[\w-]{8}\.woff2)$/;
/** Icons and placeholders, of which an earlier build's copy does no harm. */
const IMAGE_FILE = /^\/assets\/img\//;

/** Stands last in the list of Angular's worker, so its copy is complete once this file is in it. */
const LAST_FILE = '/offline-copy.txt';

/**
 * Gives the answer of Angular's worker, or the server's while that is still making its first copy.
 * The page in half a copy may be an earlier build's, whose other files are gone from the server.
 */
async function answerSoon(event, answer) {
  if (await caches.match(LAST_FILE, { ignoreVary: true }).catch(() => true)) {
    const response = await answer;
    return response.status < 500 ? response : ((await storedCopy(event.request)) ?? response);
  }
  event.waitUntil(answer);
  return fetch(event.request).catch(() => answer);
}

/** After an update that broke off, Angular's worker leaves new pages to the server for a while. */
function storedCopy(request) {
  const file = request.mode === 'navigate' ? '/index.html' : request;
  return caches.match(file, { ignoreVary: true }).catch(() => undefined);
}

async function answerAtOnce({ request, clientId }) {
  const copy = await caches.match(request, { ignoreVary: true }).catch(() => undefined);
  if (copy) return copy;
  const response = await fetch(request);
  if (response.status === 404 && HASHED_FILE.test(new URL(request.url).pathname)) {
    // The message by which Angular's worker says so; the page then offers to reload.
    const page = await self.clients.get(clientId);
    page?.postMessage({ type: 'UNRECOVERABLE_STATE', reason: `${request.url} is gone.` });
  }
  return response;
}

/**
 * Angular's worker takes whatever comes in place of its list of files for a broken build, and a 404
 * for the order to delete its copy. As a lost connection, it does no harm.
 */
const fetchAnything = self.fetch.bind(self);
self.fetch = async (request, options) => {
  const response = await fetchAnything(request, options);
  if (!request.url?.includes('/ngsw.json?')) return response;
  const copy = response.clone();
  const list = await copy.json().catch(() => undefined);
  return response.ok && list?.hashTable ? response : new Response(null, { status: 504 });
};

// This listener comes before that of Angular's worker, and keeps some requests from it.
self.addEventListener('fetch', (event) => {
  const { origin, pathname } = new URL(event.request.url);
  const isStatic = HASHED_FILE.test(pathname) || IMAGE_FILE.test(pathname);
  if (origin !== self.location.origin || /^\/api(\/|$)/.test(pathname)) {
    // It would relay these, and turn a lost connection into a reply with status 504.
    event.stopImmediatePropagation();
  } else if (event.request.method === 'GET' && isStatic) {
    // On a first visit it would hold these until it has the whole application. `respondWith`
    // stops the event too.
    event.respondWith(answerAtOnce(event));
  } else if (event.request.method === 'GET') {
    // Angular's worker, which comes next, calls this.
    event.respondWith = (answer) =>
      FetchEvent.prototype.respondWith.call(event, answerSoon(event, answer));
  }
});

self.importScripts('ngsw-worker.js');
