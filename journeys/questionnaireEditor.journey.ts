/*
 * Writes questions for participants, on a page of its own and from within the form of a campaign.
 * The page starts with three questions, so a test that adds one finds it as number 4. The tests
 * save the questions, let saving fail, be late or meet an expired session, and leave the page in
 * several ways, to see which changes stay and which are dropped. Steps that would lose something
 * have to ask first.
 */
import { fromBinary } from '@bufbuild/protobuf';
import type { Page } from '@playwright/test';
import { CreateQuestionnaireResponseSchema } from '#/proto/gen/questionnaire_pb';
import { expect, test } from './journey.ts';
import {
  codeField,
  holdCalls,
  logIn,
  logOut,
  member,
  misbehave,
  openCodePage,
  organiser,
} from './steps.ts';

// Saving fails with 500 in one test, and the expired session answers with 401 in another.
test.use({ expectedErrors: /status of (500|401)/ });

/** The founder of the badminton club. */
const boss = '13957100033';
const editor = '/create_questionnaire?isPrerequisite=true';

/**
 * Exact, since 第1题 is also the beginning of 第1题选项A.
 */
const question = (page: Page, number: number) =>
  page.getByRole('textbox', { name: `第${number}题`, exact: true });
const choice = (page: Page, number: number, letter: string) =>
  page.getByRole('textbox', { name: `第${number}题选项${letter}`, exact: true });
const submit = (page: Page) => page.getByRole('button', { name: '提交' });

/**
 * Puts the new question at the end, so its number is one more than there were before.
 */
async function add(page: Page, kind: string): Promise<void> {
  await page.getByRole('button', { name: '添加问题' }).click();
  await page.getByRole('button', { name: kind }).click();
}

test('an organiser writes questions, and a participant answers them', async ({ page }) => {
  await logIn(page, boss);
  await page.goto(editor);
  await page.getByRole('tab', { name: '露营' }).click();
  await page.getByRole('button', { name: '确定' }).click();
  // The template has four questions. Three are left, the former second is now the first, and the
  // next one added becomes number 4.
  await page.getByRole('button', { name: '删除第1题', exact: true }).click();
  await question(page, 1).fill('有什么不吃的');

  await add(page, '单选题');
  await expect(question(page, 4)).toBeFocused();
  await submit(page).click();
  await expect(page.getByText('请配置单选题问题')).toBeVisible();
  // The field takes one line of at most 50 characters. The line break is dropped, and after the 5
  // characters of the question 45 of the 50 marks fit.
  await question(page, 4).fill(`会搭天幕吗\n${'？'.repeat(50)}`);
  await expect(question(page, 4)).toHaveValue(`会搭天幕吗${'？'.repeat(45)}`);
  await question(page, 4).fill('会搭天幕吗');
  await choice(page, 4, 'A').fill('会');
  // A new question has two choices. Five of the six presses fill it up to seven, and the last
  // brings the message.
  for (let count = 2; count < 8; count++) {
    await page.getByRole('button', { name: '添加选项' }).last().click();
  }
  await expect(page.getByText('最多支持 7 个选项')).toBeVisible();
  // Goes from the end to the front, so that no letter shifts before its turn. A and C are left,
  // and C then becomes B.
  for (const letter of 'GFEDB') {
    await page.getByRole('button', { name: `删除第4题选项${letter}` }).click();
  }
  await choice(page, 4, 'B').fill('不会');

  await misbehave(page, { method: 'CreateQuestionnaire', status: 500 });
  await submit(page).click();
  await expect(page.getByText('服务器异常')).toBeVisible();
  await expect(choice(page, 4, 'B')).toHaveValue('不会');
  await misbehave(page, null);
  let questionnaireId = '';
  // Lets the call through to the backend and reads the new id from the answer. The id is set
  // before the page gets the answer, so it is known once the success is shown.
  await page.route(/CreateQuestionnaire$/, async (route) => {
    const response = await route.fetch();
    const answer = new Uint8Array(await response.body());
    ({ questionnaireId } = fromBinary(CreateQuestionnaireResponseSchema, answer));
    await route.fulfill({ response });
  });
  await submit(page).click();
  await expect(page.getByText('成功创建问卷')).toBeVisible();
  await expect(submit(page)).toHaveCount(0);

  // Opens what the backend has stored, not what the editor still had on the screen.
  await page.goto(`${editor}&questionnaireId=${questionnaireId}`);
  await expect(question(page, 1)).toHaveValue('有什么不吃的');
  await page.goto('/');
  await logOut(page);
  await openCodePage(page, member);
  await codeField(page).fill('1234');
  // Wait for the end of the login, since opening the next page earlier could interrupt it.
  await page.getByRole('button', { name: '消息' }).waitFor();
  await page.goto(`/questionnaire?questionnaireId=${questionnaireId}&participantId=`);
  await page.getByRole('textbox', { name: '有什么不吃的' }).fill('香菜');
  await page.getByRole('radio', { name: '自己一顶' }).click();
  await page.getByRole('radio', { name: '不会' }).click();
  await submit(page).click();
  // The other questions have answers, so the submission has to stop at the photo that the template
  // asks for.
  await expect(page.getByText('请上传装备照片').last()).toBeVisible();
});

test('an accidental tap doesn’t delete questions', async ({ page }) => {
  await logIn(page, boss);
  await page.goto(editor);
  await add(page, '文本题');
  await question(page, 4).fill('想带什么');
  // Another template would replace the questions, so it asks first, as does the step back below.
  // Cancelling both must keep the added question.
  await page.getByRole('tab', { name: '露营' }).click();
  await page.getByRole('button', { name: '取消' }).click();
  await page.goBack();
  await page.getByRole('button', { name: '取消' }).click();
  await expect(question(page, 4)).toHaveValue('想带什么');
  await page.getByRole('button', { name: '返回' }).click();
  // Confirmed this time, so the page closes without saving.
  await page.getByRole('button', { name: '确定' }).click();
  await expect(submit(page)).toHaveCount(0);
});

test('the choices at the end of the page are removed one after another, without their question', async ({
  page,
}) => {
  await logIn(page, boss);
  await page.goto(editor);
  await add(page, '单选题');
  // Two choices at the start and four more make six.
  for (let count = 0; count < 4; count++) {
    await page.getByRole('button', { name: '添加选项' }).last().click();
  }
  const choices = page.getByRole('textbox', { name: /^第4题选项/ });
  await expect(choices).toHaveCount(6);
  await page.getByRole('button', { name: '添加问题' }).scrollIntoViewIfNeeded();
  const remove = page.getByRole('button', { name: '删除第4题选项B' });
  // Measured once, before anything is removed. The taps below keep to this place, whatever moves
  // under the finger.
  const { x = 0, y = 0 } = (await remove.boundingBox()) ?? {};
  for (let count = 0; count < 6; count++) {
    await page.touchscreen.tap(x + 9, y + 9);
    // Gives the page time to close the gap before the next tap.
    await page.waitForTimeout(400);
  }
  // Four of the six taps are enough to get from six choices to two. The other two must remove
  // neither a choice nor the question.
  await expect(choices).toHaveCount(2);
  await expect(question(page, 4)).toBeVisible();
});

test('a campaign keeps its draft and its questions after an expired session', async ({ page }) => {
  await logIn(page, organiser);
  await page.goto('/create_post?action=create');
  const title = page.getByRole('textbox', { name: '活动标题' });
  const openQuestions = () => page.getByRole('button', { name: '问卷收集' }).click();
  await title.fill('写到一半');
  await openQuestions();
  await add(page, '文本题');
  await question(page, 4).fill('想带什么');
  // Set just before saving, so that the session expires while the questions are still unsaved.
  await misbehave(page, { expireSessions: true });
  await submit(page).click();

  await openCodePage(page, organiser);
  await codeField(page).fill('1234');
  await expect(title).toHaveValue('写到一半');
  await openQuestions();
  // The login came in between, so both the form and the unsaved question must have been kept on
  // the phone.
  await expect(question(page, 4)).toHaveValue('想带什么');
  await page.getByRole('button', { name: '返回' }).click();
  // Confirms that the changes are dropped. The added question is gone the next time, and the three
  // from the start remain.
  await page.getByRole('button', { name: '确定' }).click();
  await openQuestions();
  await expect(question(page, 3)).toBeVisible();
  await expect(question(page, 4)).toHaveCount(0);

  // The switch counts as a change, so leaving asks first.
  await page.getByRole('switch').click();
  await page.getByRole('button', { name: '返回' }).click();
  await page.getByRole('button', { name: '取消' }).click();
  // Switching back restores the first state. With nothing changed, the page closes without asking.
  await page.getByRole('switch').click();
  await page.getByRole('button', { name: '返回' }).click();
  await expect(submit(page)).toHaveCount(0);
});

test('questions stay when their page is left before a late answer', async ({ page }) => {
  await logIn(page, organiser);
  await page.goto('/create_post?action=create');
  const openQuestions = () => page.getByRole('button', { name: '问卷收集' }).click();
  await openQuestions();
  await add(page, '文本题');
  await question(page, 4).fill('想带什么');
  // Keeps the answer back, so that the page can be left while saving is under way.
  const answer = await holdCalls(page, /CreateQuestionnaire$/);
  await submit(page).click();
  await expect(page.getByText('提交中…')).toBeVisible();
  // Moves the page's time 11 seconds ahead without waiting for them or firing its timers.
  await page.clock.setSystemTime(Date.now() + 11_000);
  await page.getByRole('button', { name: '返回' }).click();
  await page.getByRole('button', { name: '确定' }).click();
  await expect(page.getByText('用户信息收集')).toHaveCount(0);
  // Listens before the answer is let through, and the questions are opened again only after it has
  // arrived.
  const sent = page.waitForResponse(/CreateQuestionnaire$/);
  answer();
  await sent;
  await openQuestions();
  // The late success belongs to a page that was left, so it must not clear the questions.
  await expect(question(page, 4)).toHaveValue('想带什么');
});
