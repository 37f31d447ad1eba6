import { ask } from './ask.js';
import { offerAfterLogin } from './phoneLogin.js';

/** The page that a friend opens from the card of a ticket in a chat. */

const find = (selector) => document.querySelector(selector);

/** The app escapes values so that "+" is a plus sign, not a space. */
const query = Object.fromEntries(
  location.search
    .slice(1)
    .split('&')
    .map((pair) => pair.split('=').map(decodeURIComponent)),
);

async function showTicket() {
  const { title, group, startsAt, place, picture } = await ask('offered-ticket', {
    code: query.exchangeCode,
  });
  find('#picture').src = picture;
  find('#title').textContent = group ? `${group} | ${title}` : title;
  find('#time').textContent = new Date(startsAt).toLocaleString('zh-CN', {
    dateStyle: 'full',
    timeStyle: 'short',
  });
  find('#place').textContent = place;
  find('#status').textContent = '登录后领取，一起出发';
  find('#ticket').hidden = false;
  find('#take').hidden = false;
}

if (query.shareUser) find('#giver').textContent = `${query.shareUser}送你一张票`;
if (/^https?:/.test(query.avatar)) {
  find('#avatar').src = query.avatar;
  find('#avatar').hidden = false;
}
offerAfterLogin(find('#take'), find('#status'), async (login) => {
  const { nickname } = await ask('taken-ticket', { code: query.exchangeCode, ...login });
  find('#wallet').hidden = false;
  return `${nickname}，票已经在你的票夹里了`;
});
try {
  await showTicket();
} catch (error) {
  find('#status').textContent = error.message;
}
