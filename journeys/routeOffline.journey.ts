/*
 * Downloads routes in a real browser and looks both at the page and at what is stored behind it:
 * files in the origin's private file system and IndexedDB databases. One test uses the download
 * offline and deletes it, one ends the account, and one breaks the download off, and afterwards
 * each checks that the page or the storage is empty again. The last test uploads track files
 * instead. drawMapsFor comes first in the tests that download.
 */
import type { Page } from '@playwright/test';
import { expect, test } from './journey.ts';
import {
  cellphoneField,
  codeField,
  drawMapsFor,
  holdCalls,
  logIn,
  member,
  misbehave,
  openSettings,
  showTab,
} from './steps.ts';

// The offline test opens and reloads pages without a network, which works only if a service worker
// may answer. The pattern covers the errors that the browser logs when requests fail on purpose.
test.use({
  serviceWorkers: 'allow',
  expectedErrors: /Failed to load resource|ERR_INTERNET_DISCONNECTED|ERR_FAILED/,
});

const allow = (page: Page) => page.getByRole('button', { name: '允许一次' });
const progress = (page: Page) => page.getByRole('progressbar', { name: '下载路线' });
/**
 * A map counts as drawn when it has a canvas and is no longer busy; the canvas alone may still be
 * blank.
 */
const drawnMap = (page: Page) => page.locator('[aria-busy="false"]:has(canvas)');

const openRoute = (page: Page, id: string) => page.goto(`/route_detail_page?routeId=${id}`);

const listFiles = (page: Page, folderName: string) =>
  page.evaluate(async (name) => {
    // The callback runs in the browser and can't see the test's variables, so the folder's name is
    // passed in. Without the create option a missing folder rejects, so an empty array means that
    // the folder exists and holds nothing.
    const root = await navigator.storage.getDirectory();
    const names: string[] = [];
    for await (const file of (await root.getDirectoryHandle(name)).keys()) names.push(file);
    return names;
  }, folderName);

/** Databases of chats and of downloaded routes. */
const listPersonalDatabases = (page: Page) =>
  page.evaluate(async () => {
    // A database's name is optional in the API's type, and the empty default simply fails the
    // filter. A name such as peltra_chat passes, while peltra alone doesn't.
    const names = (await indexedDB.databases()).map(({ name = '' }) => name);
    return names.filter((name) => /^peltra[ _](local|chat)/.test(name));
  });

async function endAccount(page: Page, cellphone: string): Promise<void> {
  // Two steps have a button with this name: one before the cellphone number and one after the
  // code. A locator is looked up anew at each click, so one constant serves both.
  const confirm = page.getByRole('button', { name: '注销账户' });
  await openSettings(page);
  await page.getByRole('button', { name: '账号管理' }).click();
  await page.getByRole('button', { name: '注销账号' }).click();
  await confirm.click();
  await cellphoneField(page).fill(cellphone);
  await page.getByRole('button', { name: '下一步' }).click();
  await codeField(page).fill('1234');
  await confirm.click();
  await expect(page.getByText('注销成功')).toBeVisible();
}

test('a downloaded route opens without a network, until it is deleted', async ({
  page,
  context,
}) => {
  await drawMapsFor('湖州');
  // Like Safari before 26, where only workers can write files.
  await page.addInitScript(() =>
    Reflect.deleteProperty(FileSystemFileHandle.prototype, 'createWritable'),
  );
  await logIn(page, member);
  await openRoute(page, 'moonSquare');
  await page.getByRole('button', { name: '下载路线' }).click();
  await allow(page).waitFor();
  await expect(page.getByText('准备下载')).toBeVisible();
  // Set up before the download is allowed, so that no map request slips past. While the maps are
  // held, the progress can't get beyond 95.0%, which gives the next check a steady value to wait
  // for.
  const letMapsThrough = await holdCalls(page, /\/map\/cities\//);
  await allow(page).click();
  await expect(progress(page)).toHaveText('下载中 95.0%');
  letMapsThrough();
  await expect(page.getByText('下载成功')).toBeVisible();
  await expect(progress(page)).toHaveCount(0);
  await expect(page.getByRole('button', { name: '已下载' })).toBeVisible();
  // A route that wasn't downloaded still offers the download, so the label belongs to the route
  // and not to the whole app.
  await openRoute(page, 'clothesStreet');
  await expect(page.getByRole('button', { name: '下载路线' })).toBeVisible();

  await context.setOffline(true);
  await page.goto('/');
  await showTab(page, '我的');
  await page.getByRole('button', { name: '我的路线' }).click();
  const row = page.getByRole('listitem').filter({ hasText: '长度' });
  await expect(row.locator('img[data-loaded]')).toHaveCount(2);
  await row.getByRole('button', { name: '查看轨迹' }).click();
  await expect(drawnMap(page)).toBeVisible();
  // Reloading without a network drops everything in the page's memory, so the map that follows has
  // to come from storage.
  await page.reload();
  await expect(drawnMap(page)).toBeVisible();
  await expect(page.getByText('起', { exact: true })).toBeVisible();
  await page.goto('/together_detail_polyline_page?routeId=moonSquare');
  await expect(drawnMap(page)).toBeVisible();
  await expect(page.getByText('终', { exact: true })).toBeVisible();

  await openRoute(page, 'moonSquare');
  await expect(page.getByText('起', { exact: true })).toBeVisible();

  await page.goto('/together_offline_route_page');
  await page.getByRole('button', { name: '管理' }).click();
  await page.getByRole('button', { name: '全选' }).click();
  // With everything selected, a tap on the only row leaves nothing to delete and disables the
  // button. The second tap selects it again, which brings back the label for a full selection and
  // the count of 1.
  await row.click();
  await expect(page.getByRole('button', { name: '删除' })).toBeDisabled();
  await row.click();
  await expect(page.getByRole('button', { name: '取消全选' })).toBeVisible();
  await page.getByRole('button', { name: '删除 1' }).click();
  await page.getByRole('button', { name: '确定' }).click();
  await expect(page.getByText('还没有离线轨迹')).toBeVisible();
  // Polled because the files may go a little later than the row on the page.
  await expect.poll(() => listFiles(page, 'kept-pictures')).toEqual([]);
});

test('a deleted account leaves nothing on the phone', async ({ page }) => {
  await drawMapsFor('湖州');
  await logIn(page, member);
  await openRoute(page, 'moonSquare');
  await page.getByRole('button', { name: '下载路线' }).click();
  await allow(page).click();
  await expect(page.getByRole('button', { name: '已下载' })).toBeVisible();
  // These three checks prove that there is something to remove. Without them, the empty results at
  // the end would also fit a download that never stored anything.
  expect(await listFiles(page, 'kept-pictures')).not.toEqual([]);
  expect(await listFiles(page, 'city-maps')).not.toEqual([]);
  expect(await listPersonalDatabases(page)).not.toEqual([]);
  await page.goto('/');
  await endAccount(page, member);
  expect(await listFiles(page, 'kept-pictures')).toEqual([]);
  expect(await listFiles(page, 'city-maps')).toEqual([]);
  expect(await listPersonalDatabases(page)).toEqual([]);
});

test('a download that fails says so and leaves nothing incomplete', async ({ page }) => {
  await drawMapsFor('湖州');
  await logIn(page, member);
  await openRoute(page, 'moonSquare');
  await misbehave(page, { method: 'map/cities', breaksOff: true });
  await page.getByRole('button', { name: '下载路线' }).click();
  await allow(page).click();
  await expect(page.getByText('没有下载成功')).toBeVisible();
  await expect(progress(page)).toHaveCount(0);
  // The button has to be usable again after the failure, so that the person can have another try.
  await expect(page.getByRole('button', { name: '下载路线' })).toBeEnabled();
  await page.goto('/together_offline_route_page');
  await expect(page.getByText('还没有离线轨迹')).toBeVisible();
  await page.getByRole('button', { name: '去找路线' }).click();
  await expect(page.getByRole('region', { name: '路线' })).toBeVisible();
});

const addFile = async (page: Page, name: string, content: string) => {
  // Starts waiting before the click, since the event could otherwise fire before anybody listens.
  const picking = page.waitForEvent('filechooser');
  await page.getByRole('button', { name: '上传你的轨迹文件' }).click();
  const buffer = Buffer.from(content);
  await (await picking).setFiles({ name, mimeType: 'application/octet-stream', buffer });
};

test('a track from a watch is added to those of the route, and has its own page', async ({
  page,
}) => {
  await logIn(page, member);
  await openRoute(page, 'mogan');
  await page.getByRole('button', { name: '展开', expanded: false }).press('Enter');
  // The tab shows the number when the tracks are loaded.
  await page.getByRole('tab', { name: /路线轨迹·[1-9]/ }).click();
  const tracks = page.getByRole('article').filter({ hasText: '长度' });
  await expect(tracks.first()).toBeVisible();
  const count = await tracks.count();

  // This file is readable but has only a named place without coordinates, so it must be refused
  // with a message and add no track.
  await addFile(page, 'places.kml', '<kml><Placemark><name>茶亭</name></Placemark></kml>');
  await expect(page.getByText('这个文件里没有找到轨迹')).toBeVisible();
  // KML puts longitude before latitude, then the altitude: the first point is 120.08 east, 30.87
  // north, at 3 metres.
  const line = '120.08,30.87,3 120.09,30.87,8 120.09,30.88,5';
  await addFile(page, 'walk.kml', `<kml><coordinates>${line}</coordinates></kml>`);
  await expect(page.getByText('上传成功')).toBeVisible();
  await expect(tracks).toHaveCount(count + 1);
  await expect(page.getByRole('tab', { name: `路线轨迹·${count + 1}` })).toBeVisible();

  await tracks.nth(1).getByRole('button', { name: '查看轨迹' }).click();
  // The reload must happen at the track's own address, to show that the page can be opened without
  // coming from the list.
  await page.waitForURL(/activityId=/);
  await page.reload();
  await expect(drawnMap(page)).toBeVisible();
  await expect(page.getByText('终', { exact: true }).last()).toBeVisible();
});
