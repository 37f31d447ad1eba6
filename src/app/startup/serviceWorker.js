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
const folders = {};

function openFolder(name) {
  folders[name] ??= navigator.storage
    .getDirectory()
    .then((root) => root.getDirectoryHandle(name, { create: true }));
  return folders[name];
}

async function openPicture(request) {
  const picture =
    (await findSeenPicture(request.url).catch(giveNothing)) ??
    (await findKeptPicture(request.url).catch(giveNothing));
  if (!picture) return fetch(request);
  // Browsers know photos by their first bytes, but drawings only by their type.
  const isDrawing = (await picture.slice(0, 100).text()).trimStart().startsWith('<');
  const headers = isDrawing ? { 'Content-Type': 'image/svg+xml' } : {};
  return new Response(picture, { headers });
}

/** Not kept, or this browser keeps no files. */
function giveNothing() {}

async function findSeenPicture(url) {
  const entry = await (await openFolder('pictures')).getFileHandle(encodeURIComponent(url));
  return readWhole(entry);
}

/** They are kept in one size, which serves for all. */
async function findKeptPicture(url) {
  const name = encodeURIComponent(url.replace(/[?&]w=\d+$/, ''));
  const copies = await (await openFolder('kept-pictures')).getDirectoryHandle(name);
  for await (const entry of copies.values()) {
    const picture = await readWhole(entry);
    if (picture) return picture;
  }
}

/** An empty file is still being written. */
async function readWhole(entry) {
  const file = await entry.getFile();
  return file.size ? file : undefined;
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
