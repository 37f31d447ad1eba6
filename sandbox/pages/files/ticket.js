/** What a friend sees who opens the card of a ticket in a chat. */

const find = (selector) => document.querySelector(selector);

/** The values are written as the app escapes them, where "+" is a plus. */
const query = Object.fromEntries(
  location.search
    .slice(1)
    .split('&')
    .map((pair) => pair.split('=').map(decodeURIComponent)),
);

async function ask(address, values) {
  const response = await fetch(address, { method: 'POST', body: JSON.stringify(values) });
  const answer = await response.json();
  if (!response.ok) throw new Error(answer.msg);
  return answer;
}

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

async function takeTicket(event) {
  event.preventDefault();
  const button = find('#take button');
  button.disabled = true;
  try {
    const { nickname } = await ask('taken-ticket', {
      code: query.exchangeCode,
      cellphone: find('#cellphone').value,
      smsCode: find('#code').value,
    });
    find('#status').textContent = `${nickname}，票已经在你的票夹里了`;
    find('#take').hidden = true;
    find('#wallet').hidden = false;
  } catch (error) {
    find('#status').textContent = error.message;
    button.disabled = false;
  }
}

if (query.shareUser) find('#giver').textContent = `${query.shareUser}送你一张票`;
if (/^https?:/.test(query.avatar)) {
  find('#avatar').src = query.avatar;
  find('#avatar').hidden = false;
}
find('#take').addEventListener('submit', takeTicket);
try {
  await showTicket();
} catch (error) {
  find('#status').textContent = error.message;
}
