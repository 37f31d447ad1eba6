/* global carryPhone */
const form = document.querySelector('form');
const status = document.querySelector('#status');

/** Milliseconds. Short, so that a page finds the phone already moving after a reload. */
const checkIntervalMs = 20;

let app;
let walk;
let carried;

for (const { id, title } of await ask('routes')) form.routeId.add(new Option(title, id));

form.addEventListener('submit', async (event) => {
  event.preventDefault();
  // Browsers open windows only during the tap.
  if (!app || app.closed) app = open('/', 'peltra', 'popup,width=375,height=812');
  const { routeId, speed } = form;
  walk = await ask('walk', {
    method: 'POST',
    body: JSON.stringify({ routeId: routeId.value, speed: Number(speed.value) }),
  });
  carried = undefined;
  status.textContent = `正在走：${routeId.selectedOptions[0].text}`;
});

setInterval(() => {
  if (!walk || app.closed || app.document === carried || app.location.href === 'about:blank')
    return;
  carried = app.document;
  carryPhone(app, walk);
}, checkIntervalMs);

async function ask(address, options) {
  const response = await fetch(address, options);
  return response.json();
}
