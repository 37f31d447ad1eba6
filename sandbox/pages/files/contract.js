/*
 * Shows the account of the contract whose code is in the address, and sends the visitor's answer
 * to the server. The answers appear only after the account has loaded. Refusals of either request
 * end up as text in the status.
 */
import { callApp } from './appBridge.js';
import { ask } from './ask.js';

/** The bank's page. The app shows it in a frame, or the browser in its own window. */

const code = new URLSearchParams(location.search).get('code');
const find = (id) => document.querySelector(`#${id}`);

find('leave').addEventListener('click', () => {
  if (window.parent === window) window.close();
  else callApp('exit');
});
find('answers').addEventListener('click', ({ target }) => {
  // One listener serves all answers. A click between the buttons hits an element without a value
  // and is ignored.
  if (target.value) run(() => sign(target.value));
});

run(async () => {
  const { isPersonal, bankNo } = await ask('contract', { code });
  find('account').textContent = `${isPersonal ? '个人' : '对公'}账户 ${bankNo}`;
  find('status').textContent = '活动收入将结算到这张银行卡';
  find('answers').hidden = false;
});

async function sign(outcome) {
  find('answers').hidden = true;
  await ask('signature', { code, outcome });
  find('status').textContent = '签署完成，可以返回 Peltra 了';
}

async function run(action) {
  try {
    await action();
  } catch ({ message }) {
    find('status').textContent = message;
  }
}
