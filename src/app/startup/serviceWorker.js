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
  if (request.method !== 'GET') return;
  const isOwn = origin === self.location.origin;
  if (isOwn && request.destination === 'document') event.respondWith(openApp(request));
  else if (isOwn && files.includes(pathname)) event.respondWith(readCopy(pathname, request));
  else if (request.destination === 'image') event.respondWith(openPicture(request));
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

/** The files that `platform/pictureCache` writes. */
let pictures;

async function openPictureFolder() {
  const root = await navigator.storage.getDirectory();
  return root.getDirectoryHandle('pictures', { create: true });
}

async function openPicture(request) {
  try {
    pictures ??= openPictureFolder();
    const entry = await (await pictures).getFileHandle(encodeURIComponent(request.url));
    const picture = await entry.getFile();
    // Browsers know photos by their first bytes, but drawings only by their type.
    const isDrawing = (await picture.slice(0, 100).text()).trimStart().startsWith('<');
    const headers = isDrawing ? { 'Content-Type': 'image/svg+xml' } : {};
    // An empty file is still being written.
    if (picture.size) return new Response(picture, { headers });
  } catch {
    // Not kept, or this browser keeps no files.
  }
  return fetch(request);
}
