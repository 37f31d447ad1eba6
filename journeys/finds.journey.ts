import { listSpotsNear } from '../sandbox/map/spots.ts';
import { drawLegs } from '../sandbox/walker/madeWalk.ts';
import { expect, test } from './journey.ts';
import { logIn, member, showTab } from './steps.ts';
import { carryAlong, useFirstRoute } from './walk.ts';

test.use({ permissions: ['geolocation', 'accelerometer', 'gyroscope'] });

test.describe('with pets and chests', () => {
  test.use({ isLively: true });

  test('a person finds a pet on their way and sees it again at home', async ({ page }) => {
    test.slow();
    const button = (name: string) => page.getByRole('button', { name, exact: true });
    const [x = 0, y = 0] = listSpotsNear([120.155, 30.259], 100)[0]?.at ?? [];
    await logIn(page, member);
    // Stays near the pet, since a busy machine needs some time for the route.
    const roundabout = [0, 90, 180, 270, 0, 90, 180, 270, 0, 90, 180, 270];
    const legs = roundabout.map((direction) => [direction, 40] as const);
    const line = drawLegs([x, y - 0.001], [[0, 80], ...legs]);
    await carryAlong(page, { line, speed: 3 });
    await showTab(page, '路线');
    await useFirstRoute(page);
    await button('GO!').click();
    await page.getByRole('button', { name: '草丛里有动静' }).click();
    const meeting = page.getByRole('dialog', { name: '遇见' });
    const name = (await meeting.getAttribute('aria-label'))?.slice('遇见'.length) ?? '';
    await button('去看看它').click();
    await expect(page.getByRole('tabpanel', { name: '我的幻兽' })).toContainText(name);
    await page.goBack();

    // The pet waves on the map as soon as the person stops.
    await expect(button(name)).toBeHidden();
    // The app drops very short workouts.
    const figures = page.getByLabel('运动数据');
    await expect(figures).toContainText(/米[6-9]\d\.|公里0\.[1-9]/, { timeout: 30_000 });
    await button('暂停').click();
    await expect(button(name)).toBeVisible();

    // Only the backend knows of the pet, so it appears after the upload.
    await button('结束').click();
    await button('确定结束').click();
    await expect(page.getByRole('img', { name: `遇到${name}` })).toBeVisible({ timeout: 30_000 });
    await button('更多运动数据').click();
    await expect(figures).toContainText('遇到幻兽+1');
    await expect(figures).toContainText(/累积运动[1-9]\d/);
  });
});

test('the map shows campaigns nearby, until the person uses a route', async ({ page, context }) => {
  await context.setGeolocation({ latitude: 30.25, longitude: 120.15, accuracy: 5 });
  await logIn(page, member);
  await showTab(page, '路线');
  const group = page.getByRole('button', { name: /等 \d+ 处$/ }).first();
  const title = (await group.getAttribute('aria-label'))?.replace(/等 \d+ 处$/, '') ?? '';
  const marker = page.getByRole('button', { name: title });

  // Each tap on a group zooms in, until the campaign has its own marker. Another one at the same place may lie on it.
  await expect(async () => {
    await marker.click({ force: true });
    await expect(page).toHaveURL(/post_detail/, { timeout: 1000 });
  }).toPass();
  const opened = await page.getByRole('heading', { level: 1 }).innerText();
  await page.goBack();
  const openedMarker = page.getByRole('button', { name: opened });
  await expect(openedMarker).toBeVisible();
  await useFirstRoute(page);
  await expect(openedMarker).toBeHidden();
});

test('a guide explains in two steps how pets are found', async ({ page }) => {
  await logIn(page, member);
  await page.goto('/game_getting_started');
  const guide = page.getByRole('dialog');
  await expect(guide).toContainText('走到 50 米以内');
  await guide.getByRole('button', { name: '下一步' }).click();
  await guide.getByRole('button', { name: '开始捕获吧~' }).click();
  await expect(page.getByRole('navigation')).toBeVisible();
});
