/**
 * Keeps a copy of the app on the phone, so that it starts at once and without a network. The build
 * writes the constants `version`, `files` and `backendPaths` above this code.
 *
 * A new version is copied behind the running one, and the next start opens it. Pages of the version
 * before go on finding their files: its copy stays until the last of them is closed.
 */
/* global version, files, backendPaths */

self.addEventListener('install', (event) => {
  event.waitUntil(copyApp());
});

/** Takes over what hasn't changed. The page itself comes with the last files, all of them or none. */
async function copyApp() {
  const copy = await caches.open(version);
  const missing = [];
  for (const name of files) {
    const kept = name.startsWith('/assets/') && (await caches.match(name));
    if (kept) await copy.put(name, kept);
    else missing.push(newestOf(name));
  }
  await copy.addAll(missing);
}

/** Names without a hash stay the same, and the browser may remember what they meant in the version before. */
function newestOf(name) {
  return new Request(name, { cache: name.startsWith('/assets/') ? 'default' : 'no-cache' });
}

self.addEventListener('activate', (event) => {
  event.waitUntil(Promise.all([deleteOldCopies(), self.clients.claim()]));
});

async function deleteOldCopies() {
  const names = await caches.keys();
  await Promise.all(names.map((name) => name !== version && caches.delete(name)));
}

self.addEventListener('fetch', (event) => {
  const { request } = event;
  const { origin, pathname } = new URL(request.url);
  if (request.method !== 'GET') return;
  const isAppFile =
    origin === self.location.origin &&
    !backendPaths.some((path) => `${pathname}/`.startsWith(`${path}/`));
  if (isAppFile && request.destination === 'document') event.respondWith(openApp(request));
  else if (isAppFile) event.respondWith(readCopy(request));
  else if (request.destination === 'image') event.respondWith(openPicture(request));
});

/** The newest copy is the last one made; one that isn't complete yet has no page. */
async function openApp(request) {
  for (const cacheName of (await caches.keys()).reverse()) {
    const page = await caches.match('/', { cacheName });
    if (page) return page;
  }
  return fetch(request);
}

async function readCopy(request) {
  return (await caches.match(request)) ?? fetch(request);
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

/** A tap on a notification brings the app to the front, which knows what to open. */
self.addEventListener('notificationclick', (event) => {
  event.notification.close();
  event.waitUntil(openAnnounced(event.notification.data));
});

async function openAnnounced(data) {
  const [page] = await self.clients.matchAll({ type: 'window' });
  if (!page) return data?.location && self.clients.openWindow(data.location);
  page.postMessage(data);
  return page.focus();
}
