/**
 * Keeps a copy of the app on the phone, so that it starts quickly and offline. The build adds the constants `version`,
 * `files` and `backendPaths` above this code. A new version is copied in the background, and the next start uses it.
 * The old copy is deleted only when all pages of the old version are closed.
 */
/* global version, files, backendPaths */

self.addEventListener('install', (event) => {
  event.waitUntil(copyApp());
});

/**
 * Takes unchanged files from the old version and downloads the others. The page comes last, since `openApp` takes a copy
 * with a page for complete. The browser tries again at the next start, and when the app comes to the front.
 */
async function copyApp() {
  const copy = await caches.open(version);
  try {
    await Promise.all(
      files.map(async (name) => copy.put(name, (await findKept(name)) ?? (await download(name)))),
    );
    await copy.put('/', await download('/'));
    // If the version before this one was activated meanwhile, it has deleted this copy.
    if (!(await caches.has(version))) throw new Error('the copy was deleted');
  } catch (error) {
    // On a full phone, half a copy would take the place of the user's data.
    if (!(await copy.match('/'))) await caches.delete(version);
    throw error;
  }
}

async function findKept(name) {
  const kept = name.startsWith('/assets/') ? await caches.match(name) : undefined;
  if (!kept || !isPage(kept)) return kept;
  // Earlier versions stored pages in place of files. The old service worker would also give them to the new page.
  for (const other of await caches.keys()) await (await caches.open(other)).delete(name);
  return undefined;
}

/**
 * While a release reaches one server after the other, an old one may answer: with its own page, also in place of files
 * that it doesn't have. Then the copy must wait, since it would be used until the next release.
 */
async function download(name) {
  // The HTTP cache may contain an outdated file or, in place of a new file, the page of an old server.
  const answer = await fetch(name, { cache: 'no-cache' });
  const isRight =
    name === '/' ? (await answer.clone().text()).includes(version) : answer.ok && !isPage(answer);
  if (!isRight) throw new Error(`the server doesn't have ${name} of this version`);
  return answer;
}

function isPage(answer) {
  return answer.headers.get('Content-Type')?.startsWith('text/html') ?? false;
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
  // An old page also asks for `/`, to see whether there is a newer one.
  const opensApp = request.destination === 'document' || pathname === '/';
  if (isAppFile && opensApp) event.respondWith(openApp(request));
  else if (isAppFile) event.respondWith(readCopy(request));
  else if (request.destination === 'image') event.respondWith(openPicture(request));
});

/** Opens the newest complete copy. A copy that is still loading has no page yet. */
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

/** The folders with the files of `platform/pictureCache`. */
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
  // Browsers detect the type of photos from their content, but SVG needs a content type.
  const isDrawing = (await picture.slice(0, 100).text()).trimStart().startsWith('<');
  const headers = isDrawing ? { 'Content-Type': 'image/svg+xml' } : {};
  return new Response(picture, { headers });
}

/** The picture isn't stored, or the browser doesn't support private files. */
function giveNothing() {}

async function findSeenPicture(url) {
  const entry = await (await openFolder('pictures')).getFileHandle(encodeURIComponent(url));
  return readWhole(entry);
}

/** Each kept picture is stored in one size, which is used for all. */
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

/** A tap on a notification brings the app to the front and passes the data of the notification to it. */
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
