/**
 * Logs in by QR code: it asks the server for a code, shows it, and then asks every second whether
 * someone has confirmed it. The button for a new code is hidden while one is pending, so only one
 * loop runs at a time.
 */
const status = document.querySelector('#status');
const code = document.querySelector('#code');
const renew = document.querySelector('#renew');

const pause = 1000;

renew.addEventListener('click', showCode);
showCode();

/** Shows a new code and waits until it is confirmed in the app. */
async function showCode() {
  renew.hidden = true;
  const { id, picture, expiresAt } = await ask('/sandbox/qr-logins', { method: 'POST' });
  code.src = picture;
  code.hidden = false;
  code.className = '';
  status.textContent = '请用 Peltra 扫码登录';

  // The expiry is compared with the browser's clock.
  while (Date.now() < expiresAt) {
    await new Promise((resolve) => setTimeout(resolve, pause));
    const { confirmedBy } = await ask(`/sandbox/qr-logins/${id}`);
    if (!confirmedBy) continue;
    code.className = 'over';
    status.textContent = `${confirmedBy}，你已登录`;
    return;
  }
  code.className = 'over';
  status.textContent = '二维码已过期';
  renew.hidden = false;
}

async function ask(address, options) {
  const response = await fetch(address, options);
  return response.json();
}
