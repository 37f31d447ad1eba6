/*
 * Fills in the questions of a badminton evening and follows where the answers are kept. With a
 * participant's id in the address they are sent to the backend, and without one they stay on the
 * phone. The tests share one set of answers, which expectAnswers looks for after reloads, failures
 * and returns to the page. A counter of requests tells whether something was sent, and how often.
 */
import type { Page } from '@playwright/test';
import { PeltraService } from '#/proto/gen/peltra/peltra_pb';
import type { Sandbox } from '../sandbox/server.ts';
import { clientOf, logIn as logInToSandbox } from '../sandbox/testClient.ts';
import { expect, test } from './journey.ts';
import { takePhoto } from './media.ts';
import { codeField, logIn, logOut, member, misbehave, openCodePage } from './steps.ts';

test.use({ expectedErrors: /status of 500/ });

/** The page without a participant. */
const beforeOrder = '/questionnaire?questionnaireId=questionnaire-badminton&participantId=';

/** The id of the member in the badminton evening. */
async function findParticipantId({ url }: Sandbox): Promise<string> {
  const { sessionId } = await logInToSandbox(url, member);
  const { participantInfo } = await clientOf(url, PeltraService, sessionId).callGetCampaign({
    postId: 'on-board',
  });
  return participantInfo?.participantId ?? '';
}

/** Counts how often answers are sent. */
function countSendings(page: Page): () => number {
  let count = 0;
  page.on('request', (request) => {
    if (request.url().endsWith('/UpdateQuestionnaireOfParticipant')) count++;
  });
  return () => count;
}

const partnerField = (page: Page) => page.getByRole('textbox', { name: '想和谁分在一组' });
/**
 * The name has to begin like this, so the buttons that delete a picture, such as 删除第2张图片, aren't
 * counted.
 */
const pictures = (page: Page) => page.getByRole('button', { name: /^第\d张图片/ });
const submit = (page: Page) => page.getByRole('button', { name: '提交' });

async function pickPictures(page: Page, files: string[]): Promise<void> {
  const chooser = page.waitForEvent('filechooser');
  await page.getByRole('button', { name: '添加图片' }).click();
  await (await chooser).setFiles(files);
}

/**
 * Expects exactly the answers that the tests enter: one choice, one name and two pictures. A test
 * that picks more files has to end up with two.
 */
async function expectAnswers(page: Page): Promise<void> {
  await expect(page.getByRole('radio', { name: '能打几个来回' })).toBeChecked();
  await expect(partnerField(page)).toHaveValue('小鱼');
  await expect(pictures(page)).toHaveCount(2);
}

test('answers are kept after a reload and a failure, and are sent once', async ({
  page,
  sandbox,
}) => {
  const address = beforeOrder + (await findParticipantId(sandbox));
  const countSent = countSendings(page);
  await logIn(page, member);
  await page.goto(address);
  await page.getByRole('radio', { name: '能打几个来回' }).click();
  // The missing name must stop this submission before it is sent, or the counts below would be one
  // higher.
  await submit(page).click();
  await expect(page.getByText('请填写想和谁分在一组').last()).toBeVisible();

  // Slows the uploads down, so that there is time to write while they run.
  await misbehave(page, { method: 'upload', delay: 1000 });
  const photo = await takePhoto(page, 64, 48);
  // The file in the middle is this source file, which can't be opened as a picture. One of three
  // fails, and two remain.
  await pickPictures(page, [photo, import.meta.filename, photo]);
  // Text that is written during the upload of the pictures stays.
  await partnerField(page).fill('小鱼');
  await expect(submit(page)).toBeDisabled();
  await expect(page.getByText('1张图片上传失败, 错误：这张图片打不开')).toBeVisible();
  await expectAnswers(page);
  await page.reload();
  await expectAnswers(page);

  await misbehave(page, { method: 'UpdateQuestionnaireOfParticipant', status: 500 });
  await submit(page).click();
  await expect(page.getByText('服务器异常')).toBeVisible();
  await expectAnswers(page);
  await misbehave(page, null);
  // The incomplete form wasn't sent, so the failed attempt is the only one so far.
  expect(countSent()).toBe(1);
  // Two quick presses may add only one request, which makes two with the failed one.
  await submit(page).dblclick();
  await expect(page.getByText('提交成功')).toBeVisible();
  await expect(submit(page)).toHaveCount(0);
  expect(countSent()).toBe(2);

  await page.goto(address);
  await expectAnswers(page);
  // Answers that were sent may be changed, but leaving with a change must bring a warning.
  await partnerField(page).fill('小鹿');
  await page.getByRole('button', { name: '返回' }).click();
  await expect(page.getByText('报名信息还没有提交')).toBeVisible();
});

test('before the order the answers stay on the phone', async ({ page }) => {
  const countSent = countSendings(page);
  await logIn(page, member);
  await page.goto(beforeOrder);
  await page.getByRole('radio', { name: '能打几个来回' }).click();
  await partnerField(page).fill('小鱼');
  const photo = await takePhoto(page, 64, 48);
  await pickPictures(page, [photo, photo, photo]);
  await expect(page.getByText('上传成功')).toBeVisible();
  // Three pictures less one are the two that expectAnswers wants.
  await page.getByRole('button', { name: '删除第2张图片' }).click();
  await expectAnswers(page);
  await submit(page).click();
  await expect(submit(page)).toHaveCount(0);

  await page.goto(beforeOrder);
  await expectAnswers(page);
  // The page closed after the button as if the answers were sent, yet nothing may have left the
  // phone.
  expect(countSent()).toBe(0);
});

test('a log-out leaves no answers on the phone', async ({ page }) => {
  await logIn(page, member);
  await page.goto(beforeOrder);
  await partnerField(page).fill('小鱼');
  await page.getByRole('button', { name: '返回' }).click();
  await logOut(page);
  // The same member logs in again. An empty field therefore shows that the log-out removed the
  // answers, not that they are hidden from another person.
  await openCodePage(page, member);
  await codeField(page).fill('1234');
  // The login has to be finished before the next page is opened.
  await page.getByRole('button', { name: '消息' }).waitFor();
  await page.goto(beforeOrder);
  await expect(partnerField(page)).toHaveValue('');
});

test('a word that is being composed survives the answer of the model', async ({ page }) => {
  await logIn(page, member);
  await page.goto(beforeOrder);
  // Plays an input method by hand: 小 is ordinary input, then a composition starts and the field
  // reads 小yu. It is never ended, so the field is still in the middle of a word when the choice
  // below is made.
  await partnerField(page).evaluate((field: HTMLInputElement) => {
    const type = (text: string) => {
      field.value = text;
      field.dispatchEvent(new InputEvent('input', { bubbles: true }));
    };
    type('小');
    field.dispatchEvent(new CompositionEvent('compositionstart', { bubbles: true }));
    type('小yu');
  });
  // When the choice is drawn, the model has been updated.
  await page.getByRole('radio', { name: '校队水平' }).click();
  await expect(page.getByRole('radio', { name: '校队水平' })).toBeChecked();
  // Writing the last finished text, 小, back into the field would destroy the word.
  await expect(partnerField(page)).toHaveValue('小yu');
});
