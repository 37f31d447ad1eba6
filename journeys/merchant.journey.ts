/*
 * Takes the founder of a club through the papers for a payment account, once as a person and once
 * as a company. Small helpers each handle one photo, text or date, and the tests chain them. In
 * between, the tests reload the page, let calls fail or hold an answer back, and check that the
 * entries survive. The person signs in a frame within the app, the company in a browser page of
 * its own.
 */
import type { Page } from '@playwright/test';
import { expect, test } from './journey.ts';
import { takePhoto } from './media.ts';
import { awaitStored, holdCalls, logIn, misbehave } from './steps.ts';

// The browser logs this message for the calls that the first test makes fail with status 500 and
// 503.
test.use({ expectedErrors: /Failed to load resource/ });

/** The founder of a club, without a payment account. */
const founder = '13800000003';

/**
 * A string matches as a part of the name. So 提交 also finds 确认无误并提交, and the name of an upload
 * button still fits after ，已选择照片 has been added to it.
 */
const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name });
const contract = (page: Page) => page.frameLocator('iframe[title="互动网页"]');

/**
 * Presses the account button twice: without the ticked box the first press must bring up the
 * request to agree, and the second one goes on.
 */
async function chooseAccount(page: Page, name: string): Promise<void> {
  await page.goto('/choose_identity_page');
  await button(page, name).click();
  await expect(page.getByText('请勾选协议')).toBeVisible();
  await page.getByRole('checkbox').check();
  await button(page, name).click();
}

/**
 * Returns once the file is handed over, not when it is uploaded. Callers that need the upload wait
 * for aria-busy to become false.
 */
async function pickPhoto(page: Page, name: string, file: string): Promise<void> {
  // Starts to listen before the clicks, because the chooser may open before a later wait would
  // begin.
  const chooser = page.waitForEvent('filechooser');
  await button(page, name).click();
  await button(page, '从相册选择').click();
  await (await chooser).setFiles(file);
}

/**
 * The wait at the end matters: until the field is gone, the next call could write into the old
 * one.
 */
async function enter(page: Page, row: string, text: string): Promise<void> {
  await page.getByRole('button', { name: row }).click();
  await page.getByRole('textbox').fill(text);
  await button(page, '保存').click();
  await expect(page.getByRole('textbox')).toHaveCount(0);
}

/**
 * Saves the date that the picker proposes, without choosing another.
 */
async function chooseDate(page: Page, name: string): Promise<void> {
  await button(page, name).click();
  await button(page, '保存').click();
  await expect(button(page, '保存')).toHaveCount(0);
}

async function submit(page: Page): Promise<void> {
  // Has to come before the confirmation is open, as the short name would then match two buttons.
  await button(page, '提交').click();
  await button(page, '确认无误并提交').click();
}

test('a person becomes a merchant, after a closed app, a lost connection and a refusal', async ({
  page,
}) => {
  await logIn(page, founder);
  const photo = await takePhoto(page, 640, 400);
  await chooseAccount(page, '个人收款账户');
  await button(page, '提交').click();
  await expect(page.getByText('请上传身份证人像面照片')).toBeVisible();
  await button(page, '示例图片').click();
  await page.goBack();

  await pickPhoto(page, '上传身份证人像面', photo);
  await expect(button(page, '上传身份证人像面，已选择照片')).toHaveAttribute('aria-busy', 'false');
  await pickPhoto(page, '上传身份证国徽面', photo);
  await expect(button(page, '上传身份证国徽面，已选择照片')).toHaveAttribute('aria-busy', 'false');
  await enter(page, '姓名', '苏禾');
  await enter(page, '身份证号', '330106199003070024');
  await enter(page, '绑定银行卡', '6222 0212 3456');
  await chooseDate(page, '有效期开始');
  // The last entry is made inside the wait for storage, because the reload comes right after it.
  await awaitStored(page, 'merchant_papers', () => chooseDate(page, '有效期结束'));

  await test.step('a phone that closes the app keeps everything', async () => {
    await page.reload();
    // The number was typed with spaces and comes back without them: 6222 0212 3456 is now
    // 622202123456.
    await expect(button(page, '绑定银行卡')).toContainText('622202123456');
    await expect(button(page, '上传身份证国徽面，已选择照片')).toBeVisible();
  });

  await test.step('a failed upload keeps the old photo', async () => {
    await misbehave(page, { method: 'upload', status: 500 });
    const picture = button(page, '上传身份证人像面，已选择照片').locator('img');
    // The address from before the failed upload; the same picture has to be there afterwards.
    const before = (await picture.getAttribute('src')) ?? '';
    await pickPhoto(page, '上传身份证人像面', photo);
    await expect(page.getByText(/照片没有上传/)).toBeVisible();
    await expect(picture).toHaveAttribute('src', before);
    await misbehave(page, null);
  });

  await enter(page, '银行预留手机号', founder);

  await test.step('a lost connection isn’t a refusal', async () => {
    await misbehave(page, { method: 'CreateMerchant', status: 503 });
    await submit(page);
    await expect(page.getByText('服务器异常')).toBeVisible();
    await misbehave(page, null);
  });

  // Now the call gets through, and the card number of 12 digits is refused. The number with 16
  // digits then passes.
  await submit(page);
  await expect(page.getByText('你提交的信息未审核通过哦')).toBeVisible();
  await expect(page.getByText('银行卡号不正确，请核对后重新提交')).toBeVisible();
  await button(page, '重新上传').click();
  await enter(page, '绑定银行卡', '6222021234567890');
  await submit(page);

  await test.step('leaving the contract signs nothing', async () => {
    await contract(page).getByText('同意并签署').waitFor();
    // Back closes the contract but not the application: the papers count as handed in, and signing
    // can start again from there.
    await page.goBack();
    await expect(page.getByText('资料已提交，还差签约')).toBeVisible();
    await button(page, '去签约').click();
  });
  await contract(page).getByText('同意并签署').click();
  await contract(page).getByRole('button', { name: '返回 Peltra' }).click();
  await button(page, '知道了~').waitFor();
  await expect(page).toHaveURL(/\/club_page_v2\?clubID=c103/);
});

test('a company signs outside the app, and replaces the photos that the bank can’t read', async ({
  page,
}) => {
  await logIn(page, founder);
  const photo = await takePhoto(page, 640, 400);
  await chooseAccount(page, '企业收款账户');
  for (const name of ['上传您的营业执照', '上传身份证人像面', '上传身份证国徽面']) {
    await pickPhoto(page, name, photo);
  }
  await enter(page, '企业名称', '杭州西湖桨板体育文化发展有限公司');
  await enter(page, '营业执照号', '91330106MA2XXXXX0K');
  await enter(page, '法人姓名', '苏禾');
  await enter(page, '法人手机号', founder);
  await enter(page, '法人身份证号', '330106199003070024');
  await enter(page, '对公账户银行卡', '33050161472700000123');
  await enter(page, '对公账户联行号', '105331000017');
  // The name includes the hint of the row, since 姓名 alone would also match 法人姓名. The phone number
  // below has the same problem.
  await enter(page, '姓名 填写联系人姓名', '苏禾');
  await enter(page, '手机号 填写联系人手机号', founder);

  await button(page, '提交').click();
  const confirm = button(page, '确认无误并提交');
  await expect(confirm).toBeVisible();
  // However long people read, they can't leave right after the request.
  await page.clock.setSystemTime(Date.now() + 11_000);
  // Keeps the answer back until the returned function is called, which gives the test time to look
  // at the pending state.
  const answer = await holdCalls(page, /BusinessMerchant$/);
  await confirm.click();
  await expect(confirm).toHaveCount(0);
  await expect(page.getByText('提交中...')).toBeVisible();
  // While the request is pending, back must not leave the page; a notice appears instead.
  await page.goBack();
  await expect(page.getByText('还在提交，请稍等')).toBeVisible();
  answer();

  // Listens on the context, because the bank's page is a new page and sends no such event to this
  // one.
  const opening = page.context().waitForEvent('page');
  await button(page, '去签约').click();
  const bank = await opening;
  await bank.getByText('照片不清晰会怎样').click();
  await expect(bank.getByText('签署完成')).toBeVisible();
  await bank.close();

  await button(page, '查看审核结果').click();
  await expect(page.getByText('身份证照片不够清晰，请重新拍摄上传')).toBeVisible();
  await button(page, '重新上传').click();
  for (const name of ['上传身份证人像面', '上传身份证国徽面']) {
    // Doesn't use pickPhoto: here the file chooser opens at once, without the step 从相册选择.
    const chooser = page.waitForEvent('filechooser');
    await button(page, name).click();
    await (await chooser).setFiles(photo);
    await expect(button(page, `${name}，已选择照片`)).toHaveAttribute('aria-busy', 'false');
  }
  await button(page, '提交').click();
  await expect(page.getByText('资料已上传，请耐心等待审核')).toBeVisible();
  // By the partial match this also rules out the confirming button.
  await expect(button(page, '提交')).toHaveCount(0);
});
