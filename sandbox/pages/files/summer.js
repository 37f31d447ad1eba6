/*
 * Lets people choose a summer wish, see it on a poster, and save or share that poster through the
 * app. Choosing changes only the page; the wish reaches the server when the keep button is tapped.
 * The buttons get their handlers first, and only then does the page wait for the person's name and
 * earlier wish, so a slow answer doesn't block choosing or leaving.
 */
import { callApp } from './appBridge.js';

/**
 * The keys are both the button texts and what the server stores. The values name the landscape
 * pictures.
 */
const wishes = {
  去山顶看日出: 'peak-sunset',
  在湖边划一天桨: 'paddle-day',
  躺在帐篷里数星星: 'camping-night',
  踩着溪水往上走: 'stream-day',
};

const find = (selector) => document.querySelector(selector);
const poster = find('#poster');

function chooseWish(text) {
  find('#wish').textContent = text;
  find('.scene').src = `/pictures/landscape/${wishes[text]}.svg`;
  for (const button of find('#wishes').children) {
    button.setAttribute('aria-pressed', button.textContent === text);
  }
}

for (const text of Object.keys(wishes)) {
  const button = document.createElement('button');
  Object.assign(button, { type: 'button', textContent: text, onclick: () => chooseWish(text) });
  find('#wishes').append(button);
}
chooseWish(Object.keys(wishes)[0]);

/** The server identifies people by the app's session. */
async function askWishes(options) {
  const headers = { Authorization: await callApp('getSession') };
  const response = await fetch('wishes', { ...options, headers });
  if (!response.ok) throw new Error(`the server answered ${response.status}`);
  const { own, count } = await response.json();
  // The count includes the person's own wish, so with 1287 wishes they join 1286 others.
  find('#count').textContent = own
    ? `你和 ${count - 1} 位伙伴许下了愿望`
    : `${count} 位伙伴许下了愿望`;
  return own;
}

/** Ignores taps while the action runs, and shows that it runs. */
function onTap(button, action) {
  button.addEventListener('click', async () => {
    button.disabled = true;
    // Catching here lets the button be enabled again after a failure, so people can retry.
    await action().catch(() => {
      find('#count').textContent = '没有成功，请稍后再试';
    });
    button.disabled = false;
  });
}

const screenshotOfPoster = () => {
  // Measured at each tap, since scrolling moves the poster within the window.
  const { x, y, width, height } = poster.getBoundingClientRect();
  return { rect: { x, y, width, height }, snapshotWidth: 750 };
};

onTap(find('#keep'), () => askWishes({ method: 'POST', body: find('#wish').textContent }));
onTap(find('#save'), () =>
  callApp('takeScreenshotAndSaveToAlbum', { takeScreenshot: screenshotOfPoster() }),
);
for (const button of document.querySelectorAll('[data-scene]')) {
  onTap(button, () =>
    callApp('takeScreenshotAndShareToWeChat', {
      takeScreenshot: screenshotOfPoster(),
      sharedScene: button.dataset.scene,
    }),
  );
}
onTap(find('#exit'), () => callApp('exit'));

const { nickname, avatarUrl } = JSON.parse(await callApp('getUserInfo'));
if (nickname) find('#nickname').textContent = nickname;
if (avatarUrl) Object.assign(find('#avatar'), { src: avatarUrl, hidden: false });

const own = await askWishes();
// Without an earlier wish, or with one that isn't on the list, the first wish stays chosen.
if (own in wishes) chooseWish(own);
// Reached only after the earlier wish has loaded, so that loading can't overwrite a choice that
// was just kept.
find('#keep').disabled = false;
