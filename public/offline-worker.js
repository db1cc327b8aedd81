// Angular's worker would relay every request, and turn a lost connection into a reply with
// status 504. It is to see the application's own files and pages only; this listener comes first.
self.addEventListener('fetch', (event) => {
  const { origin, pathname } = new URL(event.request.url);
  if (origin !== self.location.origin || /^\/api(\/|$)/.test(pathname)) {
    event.stopImmediatePropagation();
  }
});

self.importScripts('ngsw-worker.js');
