/*
 * Drives the profile editor through saving, refusals, late answers and expired sessions. Tests
 * open a row, type into its field and save, while misbehave and holdCalls decide how and when the
 * server answers. The order of those steps is the point of most tests: a fault is set before the
 * save that should meet it, and lifted before the retry. A text that couldn't be saved has to stay
 * with the person who wrote it.
 */
import { fromBinary } from '@bufbuild/protobuf';
import type { Page } from '@playwright/test';
import { Op, PostUserTagRequestSchema } from '#/proto/gen/peltra/profile_pb';
import { expect, test } from './journey.ts';
import { takePhoto } from './media.ts';
import {
  agreeToPrivacy,
  codeField,
  holdCalls,
  logIn,
  member,
  misbehave,
  openCodePage,
  openSettings,
  organiser,
  pageInFront,
} from './steps.ts';

test.use({ expectedErrors: /status of (400|401|500)/ });

const coach = '13800000004';

/**
 * The name of a row holds its title and its value, so it is matched by a part: the title still
 * finds the row after the value has changed.
 */
const row = (page: Page, name: string) => page.getByRole('button', { name, exact: false });
const saveButton = (page: Page) => page.getByRole('button', { name: '保存', exact: true });

async function openEditor(page: Page, cellphone: string): Promise<void> {
  await logIn(page, cellphone);
  await openSettings(page);
  await page.getByRole('button', { name: '个人资料' }).click();
}

async function enter(page: Page, title: string, text: string): Promise<void> {
  await page.getByRole('textbox', { name: title }).fill(text);
  await saveButton(page).click();
}

test('each field is saved by itself, and the own page shows it on return', async ({ page }) => {
  await openEditor(page, member);

  await row(page, '昵称').click();
  await misbehave(page, { method: 'UpdateProfile', status: 400, msg: '昵称审核中' });
  await enter(page, '修改昵称', '林大满');
  await expect(page.getByText('昵称审核中')).toBeVisible();
  await misbehave(page, null);
  // Saves again without typing, so the refused name must still be in the field.
  await saveButton(page).click();
  await expect(row(page, '昵称')).toContainText('林大满');

  await row(page, '关于我').click();
  await enter(page, '修改关于我', '');
  // toHaveText compares the whole text: a row with nothing but its title has an empty value.
  await expect(row(page, '关于我')).toHaveText('关于我');

  // The user leaves before a late refusal: the text is still there.
  await row(page, '关于我').click();
  // Holds back the answer until the returned function is called, so the test decides whether it
  // comes before or after the user leaves.
  const answer = await holdCalls(page, /UpdateProfile$/, { times: 1 });
  await misbehave(page, { method: 'UpdateProfile', status: 500 });
  await enter(page, '修改关于我', '想去徽杭古道');
  await expect(page.getByText('更新中...')).toBeVisible();
  // Moves the page's clock on by 11 seconds without a real wait. Going back during the save then
  // brings up a question to confirm.
  await page.clock.setSystemTime(Date.now() + 11_000);
  await page.goBack();
  await page.getByRole('button', { name: '确定' }).click();
  await expect(page.locator('textarea')).toHaveCount(0);
  // Released only after the field is gone, so the refusal reaches a user who has already left.
  answer();
  await expect(page.getByText('服务器异常')).toBeVisible();
  await misbehave(page, null);
  await row(page, '关于我').click();
  await expect(page.getByRole('textbox')).toHaveValue('想去徽杭古道');
  await saveButton(page).click();
  await expect(row(page, '关于我')).toContainText('想去徽杭古道');

  await row(page, '性别').click();
  await page.getByRole('button', { name: '男', exact: true }).click();
  await expect(row(page, '性别')).toContainText('男');

  await row(page, '运动档案').click();
  const weight = page.getByRole('slider', { name: '体重' });
  const before = Number(await weight.getAttribute('aria-valuenow'));
  await expect(weight).toBeInViewport({ ratio: 1 });
  await weight.press('ArrowRight');
  await expect(weight).toHaveAttribute('aria-valuenow', String(before + 1));
  await page.getByRole('button', { name: '提交' }).click();
  // The slider counts in half kilos: a step from 120 to 121 has to read 60.5kg.
  await expect(row(page, '运动档案')).toContainText(`${((before + 1) / 2).toFixed(1)}kg`);

  // Listens before the clicks, as the chooser opens during the second one.
  const chooser = page.waitForEvent('filechooser');
  await page.getByRole('button', { name: '添加照片' }).click();
  await page.getByRole('button', { name: '从相册选择' }).click();
  await (await chooser).setFiles(await takePhoto(page, 64, 48));
  const newest = page.getByRole('button', { name: /第\d+张照片/ }).last();
  // A local preview would have no objects path, so this waits for the stored photo before it is
  // opened.
  await expect(newest.locator('img')).toHaveAttribute('src', /objects/);
  await newest.click();
  await page.getByRole('button', { name: '设为头像' }).click();
  await expect(page.getByRole('img', { name: '头像' })).toHaveAttribute('src', /objects/);

  await page.goBack();
  await page.goBack();
  // The page is found by the new nickname, so that change is checked here too.
  const profile = pageInFront(page, '林大满');
  await expect(profile.locator('img[src*="/objects/"]').first()).toBeVisible();
});

test('a long text stays if saving it fails while the app asks whether to leave', async ({
  page,
}) => {
  await openEditor(page, member);
  await row(page, '关于我').click();
  // Without a limit on times, later saves would be held as well.
  const answer = await holdCalls(page, /UpdateProfile$/);
  await misbehave(page, { method: 'UpdateProfile', status: 500 });
  const text = '周末在山里，平时在路上。走过徽杭古道，也走过九溪，想找人一起去看日出。';
  await enter(page, '修改关于我', text);
  await expect(page.getByText('更新中...')).toBeVisible();
  await page.clock.setSystemTime(Date.now() + 11_000);
  await page.goBack();
  const question = page.getByRole('alertdialog', { name: /还不知道是否提交成功/ });
  await expect(question).toBeVisible();
  answer();
  await expect(page.getByText('服务器异常')).toBeVisible();
  // The save must be over before the question is answered; otherwise the confirmation would still
  // meet a running request.
  await expect(page.locator('form[aria-busy="false"]')).toHaveCount(1);
  // Agreeing to leave no longer leaves, because the failure is known by now and the text would be
  // lost from view.
  await question.getByRole('button', { name: '确定' }).click();
  await expect(question).toHaveCount(0);
  await expect(page.getByRole('textbox', { name: '修改关于我' })).toHaveValue(text);
});

test('a text about oneself survives an expired session, for its writer only', async ({ page }) => {
  const field = page.getByRole('textbox', { name: '修改关于我' });
  const openField = async () => {
    await openSettings(page);
    await page.getByRole('button', { name: '个人资料' }).click();
    await row(page, '关于我').click();
  };
  // Types a text, ends the session just before saving it, and logs in as the next user. The text
  // is therefore never accepted by the server and can come back only from what the app kept.
  const loseSession = async (text: string, nextUser: string) => {
    // The sheet focuses its field when it has stopped moving: the key below would write a new line.
    await expect(field).toBeFocused();
    await field.fill(text);
    await saveButton(page).focus();
    await misbehave(page, { expireSessions: true });
    // Not a click, which would wait for the button: a call in the background may end the session earlier.
    await page.keyboard.press('Enter');
    await openCodePage(page, nextUser);
    await codeField(page).fill('1234');
  };
  await logIn(page, member);
  await openField();
  await loseSession('周末在山里，平时在路上', organiser);
  await openField();
  await expect(field).not.toHaveValue(/周末在山里/);
  // The organiser leaves a draft as well. The member must then find their own text, so the drafts
  // are kept apart by user.
  await loseSession('山里见', member);
  await openField();
  await expect(field).toHaveValue('周末在山里，平时在路上');
  await saveButton(page).click();
  await expect(row(page, '关于我')).toContainText('周末在山里');

  await row(page, '关于我').click();
  await field.fill('不要了');
  // Going back without saving drops the new text, unlike a save that failed: the field shows the
  // saved value again.
  await page.goBack();
  await row(page, '关于我').click();
  await expect(field).toHaveValue('周末在山里，平时在路上');
});

test('a new user has no birthday and no gender, and chooses a birthday', async ({ page }) => {
  await agreeToPrivacy(page);
  await openCodePage(page, '19912345678');
  await codeField(page).fill('1234');
  // The nickname field shows that the login is through; leaving earlier could cut it short.
  await page.getByRole('textbox', { name: '昵称' }).waitFor();
  await page.goto('/edit_profile');
  await expect(row(page, '生日')).toHaveText('生日');
  await expect(row(page, '性别')).toHaveText('性别');
  await row(page, '生日').click();
  // Nothing is chosen in the picker, so its starting date is what gets saved.
  await saveButton(page).click();
  await expect(row(page, '生日')).toContainText('1995-1-1');
});

test('a retry completes tags of which only a part was saved', async ({ page }) => {
  const sent: string[] = [];
  let isRefused = true;
  await page.route('**/PostUserTag', async (route) => {
    // A request without a body is read as an empty message, not as an error.
    const body = route.request().postDataBuffer() ?? new Uint8Array();
    const { op, tags } = fromBinary(PostUserTagRequestSchema, body);
    // Op[op] turns the number back into its name, and the list is joined into text, which gives
    // entries like "TAG 看云".
    sent.push(`${Op[op]} ${tags}`);
    // Adding passes and removing fails, which leaves the change half done.
    if (op === Op.UNTAG && isRefused) await route.fulfill({ status: 500 });
    else await route.continue();
  });
  await logIn(page, member);
  await page.getByRole('navigation').getByRole('button', { name: '我的' }).click();
  await page.getByRole('button', { name: '新增标签' }).click();
  const own = page.getByRole('region', { name: '我的标签' });
  const old = own.getByRole('button', { pressed: true }).first();
  // Read before the click: afterwards the locator would find the next pressed tag, or none.
  const oldName = await old.innerText();
  await old.click();
  await own.getByRole('button', { name: '新增标签' }).click();
  await enter(page, '新增标签', '看云');

  // The save inside enter only closed the field for the new tag; this one sends the changes.
  await saveButton(page).click();
  await expect.poll(() => sent).toEqual(['TAG 看云', `UNTAG ${oldName}`]);
  // The retry has to wait until the first attempt has ended.
  await expect(saveButton(page)).toHaveAttribute('aria-busy', 'false');
  isRefused = false;
  await saveButton(page).click();
  await expect(saveButton(page)).toHaveCount(0);
  // Skips the two calls of the first attempt. The retry may send only the failed removal, not the
  // tag that was already added.
  expect(sent.slice(2)).toEqual([`UNTAG ${oldName}`]);
  const tags = page.getByRole('listitem');
  await expect(tags.filter({ hasText: '看云' })).toBeVisible();
  await expect(tags.filter({ hasText: oldName, visible: true })).toHaveCount(0);
});

test('a coach changes their card, and retries a profile that fails to load', async ({ page }) => {
  await logIn(page, coach);
  await misbehave(page, { method: 'GetProfileV2', status: 500 });
  await openSettings(page);
  await page.getByRole('button', { name: '个人资料' }).click();
  const retry = page.getByRole('button', { name: '刷新' });
  await retry.waitFor();
  // Lifted before the retry, or the profile would fail again.
  await misbehave(page, null);
  await retry.click();
  await row(page, '我的标签').click();
  await enter(page, '教练标签', '野外急救讲师');
  await expect(row(page, '我的标签')).toContainText('野外急救讲师');

  // The answer takes a second, so the user goes back while the name is still being saved, and the
  // row has to show it all the same.
  await misbehave(page, { method: 'UpdateProfessionInfo', delay: 1000 });
  await row(page, '姓名').click();
  await enter(page, '教练姓名', '老周');
  await page.goBack();
  await expect(row(page, '姓名')).toContainText('老周');
  // After a reload the values come from the server. The tag saved earlier must be there too:
  // saving the name may not overwrite the rest of the card.
  await page.reload();
  await expect(row(page, '姓名')).toContainText('老周');
  await expect(row(page, '我的标签')).toContainText('野外急救讲师');
});
