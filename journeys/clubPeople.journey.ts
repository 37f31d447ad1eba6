/*
 * Checks how the people of a club are managed: members, groups, coaches, managers and blocked
 * persons, up to a list of 3,000. The organiser mostly acts on one page, while a second phone or a
 * direct call to the sandbox plays somebody else, whose open page or sheet has to catch up.
 * Invitations pass through a WeChat frame that the page shows. Pages are opened by address with
 * the club's facts as parameters, and headings with counts confirm each change.
 */
import type { Page } from '@playwright/test';
import { PeltraService } from '#/proto/gen/peltra/peltra_pb';
import { clientOf, logIn as enterSandbox } from '../sandbox/testClient.ts';
import { expect, test } from './journey.ts';
import { logIn, member, misbehave, organiser } from './steps.ts';

test.use({ expectedErrors: /status of (403|404|500)/ });

const ownerOfBigClub = '13800000005';
const coach = { name: '方舟', cellphone: '13957100008' };

/**
 * The keys are the names of the address parameters, so renaming one changes what the pages
 * receive.
 */
const club = { clubID: 'c101', clubName: '山野户外', clubLogo: '', clubUserID: 'u1001' };
/** The organiser manages this club, too, but acts for the other one now. */
const otherClub = { clubID: 'c102', clubName: '钱塘夜跑团', clubLogo: '', clubUserID: 'u1004' };
const bigClub = { clubID: 'c112', clubName: '西湖天天走', clubLogo: '', clubUserID: 'u1005' };

const open = (page: Page, name: string, args: Record<string, string>) =>
  page.goto(`/${name}?${new URLSearchParams(args)}`);
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });
/**
 * The name must match exactly within the row, so a longer name that contains it isn't taken for
 * this person.
 */
const rowOf = (page: Page, name: string) =>
  page.getByRole('listitem').filter({ has: page.getByText(name, { exact: true }) });

/** Sends the invitation that is open in WeChat. */
async function sendTo(page: Page, friend: string): Promise<void> {
  const weChat = page.frameLocator('iframe');
  await weChat.getByRole('button', { name: friend }).click();
  await weChat.getByRole('button', { name: '发送', exact: true }).click();
  // Waits for the friend's acceptance, as the callers go on to check the role that it brings.
  await expect(weChat.getByText(`${friend}接受了邀请`)).toBeVisible();
  // The frame has to be gone before the callers use the page beneath it again.
  await expect(page.locator('iframe')).toHaveCount(0);
}

test('an owner writes a note about a member, and removes one', async ({ page }) => {
  await logIn(page, organiser);
  await open(page, 'club_members_page', club);
  const count = page.getByRole('heading', { name: /已添加的成员 \d+/ });
  // The heading reads like "已添加的成员 12", and the part after the space is the number. Later checks
  // are relative to it, so they don't depend on how many members the club starts with.
  const before = Number((await count.innerText()).split(' ')[1]);

  await rowOf(page, '夏至').getByRole('button', { name: '修改备注' }).click();
  await page.getByRole('textbox', { name: '备注成员信息' }).fill('会弹吉他');
  await button(page, '保存').click();
  await expect(rowOf(page, '夏至')).toContainText('会弹吉他');

  await button(page, '管理').click();
  // The first attempt is refused on purpose, to see that the member stays and can be removed
  // afterwards.
  await misbehave(page, { method: 'ClubKickedUser', status: 403, msg: '稍后再试' });
  const remove = rowOf(page, '姜米条').getByRole('button', { name: '移出' });
  await remove.click();
  await button(page, '确定').click();
  await expect(page.getByText('稍后再试')).toBeVisible();
  // The list is loaded again after the refusal. Until then, the button ignores taps.
  await expect(remove).toHaveAttribute('aria-busy', 'false');
  await misbehave(page, null);

  await remove.click();
  await button(page, '确定').click();
  await expect(rowOf(page, '姜米条')).toHaveCount(0);
  await expect(count).toHaveText(`已添加的成员 ${before - 1}`);
  // After the reload, neither the count nor the note can come from what the page remembered of the
  // edits.
  await page.reload();
  await expect(count).toHaveText(`已添加的成员 ${before - 1}`);
  await expect(rowOf(page, '夏至')).toContainText('会弹吉他');
});

test('a manager sorts members into a group, renames it and deletes it', async ({
  page,
  sandbox,
}) => {
  await logIn(page, organiser);
  await open(page, 'club_members_page', otherClub);
  await page.getByRole('tab', { name: '分组' }).click();
  await button(page, '添加分组').click();
  await page.getByRole('textbox', { name: '添加分组' }).fill('摄影组');
  await button(page, '保存').click();
  // Found by the group's name, so this locator no longer matches once the group is renamed below.
  const group = page.getByRole('dialog', { name: /摄影组/ });
  await expect(group).toContainText('该分组还没有组员');

  await test.step('no selection closes the picker', async () => {
    await button(page, '新增组员').click();
    const picker = page.getByRole('dialog', { name: '新增组员' });
    // The rows have to be there first, so that confirming means an empty selection and not a list
    // that hasn't loaded.
    await picker.getByRole('checkbox').first().waitFor();
    await picker.getByRole('button', { name: '确定' }).click();
    await expect(picker).toHaveCount(0);
  });

  await button(page, '新增组员').click();
  const picker = page.getByRole('dialog', { name: '新增组员' });
  // Taps the rows and not their boxes: the whole row has to toggle the selection.
  for (const index of [0, 1]) await picker.getByRole('listitem').nth(index).click();
  await expect(picker.getByRole('checkbox', { checked: true })).toHaveCount(2);
  await picker.getByRole('button', { name: '确定' }).click();
  await expect(group.getByRole('heading', { name: '组员 2' })).toBeVisible();
  await group.getByRole('button', { name: '管理' }).click();
  // One of the two is taken out again, which leaves the single member that the sheet and the card
  // report later.
  await group.getByRole('button', { name: '移除本组' }).first().click();
  await expect(group.getByRole('heading', { name: '组员 1' })).toBeVisible();

  await group.getByRole('button', { name: /修改分组名/ }).click();
  await page.getByRole('textbox', { name: '修改分组名' }).fill('影像组');
  await button(page, '保存').click();
  await expect(page.getByRole('dialog', { name: /影像组/ })).toContainText('已加入1个组（影像组）');
  await page
    .getByRole('dialog', { name: /影像组/ })
    .getByRole('button', { name: '确定' })
    .click();
  const card = page.getByRole('article').filter({ hasText: '影像组' });
  await expect(card).toContainText('1人');

  await button(page, '管理').click();
  await card.getByRole('button', { name: '删除分组' }).click();
  await button(page, '确定').click();
  await expect(card).toHaveCount(0);
  // The deleted group was the second one. The remaining group is needed by the next step.
  await expect(page.getByRole('heading', { name: '已创建的分组 1' })).toBeVisible();

  await test.step('a group that somebody else has deleted closes its sheet', async () => {
    const { sessionId } = await enterSandbox(sandbox.url, organiser);
    const client = clientOf(sandbox.url, PeltraService, sessionId, otherClub.clubID);
    // One group is left, so the first item is the one whose card the page still shows. It is
    // deleted behind the page's back, and the tap on its outdated card has to end in a message and
    // a closed sheet.
    const { items } = await client.callListClubMemberGroups({});
    await client.callDeleteClubMemberGroup({ groupId: items[0]?.group?.groupId ?? '' });
    await page.getByRole('button', { name: /的组员$/ }).click();
    await expect(page.getByText('没有找到这个分组')).toBeVisible();
    await expect(page.getByRole('dialog')).toHaveCount(0);
    await expect(page.getByText('还没有分组~')).toBeVisible();
  });

  await test.step('and leaves the club', async () => {
    await page.getByRole('tab', { name: '成员' }).click();
    await button(page, '管理').click();
    const leave = button(page, '退出');
    // The wheel acts on what lies under the pointer, so the pointer has to be over the list.
    await page.getByRole('listitem').first().hover();
    // Being visible doesn't require being on the screen, so this waits until the person's own row
    // is rendered at all. Each round scrolls 300 pixels further and looks again for a fifth of a
    // second.
    await expect(async () => {
      await page.mouse.wheel(0, 300);
      await expect(leave).toBeVisible({ timeout: 200 });
    }).toPass();
    await leave.click();
    await button(page, '确定').click();
    await expect(page).toHaveURL(/club_page_v2/);
    await expect(button(page, '加入')).toBeVisible();
  });
});

test('a coach who leaves goes from their own page and from the one that somebody else has open', async ({
  page,
  openPhone,
}) => {
  const phone = await openPhone(coach.cellphone);
  await logIn(page, member);
  const cardOn = (one: Page) => one.getByRole('list', { name: '团队' }).getByText(coach.name);
  // Both pages show the coach before he leaves, which makes the second one outdated afterwards.
  for (const one of [page, phone]) {
    await open(one, 'club_page_v2', { clubID: club.clubID, scene: '' });
    await expect(cardOn(one)).toBeVisible();
  }
  await button(phone, '已加入').click();
  await button(phone, '确定').click();
  await expect(cardOn(phone)).toHaveCount(0);

  // The card is still on this page although the coach has left on the phone. Coming back from his
  // profile has to remove it.
  await cardOn(page).click();
  await expect(page.getByRole('heading', { name: coach.name })).toBeVisible();
  await page.goBack();
  await expect(cardOn(page)).toHaveCount(0);
});

test('friends become coach and manager by invitation, and are removed again', async ({
  page,
  openPhone,
}) => {
  await logIn(page, organiser);
  await open(page, 'club_coaches', club);
  // The count goes from 4 to 5 with the invitation and back to 4 with the removal.
  await expect(page.getByRole('heading', { name: '已添加的教练 4' })).toBeVisible();
  await button(page, '邀请教练加入').click();
  await sendTo(page, '林小满');
  await expect(page.getByRole('heading', { name: '已添加的教练 5' })).toBeVisible();
  await button(page, '管理').click();
  await button(page, '移除林小满').click();
  await button(page, '确定').click();
  await expect(page.getByRole('heading', { name: '已添加的教练 4' })).toBeVisible();
  await expect(page.getByText('林小满')).toHaveCount(0);

  const phone = await openPhone(member);
  // Opened before the next invitation, so the phone still shows a plain member when the role
  // changes.
  await open(phone, 'club_page_v2', { clubID: club.clubID, scene: '' });
  await expect(button(phone, '已加入')).toBeVisible();

  // The invitation can be sent without its picture.
  await misbehave(page, { method: 'GetScreenShot', status: 500 });
  await open(page, 'club_managers', club);
  await button(page, '邀请管理员').click();
  // The dialog's button has the same name as the one that opened it, hence the search within the
  // dialog.
  await page.getByRole('dialog').getByRole('button', { name: '邀请管理员' }).click();
  await sendTo(page, '林小满');
  // The new manager isn't asked to leave the club.
  await button(phone, '已加入').click();
  // The tap on the outdated label must show the new role instead of the question about leaving.
  await expect(button(phone, '管理')).toBeVisible();

  await button(page, '管理').click();
  await rowOf(page, '林小满').getByRole('button', { name: '移出' }).click();
  await button(page, '确定').click();
  await expect(rowOf(page, '林小满')).toHaveCount(0);
  await expect(page.getByRole('heading', { name: '俱乐部管理员 2' })).toBeVisible();
});

test('a founder who has just become a manager chooses the club of the next campaign', async ({
  page,
  openPhone,
}) => {
  // The phone is logged in before the invitation, so it has to learn of the second club while it
  // is in use.
  const phone = await openPhone('13800000003');
  await logIn(page, organiser);
  await open(page, 'club_managers', club);
  await button(page, '邀请管理员').click();
  await page.getByRole('dialog').getByRole('button', { name: '邀请管理员' }).click();
  await sendTo(page, '苏禾');
  await button(phone, '发活动').click();
  await expect(phone.getByRole('dialog', { name: '选择发活动的俱乐部' })).toContainText('山野户外');
});

test('people leave the black list of a club', async ({ page }) => {
  await logIn(page, organiser);
  await open(page, 'club_blocklist', club);
  const remove = page.getByRole('button', { name: '移出' });
  // The list starts with two people: one button is left after the first round, none after the
  // second.
  for (const left of [1, 0]) {
    await remove.first().click();
    await button(page, '确定').click();
    await expect(page.getByText('TA可以继续和你一起玩了~')).toBeVisible();
    // The message above may still be the one from the round before. The number of buttons proves
    // that this removal worked.
    await expect(remove).toHaveCount(left);
  }
  await expect(page.getByText('Peltra真好，一个讨厌的人都没有')).toBeVisible();
});

test('a club shows each of its 3,000 members once while some are removed', async ({ page }) => {
  // A single scroll below may take up to two minutes, so the test needs more time than that.
  test.setTimeout(180_000);
  await logIn(page, ownerOfBigClub);
  // Otherwise the sandbox draws thousands of faces.
  const noFace = {
    contentType: 'image/svg+xml',
    body: '<svg xmlns="http://www.w3.org/2000/svg"/>',
  };
  await page.context().route('**/pictures/face/**', (route) => route.fulfill(noFace));
  await open(page, 'club_members_page', bigClub);
  const list = page.getByRole('main').getByRole('list');
  const rowHeight = 88;
  // Rows are counted by the height of the list, not by its elements, so the number holds even if
  // only a part of them is rendered: 8,800 pixels are 100 rows. This needs rows of exactly 88
  // pixels without gaps.
  const countRows = () => list.evaluate((ul, height) => ul.clientHeight / height, rowHeight);
  const scrollToEnd = () => list.evaluate((ul) => ul.scrollIntoView({ block: 'end' }));
  // Scrolls to the end again and again, as the list grows there, until it has at least the wanted
  // number of rows.
  const scrollTo = (count: number) =>
    expect(async () => {
      await scrollToEnd();
      expect(await countRows()).toBeGreaterThanOrEqual(count);
    }).toPass({ intervals: [20], timeout: 120_000 });
  await expect(page.getByRole('heading', { name: '已添加的成员 3000' })).toBeVisible();
  await button(page, '管理').click();

  // Each pair holds the depth to reach and the members left after one removal there.
  for (const [deep, left] of [
    [100, 2999],
    [500, 2998],
  ] as const) {
    await scrollTo(deep);
    // The last button belongs to a row far down, so the removal happens deep in the list and not
    // on its first rows.
    await page.getByRole('button', { name: '移出' }).last().click();
    await button(page, '确定').click();
    await expect(page.getByRole('heading', { name: `已添加的成员 ${left}` })).toBeVisible();
    // Asked once, without waiting: the list must not shrink to its beginning after a removal. At a
    // depth of 100, at least 99 rows have to remain.
    expect(await countRows()).toBeGreaterThanOrEqual(deep - 1);
  }

  await scrollTo(2998);
  // The last rows may have arrived after the previous scroll and moved the end further down.
  await scrollToEnd();
  await expect(list.getByRole('listitem').last()).toBeInViewport();
  await page.getByRole('tab', { name: '分组' }).click();
  // Makes sure that the other tab is really drawn before the test returns to the members.
  await page.getByText('早班', { exact: true }).waitFor();
  await page.getByRole('tab', { name: '成员' }).click();
  // Not polled either: on return, the list has to have its full length at once and still stand at
  // its end.
  expect(await countRows()).toBe(2998);
  await expect(list.getByRole('listitem').last()).toBeInViewport();
});

test('a stranger reads a reason on each page that is refused', async ({ page }) => {
  await logIn(page, member);
  for (const name of ['club_members_page', 'club_coaches', 'club_managers', 'club_blocklist']) {
    await open(page, name, club);
    await expect(page.getByText('只有俱乐部的主理人和管理员可以这样做')).toBeVisible();
    // The refusal must also hide the ways to invite somebody. It is checked after the message,
    // when the page has its answer.
    await expect(page.getByRole('button', { name: /邀请/ })).toHaveCount(0);
  }
});
