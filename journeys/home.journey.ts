/*
 * Follows the list of campaigns through filters, scrolling, opened pages and lost connections.
 * Many checks compare the list before and after a detour: the same card has to be at the same
 * place, with its new state or number. To this end a card is first pinned down by title and time,
 * as its position and its other texts can change. Calls are held, refused or counted to prove
 * where the content of the list comes from.
 */
import type { Locator, Page } from '@playwright/test';
import { PeltraService } from '#/proto/gen/peltra/peltra_pb';
import { clientOf, logIn as enterSandbox } from '../sandbox/testClient.ts';
import { expect, test } from './journey.ts';
import { holdCalls, logIn, member, misbehave, organiser, showTab, touch } from './steps.ts';

test.use({ expectedErrors: /Failed to load resource/ });

const cards = (page: Page) => page.getByRole('article');
const filter = (page: Page, name: string) => page.getByRole('button', { name });

/** Campaigns return each week under the same title, so only the time tells them apart. */
async function findAgain(page: Page, card: Locator): Promise<Locator> {
  // Read at once, since the list may grow meanwhile.
  const [title = '', time = ''] = await card.evaluate((article) => [
    article.querySelector('h3')?.textContent,
    article.textContent.match(/周.[\d.]+ [\d:]+/)?.[0],
  ]);
  // The locator searches anew at each use, so it finds the card even after the list has grown. The
  // time is a text such as 周六5.17 19:30.
  return cards(page).filter({ hasText: title }).filter({ hasText: time });
}

async function applyFilter(page: Page, name: string, choice: string): Promise<void> {
  await filter(page, name).click();
  await page.getByRole('button', { name: choice }).click();
  await page.getByRole('button', { name: '确定' }).click();
  // A dialog that is still closing could catch the next tap.
  await expect(page.getByRole('dialog')).toHaveCount(0);
}

test('a person looks through the weekends, opens a campaign and returns to the same place in the list', async ({
  page,
}) => {
  await logIn(page, member);
  await applyFilter(page, '时间', '一月内');
  await expect(filter(page, '时间 ')).toBeVisible();

  // A page has twenty cards.
  const seen = new Set<string>();
  // Each round adds the titles in view and scrolls to the last card, until there are 23 different
  // ones. As a page has twenty cards, this takes at least a second page. The set keeps titles from
  // earlier rounds, and counts a weekly campaign once.
  await expect(async () => {
    for (const title of await cards(page).getByRole('heading').allTextContents()) seen.add(title);
    await cards(page).last().scrollIntoViewIfNeeded();
    expect(seen.size).toBeGreaterThan(22);
  }).toPass({ intervals: [100] });
  const campaign = await findAgain(page, cards(page).last());
  // Not covered by the filters above or the tabs below.
  await campaign.evaluate((card) => card.scrollIntoView({ block: 'center' }));
  await touch(campaign.getByText('上车', { exact: true }));
  await expect(page).toHaveURL(/post_detail/);
  await page.goBack();
  // The closing page still covers the list.
  await expect(page.getByText('群组')).toHaveCount(0);
  await expect(campaign).toBeInViewport();

  // A click by Playwright could scroll the list.
  await filter(page, '时间 ').evaluate((button: HTMLElement) => button.click());
  await expect(page.getByRole('dialog')).toBeVisible();
  // Going back should close only the dialog and leave the list where it is.
  await page.goBack();
  await expect(page.getByRole('dialog')).toHaveCount(0);
  await expect(campaign).toBeInViewport();

  await showTab(page, 'Peltra');
  await expect(page.getByRole('heading', { name: 'Peltra，一起玩' })).toBeInViewport();
});

test('an organiser cancels a campaign far down the list, and the list shows it as over', async ({
  page,
}) => {
  await logIn(page, organiser);
  const own = cards(page).filter({ hasText: '山野户外' }).filter({ hasText: '报名中' }).last();
  const seen = new Set<string>();
  // The wheel scrolls what lies under the mouse, so the mouse has to be above the list.
  await cards(page).first().hover();
  await expect(async () => {
    for (const title of await cards(page).getByRole('heading').allTextContents()) seen.add(title);
    // Looks for the card only after 22 titles, so that it lies beyond the first page. The
    // visibility is asked first, because boundingBox would wait for a card that is missing.
    const box = seen.size > 22 && (await own.isVisible()) ? await own.boundingBox() : null;
    // Completely visible, and not covered by the bars, so that a tap doesn't scroll.
    const isInReach = box !== null && box.y > 220 && box.y + box.height < 740;
    // A card from 600 to 780 ends below 740, so the list scrolls by 150. In the next round the
    // card lies between 450 and 630, which is in reach.
    if (!isInReach) await page.mouse.wheel(0, 150);
    expect(isInReach).toBe(true);
  }).toPass({ intervals: [200] });
  // The first locator looks for 报名中, which the card loses when the campaign is cancelled. Title
  // and time stay.
  const card = await findAgain(page, own);
  const place = await card.boundingBox();
  await touch(card.getByText('报名中'));

  await page.getByRole('button', { name: '管理' }).click();
  await page.getByRole('button', { name: '取消活动' }).click();
  await page.getByRole('button', { name: '确定' }).click();
  await expect(page.getByRole('button', { name: '活动已取消' })).toBeVisible();
  // Counts from here on, without the calls that filled the list. The card has to change without
  // loading the list again, which could also move it.
  const lists: string[] = [];
  page.on('request', (request) => {
    if (request.url().includes('ListRecommendedUsers')) lists.push(request.url());
  });
  await page.goBack();
  await expect(card).toContainText('已结束');
  await expect.poll(() => card.boundingBox()).toEqual(place);
  expect(lists).toEqual([]);
});

test('an answer to an old filter is dropped', async ({ page }) => {
  await logIn(page, member);
  await expect(cards(page).first()).toBeVisible();
  // Set only after the first cards are shown, so that the held call belongs to the first filter
  // below.
  const letOldAnswerThrough = await holdCalls(page, /ListRecommendedUsers/, { times: 1 });

  await applyFilter(page, '类型', '#骑行');
  await applyFilter(page, '类型', '#桨板');
  await expect(cards(page).first()).toContainText('#桨板');
  // The second filter’s cards are already shown, so the released answer is certain to come last.
  // The wait starts before the release in order not to miss it.
  const oldAnswer = page.waitForResponse(/ListRecommendedUsers/);
  letOldAnswerThrough();
  await oldAnswer;
  // Leaves the list and returns, since a late answer might show only when the list is drawn again.
  for (const tab of ['徒步', '推荐']) await page.getByRole('tab', { name: tab }).click();
  await expect(cards(page).first()).toContainText('#桨板');
  await expect(cards(page).filter({ hasText: '#骑行' })).toHaveCount(0);
});

test('a city without campaigns and a phone without a network offer a next step', async ({
  page,
  context,
}) => {
  await context.grantPermissions(['geolocation']);
  await context.setGeolocation({ latitude: 39.9, longitude: 116.4 });
  await logIn(page, member);
  await expect(page.getByText('还没有新的活动~')).toBeVisible();
  await page.getByRole('button', { name: '看看别的城市' }).click();

  // Has to be in place before the city is chosen, as that choice loads the list.
  await misbehave(page, { method: 'ListRecommendedUsers', unreachable: true });
  await page.getByRole('button', { name: '杭州' }).first().click();
  await expect(page.getByText('网络连接失败')).toBeVisible();
  await misbehave(page, null);
  await page.getByRole('button', { name: '刷新' }).click();
  await expect(cards(page).first()).toBeVisible();

  await context.setOffline(true);
  await page.getByRole('tab', { name: '徒步' }).click();
  await expect(page.getByText('网络连接失败')).toBeVisible();
  // Nobody taps a button this time. The list has to load by itself once the network is back.
  await context.setOffline(false);
  await expect(cards(page).first()).toBeVisible();
});

test('a card shows as many people as its campaign’s page did, also when somebody left meanwhile', async ({
  page,
  sandbox,
}) => {
  await logIn(page, member);
  await page.goto('/club_page_v2?clubID=c101&scene=');
  const card = cards(page).filter({ hasText: '人已上车' }).first();
  const company = card.getByText('人已上车');
  // Reads the number at the start: 12人已上车 gives 12, and 11人已上车 is expected at the end.
  const count = Number.parseInt((await company.textContent()) ?? '', 10);
  await card.getByRole('button').first().click();
  await expect(page).toHaveURL(/campaignId=/);
  await page.getByRole('button', { name: '群组', exact: true }).waitFor();

  // The organiser acts through a client of their own, so the member’s browser has no part in the
  // change.
  const { sessionId } = await enterSandbox(sandbox.url, organiser);
  const club = clientOf(sandbox.url, PeltraService, sessionId, 'c101');
  const campaignId = new URL(page.url()).searchParams.get('campaignId') ?? '';
  const { participants } = await club.callListCampaignParticipants({ campaignId });
  // Takes the last participant who isn’t the member, because the member has to stay in the
  // campaign.
  const userId = participants.findLast(({ user }) => user?.nickname !== '林小满')?.user?.id;
  await club.callKickParticipant({ campaignId, userId });
  await page.goBack();
  await expect(company).toHaveText(`${count - 1}人已上车`);
});
