/*
 * Shows what is due for the order in the address and lets the visitor pay or pretend to fail. Both
 * buttons appear only once the server has described the payment, and any outcome or refusal
 * replaces the status and hides them.
 */
import { ask } from './ask.js';

const orderId = new URLSearchParams(location.search).get('orderId');
const find = (id) => document.querySelector(`#${id}`);

find('leave').addEventListener('click', () => window.close());
// Failing sends nothing to the server, so the order stays as it was.
find('fail').addEventListener('click', () => end('余额不足，付款失败'));
find('pay').addEventListener('click', () => {
  find('pay').disabled = true;
  run(async () => {
    await ask('payment', { orderId });
    end('付款成功');
  });
});

run(async () => {
  const { title, payee, price } = await ask('due-payment', { orderId });
  find('payee').textContent = `付给 ${payee}`;
  find('price').textContent = `¥${price}`;
  find('status').textContent = title;
  find('pay').hidden = false;
  find('fail').hidden = false;
});

async function run(action) {
  try {
    await action();
  } catch ({ message }) {
    end(message);
  }
}

function end(text) {
  find('status').textContent = text;
  find('pay').hidden = true;
  find('fail').hidden = true;
}
