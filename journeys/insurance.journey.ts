/*
 * Drives the insurance side of the app in a browser: keeping a list of identities, choosing whom
 * to insure, claiming a policy for a ticket and opening its file. Most steps go through the page,
 * while a separate backend session buys tickets or claims a policy where that is only preparation.
 * Both sessions belong to the same member, so the page shows what the direct calls have changed.
 * Later steps in a test build on the earlier ones, for example a second claim on the first.
 */
import type { Page } from '@playwright/test';
import { PeltraService } from '#/proto/gen/peltra/peltra_pb';
import { clientOf, logIn as logInToBackend } from '../sandbox/testClient.ts';
import { expect, test } from './journey.ts';
import { logIn, member, misbehave, organiser } from './steps.ts';

// The shared `page` fixture fails a test on unexpected console errors. The browser reports a
// refused or aborted call as "Failed to load resource", and these tests cause both.
test.use({ expectedErrors: /Failed to load resource|insurer\.test/ });

/**
 * Needs the whole name, because 确定 is also the start of 确定（已选2人）.
 */
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });
/**
 * Takes a pattern, since the name of a checkbox holds more than the person, such as the kind and
 * number of the document.
 */
const person = (page: Page, name: RegExp) => page.getByRole('checkbox', { name });

test('a person adds identities of others, and chooses who is insured', async ({ page }) => {
  await logIn(page, organiser);
  await page.goto('/policyholderList');
  await expect(page.getByText('还没有添加领取人')).toBeVisible();

  await button(page, '新增报名人').click();
  await page.getByLabel('姓名').fill('方小舟');
  await button(page, '确定').click();
  await expect(page.getByText('请输入身份证号')).toBeVisible();
  // The last digit is a checksum. The weighted sum of the first 17 digits is 206, and 206 mod 11 =
  // 8, which stands for the check digit 4. So a number ending in 3 is refused, and the same one
  // ending in 4 passes below.
  await page.getByLabel('身份证号').fill('330106199003070013');
  await button(page, '确定').click();
  await expect(page.getByText('身份证号不正确，请检查')).toBeVisible();
  await page.getByLabel('身份证号').fill('330106199003070014');
  await button(page, '确定').click();
  // Adding a person doesn't choose them. The tests have to check the box themselves.
  await expect(person(page, /方小舟/)).not.toBeChecked();

  await test.step('with a passport, which needs more fields', async () => {
    await button(page, '新增报名人').click();
    await page.getByLabel('姓名').fill('Su He');
    await page.getByRole('button', { name: '证件类型' }).click();
    await button(page, '护照').click();
    // Changing the type of document swaps the other fields, but must not lose the name that was
    // typed before.
    await expect(page.getByLabel('姓名')).toHaveValue('Su He');
    // The field drops all but letters and digits while it is filled: the space, the hyphen and 号
    // disappear.
    await page.getByLabel('护照号').fill('E 1234-5678号');
    await expect(page.getByLabel('护照号')).toHaveValue('E12345678');
    await button(page, '确定').click();
    await expect(page.getByText('请选择性别')).toBeVisible();
    await page.getByRole('button', { name: '性别' }).click();
    await button(page, '女').click();
    await page.getByRole('button', { name: '生日' }).click();
    await page.getByRole('dialog', { name: '选择生日' }).getByText('确定').click();
    await button(page, '确定').click();
  });

  // The list shows the first three and the last four characters. Four stars stand for the two
  // between them, the 34 of E12345678, so their number doesn't tell the length.
  await person(page, /Su He 护照 E12\*\*\*\*5678/).check();
  await person(page, /方小舟/).check();
  await expect(button(page, '确定（已选2人）')).toBeVisible();

  await button(page, '管理').click();
  await button(page, '删除').first().click();
  // The confirmation is looked up inside the dialog, because 确定 is also part of the list's own
  // button.
  await page.getByRole('alertdialog').getByText('确定', { exact: true }).click();
  await expect(page.getByText('方小舟')).toHaveCount(0);
  await button(page, '完成').click();
  // Su He was checked before the management was opened, and isn't any more after it. A caller
  // can't count on an earlier choice surviving a deletion.
  await expect(person(page, /Su He/)).not.toBeChecked();
});

test('a choice is kept completely, on each way back from its page', async ({ page }) => {
  await logIn(page, member);
  // The page takes the chosen people as a JSON array of ids in its query, so brackets and quotes
  // have to be encoded. Two ids go in, but just one box may end up checked: Alexandra's, whose id
  // ends in -3.
  const ids = JSON.stringify(['identity-u1002-20', 'identity-u1002-3']);
  await page.goto(`/policyholderList?policyholderList=${encodeURIComponent(ids)}`);
  await expect(person(page, /Alexandra/)).toBeChecked();
  await expect(page.getByRole('checkbox', { checked: true })).toHaveCount(1);

  await page.goto('/place_order?postId=insurance&campaignId=insurance-1');
  await button(page, '选择报名人').click();
  await person(page, /林小满/).check();
  // Leaves by the browser's history, without the confirming button. The choice has to reach the
  // order all the same, and the next visit adds a second person to it.
  await page.goBack();
  await expect(page.getByText('（已选1人）', { exact: true })).toBeVisible();
  await button(page, '选择报名人').click();
  await person(page, /欧阳若曦/).check();
  await button(page, '确定（已选2人）').click();
  await expect(page.getByText('（已选2人）', { exact: true })).toBeVisible();
});

test('the insurance of a ticket is claimed for a named person', async ({ page }) => {
  await logIn(page, member);
  // The parameter is spelled campaignID here, but campaignId on the order page.
  await page.goto('/insurance?campaignID=insurance-1');
  await expect(page.getByText('信息：林小满')).toBeVisible();
  await button(page, '关闭').click();
  // This only leads back to the form. If it claimed the policy, the successful claim below would
  // be answered with 已经领取过保险了 instead.
  await page.getByRole('alertdialog').getByText('领取保障', { exact: true }).click();

  await misbehave(page, { method: 'ApplyInsurance', status: 500 });
  await button(page, '领取保障').click();
  await expect(page.getByText('服务器异常')).toBeVisible();
  await misbehave(page, null);
  await button(page, '领取保障').click();
  await expect(page.getByText('领取成功')).toBeVisible();
  // The next tap has to wait until the button is idle, so that it starts a second claim of its
  // own, which the backend refuses.
  await expect(button(page, '领取保障')).toHaveAttribute('aria-busy', 'false');
  await button(page, '领取保障').click();
  await expect(page.getByText('已经领取过保险了')).toBeVisible();

  await button(page, '修改身份信息').click();
  await page.getByLabel('姓名').fill('欧阳若曦');
  await page.getByLabel('身份证号').fill('33010620180601004x');
  // The answer is lost, but the policy tells that it has happened.
  await page.route('**/UpdateIdentityInfo', async (route) => {
    // The order matters: the backend has carried out the change before the page sees its call
    // fail.
    await route.fetch();
    await route.abort();
  });
  await button(page, '领取保障').click();
  await expect(page.getByRole('button', { name: '消息' })).toBeVisible();
  // Loading the page anew shows the name that the backend holds, not what was typed into the form.
  await page.goto('/insurance?campaignID=insurance-1');
  await expect(page.getByText('信息：欧阳若曦')).toBeVisible();
});

test('tickets of two groups insure two people', async ({ page, sandbox }) => {
  const { sessionId } = await logInToBackend(sandbox.url, member);
  const peltra = clientOf(sandbox.url, PeltraService, sessionId);
  await logIn(page, member);
  // Both tickets are bought and paid through the backend before the first claim, so the page can
  // tell them apart only by the campaign in its URL.
  for (const campaignId of ['west-lake-trail-1', 'west-lake-trail-2']) {
    const { orderId } = await peltra.callJoinCampaign({ campaignId, ticket: { count: 1 } });
    await page.request.post('/pages/payment', { data: JSON.stringify({ orderId }) });
  }

  await page.goto('/insurance?campaignID=west-lake-trail-1');
  await expect(page.getByText('信息：林小满')).toBeVisible();
  await button(page, '领取保障').click();
  await expect(page.getByText('领取成功')).toBeVisible();
  // The app then takes a step in the history, which would end the next navigation.
  await expect(button(page, '领取保障')).toHaveAttribute('aria-busy', 'false');
  // The first person is insured by now, so the page proposes the next one for the second ticket.
  await page.goto('/insurance?campaignID=west-lake-trail-2');
  await expect(page.getByText('信息：欧阳若曦')).toBeVisible();
});

/** Claims a policy for the member. Returns the URL of its file. */
async function claimPolicy(url: string): Promise<string> {
  const { sessionId } = await logInToBackend(url, member);
  const peltra = clientOf(url, PeltraService, sessionId);
  // Asked twice, as the number of the policy is only known after the claim. The first item is
  // missing if the member has no ticket for the campaign, hence the optional chaining.
  const findTicket = async () => {
    const request = { campaignIds: ['insurance-1'] };
    return (await peltra.callListParticipantStatus(request)).items[0];
  };
  const participantId = (await findTicket())?.participantId;
  const identityId = 'identity-u1002-3';
  await peltra.callApplyInsurance({ participantId, identityId });
  const policyNo = (await findTicket())?.insuranceInfo?.policyNo;
  const query = { policyNo };
  return (await peltra.callQueryInsuranceInfo(query)).insuranceInfo?.epolicyAddress ?? '';
}

test('a policy opens in the app, or in the browser if the insurer requires it', async ({
  page,
  sandbox,
}) => {
  await logIn(page, member);
  const file = await claimPolicy(sandbox.url);
  // The encoding keeps the file's own query together. With `policy?no=1&key=2` unencoded, `key=2`
  // would become a parameter of the preview page, and the file would lose it.
  const open = (filePath: string) =>
    page.goto(`/preview_path?filePath=${encodeURIComponent(filePath)}`);

  await open(file);
  // Each page of the document has its canvas. The assertions read the text content of that
  // element, since drawn pixels can't be matched.
  const [cover, terms] = [page.locator('canvas').first(), page.locator('canvas').nth(1)];
  // The PDF reader is large, and slow to load on a busy machine.
  await expect(cover).toContainText('户外运动意外伤害保险单', { timeout: 30_000 });
  await expect(cover).toContainText('Alexandra Montgomery-Lindqvist');
  await terms.scrollIntoViewIfNeeded();
  await expect(terms).toContainText('责任免除');

  const elsewhere = 'https://insurer.test/policy?no=1&key=2';
  // Set on the context, because the popup is another page, which a route of `page` alone wouldn't
  // cover.
  await page.context().route(elsewhere, (route) => route.fulfill({ body: 'a policy' }));
  await open(elsewhere);
  // The link may come from a stranger, so the page shows its host.
  await expect(page.getByText('insurer.test')).toBeVisible();
  await button(page, '继续打开').click();
  await expect(page.getByRole('heading', { name: 'insurer.test' })).toBeVisible();
  // Starts to listen before the tap, or the popup could open unnoticed. It is awaited only after
  // the tap that causes it.
  const outside = page.waitForEvent('popup');
  await button(page, '在浏览器打开').click();
  await expect(await outside).toHaveURL(elsewhere);
});
