/*
 * Simulated walks are checked through the browser's own geolocation, without looking at the map.
 * One journey steers a phone from the desk page, which opens it as a popup and can later move it
 * to another route. The other jumps ahead on the page's clock and reloads.
 */
import { drawLegs } from '../sandbox/walker/madeWalk.ts';
import { expect, test } from './journey.ts';
import { logIn, member, showTab } from './steps.ts';
import { carryAlong } from './walk.ts';

const findLatitude = () =>
  new Promise<number>((resolve) => {
    // An error gives latitude 0 instead of rejecting, so a poll can go on.
    navigator.geolocation.getCurrentPosition(
      ({ coords }) => resolve(coords.latitude),
      () => resolve(0),
    );
  });

test('a new user moves their phone along a route, at the desk', async ({ page }) => {
  await page.goto('/pages/walk.html');
  await page.getByLabel('路线').selectOption({ index: 2 });
  const opening = page.waitForEvent('popup');
  await page.getByRole('button', { name: '出发' }).click();
  const phone = await opening;
  await logIn(phone, member);
  await showTab(phone, '路线');
  await expect(phone.getByRole('img', { name: '我的位置' })).toBeVisible();
  const start = await phone.evaluate(findLatitude);
  await expect.poll(() => phone.evaluate(findLatitude)).not.toBe(start);

  await page.getByLabel('路线').selectOption({ index: 9 });
  await page.getByRole('button', { name: '出发' }).click();
  const leave = async () => Math.abs((await phone.evaluate(findLatitude)) - start);
  await expect.poll(leave).toBeGreaterThan(0.01);
  await phone.reload();
  await expect.poll(leave).toBeLessThan(1);
});

test('hours of a walk pass at once, and the walk continues after a reload', async ({ page }) => {
  await page.clock.install();
  await logIn(page, member);
  await carryAlong(page, { line: drawLegs([120.2, 30.25], [[0, 11_120]]), speed: 1 });
  const start = await page.evaluate(findLatitude);
  await page.clock.fastForward('01:00:00');
  await page.reload();
  // One hour at 1 metre per second is 3600 metres, and a degree of latitude is about 111,200
  // metres: 3600 / 111,200 ≈ 0.0324. Three digits allow an error of 0.0005 degrees, about 55
  // metres.
  expect((await page.evaluate(findLatitude)) - start).toBeCloseTo(0.0324, 3);
});
