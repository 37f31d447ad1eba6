/*
 * Plays the ways into a club and out of it: by application, at once, refused, and by founding one.
 * The browser acts for the applicant, while the organiser's answers go straight to the sandbox
 * through a client of its own, so the open page has to find out about them itself. Most checks
 * read the button on the club's page, which goes from 加入 to 审核中 or 已加入 and back. The founding test
 * interrupts the form at awkward moments: a reload, a double tap, and leaving while the call runs.
 */
import type { Page } from '@playwright/test';
import { PeltraService } from '#/proto/gen/peltra/peltra_pb';
import { clientOf, logIn as enterSandbox } from '../sandbox/testClient.ts';
import { expect, test } from './journey.ts';
import { takePhoto } from './media.ts';
import { awaitStored, holdCalls, logIn, member, organiser, showTab } from './steps.ts';

/** A person who isn't a member of the clubs that need an application. */
const stranger = { id: 'u10001', cellphone: '15000000001' };

const button = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name, exact: true });

async function answerApplication(
  url: string,
  answer: { clubMemberId: string; agree: boolean },
): Promise<void> {
  // This login is apart from the browser, where the applicant stays logged in.
  const { sessionId } = await enterSandbox(url, organiser);
  // The club is written into the helper, so it can answer applications to c101 and no other.
  await clientOf(url, PeltraService, sessionId, 'c101').callClubApproveUserJoin(answer);
}

test('a person applies to a club for its campaign, is accepted, signs up and leaves again', async ({
  page,
  sandbox,
}) => {
  await logIn(page, stranger.cellphone);
  await page.goto('/post_detail?postId=winter-training');
  // The button of the page and that of the sheet have the same name. Searching in the footer and
  // in the dialog keeps them apart.
  const signUp = page.getByRole('contentinfo').getByRole('button', { name: '上车' });
  const sheet = page.getByRole('dialog', { name: '上车' });
  await signUp.click();
  await sheet.getByRole('button', { name: '上车' }).click();
  await expect(page.getByText('仅限俱乐部成员报名，请先加入俱乐部')).toBeVisible();
  await page.goBack();

  await page
    .getByRole('button', { name: /山野户外/ })
    .first()
    .click();
  await button(page, '加入').click();
  await expect(page.getByText('你来啦，来个小互动吧！')).toBeVisible();
  await page.getByRole('button', { name: '点此填写理由' }).click();
  await page.getByRole('textbox', { name: '加入俱乐部理由' }).fill('想跟你们一起冬训');
  await button(page, '发送').click();
  await expect(page.getByText('收到！耐心等待答复哦')).toBeVisible();
  await button(page, 'GET!去俱乐部看看').click();
  await expect(button(page, '审核中')).toBeVisible();

  // The id joins club and person, here m-c101-u10001.
  await answerApplication(sandbox.url, { clubMemberId: `m-c101-${stranger.id}`, agree: true });
  // The label dates from before the answer. Tapping it must lead to the new state instead of
  // repeating that the club is still deciding.
  await button(page, '审核中').click();
  await expect(button(page, '已加入')).toBeVisible();
  await expect(page.getByText('俱乐部正在审核中~')).toHaveCount(0);

  // Back on the campaign that turned this person away before: the same two taps must now lead to
  // the order.
  await page.goBack();
  await signUp.click();
  await sheet.getByRole('button', { name: '上车' }).click();
  await expect(page).toHaveURL(/\/place_order/);
  await page.goBack();

  await page
    .getByRole('button', { name: /山野户外/ })
    .first()
    .click();
  await button(page, '已加入').click();
  await expect(page.getByText('主理人会伤心的T.T')).toBeVisible();
  await button(page, '确定').click();
  await expect(button(page, '加入')).toBeVisible();
});

test('a person joins an open club at once, finds it in their list, and leaves it', async ({
  page,
}) => {
  await logIn(page, stranger.cellphone);
  await showTab(page, '我的');
  await page.getByRole('button', { name: '我加入的' }).click();
  const club = page.getByRole('button', { name: '环湖骑行社' });
  await expect(page.getByRole('heading', { name: '我加入的俱乐部·1' })).toBeVisible();

  await page.goto('/club_page_v2?clubID=c105&scene=');
  await button(page, '加入').click();
  // The number counts the new member, so the club had 30 before.
  await expect(page.getByText(/让我们热烈欢迎.*成为「环湖骑行社」第31位成员/)).toBeVisible();
  await expect(button(page, '已加入')).toBeVisible();

  await page.goto(`/user_joined_clubs_page?userID=${stranger.id}`);
  await expect(page.getByRole('heading', { name: '我加入的俱乐部·2' })).toBeVisible();
  await club.click();
  await button(page, '已加入').click();
  await button(page, '确定').click();
  await expect(button(page, '加入')).toBeVisible();
  // Returns to a list that was opened while the club was still in it. The club has to go and the
  // count has to fall from 2 to 1 without a reload.
  await page.goBack();
  await expect(club).toHaveCount(0);
  await expect(page.getByRole('heading', { name: '我加入的俱乐部·1' })).toBeVisible();
});

test('a refused applicant reads the reason, and the badge no longer counts the answer', async ({
  page,
  sandbox,
}) => {
  await logIn(page, member);
  await showTab(page, '我的');
  await page.getByRole('button', { name: '我加入的' }).click();
  await page.getByRole('button', { name: '俱乐部成员加入申请 1' }).click();
  await expect(page.getByText('拒绝理由：今年的名额满了，明年春天再来吧')).toBeVisible();
  await page.goBack();
  // The exact name matters: with a count behind it, as in the click above, the button wouldn't
  // match.
  await expect(button(page, '俱乐部成员加入申请')).toBeVisible();

  await page.goto('/club_page_v2?clubID=c101&scene=');
  await expect(button(page, '审核中')).toBeVisible();
  await answerApplication(sandbox.url, { clubMemberId: 'm-c101-u1002', agree: false });
  await button(page, '审核中').click();
  await expect(page.getByText('申请没有通过')).toBeVisible();
  await expect(button(page, '加入')).toBeVisible();
});

test('a person founds a club, and acts for it from then on', async ({ page }) => {
  await logIn(page, member);
  await showTab(page, '我的');
  await page.getByRole('button', { name: '入驻俱乐部' }).click();

  // Leaving the form opens an offer, once.
  await button(page, '返回').click();
  await expect(page.getByRole('dialog', { name: '现在入驻，送你俱乐部专业版' })).toBeVisible();
  await button(page, '继续填写').click();

  await button(page, '立即入驻').click();
  await expect(page.getByText('请上传俱乐部头像')).toBeVisible();
  await page.getByRole('button', { name: '俱乐部头像' }).click();
  // Listening starts before the click, because the chooser may open at once.
  const chooser = page.waitForEvent('filechooser');
  await button(page, '从相册选择').click();
  await (await chooser).setFiles(await takePhoto(page, 300, 300));
  // The name must be stored before the reload below, which is the only way it can return to the
  // form.
  await awaitStored(page, 'club_form', () =>
    page.getByRole('textbox', { name: '俱乐部名称' }).fill('周末慢慢走'),
  );
  await page.getByRole('button', { name: '俱乐部位置' }).click();
  await button(page, '杭州').first().waitFor();
  // The phone closes the app meanwhile.
  await page.reload();
  // Nothing opens the list of places again after the reload, so it has to be open by itself.
  await button(page, '杭州').first().click();
  await expect(page.getByRole('textbox', { name: '俱乐部名称' })).toHaveValue('周末慢慢走');
  await page.getByRole('textbox', { name: '主理人联系方式' }).fill(member);
  await page.getByRole('checkbox').check();

  // Tap twice, go back and open another page while the call is running.
  const letAnswerThrough = await holdCalls(page, /ApplyClub/);
  // The call is held, so the second tap and the way back happen while the first is still
  // unanswered.
  await button(page, '立即入驻').click();
  await button(page, '立即入驻').click();
  await button(page, '返回').click();
  await expect(page.getByText('还在提交，请稍等')).toBeVisible();
  await button(page, '《Peltra俱乐部产品服务协议》').click();
  await expect(page.getByRole('heading', { name: 'Peltra俱乐部产品服务协议' })).toBeVisible();
  // The answer arrives while the agreement is in front. The form beneath has to take it and show
  // the result on return.
  letAnswerThrough();
  await page.goBack();
  await expect(page.getByRole('dialog', { name: '俱乐部开张啦' })).toBeVisible();
  await page.goBack();

  const ownClub = page.getByRole('region', { name: '我的俱乐部' });
  await expect(ownClub).toContainText('周末慢慢走');
  // The double tap must have founded one club: there is no second one to switch to.
  await expect(ownClub.getByRole('button', { name: '切换俱乐部' })).toHaveCount(0);
  await expect(page.getByRole('button', { name: '入驻俱乐部' })).toHaveCount(0);
});
