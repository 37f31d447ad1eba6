/**
 * Keeps a copy of the app on the phone, so that it starts without a network. The build writes the
 * constants `version` and `files` above this code.
 */
/* global version, files */

/** On a slow network the copy is shown sooner than the server's page. */
const longestWait = 500;

self.addEventListener('install', (event) => {
  event.waitUntil(caches.open(version).then((copy) => copy.addAll(files)));
});

self.addEventListener('activate', (event) => {
  event.waitUntil(
    caches
      .keys()
      .then((names) => Promise.all(names.map((name) => name !== version && caches.delete(name)))),
  );
});

self.addEventListener('fetch', (event) => {
  const { request } = event;
  const { origin, pathname } = new URL(request.url);
  if (request.method !== 'GET' || origin !== self.location.origin) return;
  if (request.destination === 'document') event.respondWith(openApp(request));
  else if (files.includes(pathname)) event.respondWith(readCopy(pathname, request));
});

async function openApp(request) {
  const copy = await caches.match('/');
  if (!copy) return fetch(request);
  const late = new Promise((resolve) => setTimeout(resolve, longestWait, copy));
  return Promise.race([fetch(request).catch(() => copy), late]);
}

async function readCopy(path, request) {
  return (await caches.match(path)) ?? fetch(request);
}
