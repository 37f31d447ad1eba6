/*
 * Records walks on a simulated route with a fake clock and checks that no workout is lost: not by
 * a reload, a failed upload, an expired session or a change of user. Each journey logs in, starts
 * the simulated walk, begins a workout and lets time pass in steps of two minutes. The server's
 * faults are switched on and off between the steps, so their place in the order decides which
 * request fails.
 */
import type { Page } from '@playwright/test';
import { drawLegs } from '../sandbox/walker/madeWalk.ts';
import { expect, test } from './journey.ts';
import { codeField, logIn, member, misbehave, openCodePage, organiser, showTab } from './steps.ts';
import { carryAlong, passTime, useFirstRoute } from './walk.ts';

test.use({
  permissions: ['geolocation', 'accelerometer', 'gyroscope'],
  expectedErrors: /status of (500|401)|WebSocket/,
});

/**
 * The exact name matters, since 继续 is also part of 继续运动, and 结束 of 确定结束.
 */
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });
const figures = (page: Page) => page.getByLabel('运动数据');

/** Two minutes of the walk. */
const walkOn = (page: Page) => passTime(page, 120);

test('a person records a walk, loses the page, continues and ends it', async ({ page }) => {
  test.slow();
  // The clock is replaced before the app loads, so its dates and timers run on the fake one from
  // the start.
  await page.clock.install();
  await logIn(page, member);
  await carryAlong(page, { line: drawLegs([120.14, 30.2489], [[40, 9000]]), speed: 2 });
  await page.goto('/play_together');
  await expect(button(page, '展开')).toBeVisible();
  await expect(button(page, 'GO!')).toBeHidden();
  await useFirstRoute(page);
  await button(page, 'GO!').click();
  await expect(button(page, '暂停')).toBeVisible();
  await walkOn(page);
  // At 2 metres a second, 120 seconds make 240 metres, shown as 0.24. The second digit is left
  // open.
  await expect(figures(page)).toContainText(/公里0\.2\d.*用时00:02/);

  await expect(page.getByRole('button', { name: '消息' })).not.toBeInViewport();
  // Going back during a workout doesn't leave it but shows this message.
  await page.goBack();
  await expect(page.getByText('正在记录运动，暂停后可以结束')).toBeVisible();

  // The phone has closed the app, and the person starts it again.
  await page.goto('/');
  await expect(page.getByText('上次的运动还没有结束')).toBeVisible();
  await expect(page.getByText('正在使用')).toBeVisible();
  await button(page, 'GO!').click();
  await button(page, '开始新运动').waitFor();
  // Leaving the choice without an answer must not discard the old workout: the next tap on GO!
  // offers it again.
  await page.goBack();
  await button(page, 'GO!').click();
  await button(page, '继续运动').click();
  await expect(button(page, '暂停')).toBeVisible();
  await walkOn(page);
  // Both parts count together: 240 and 240 metres make 0.48. The walk before the reload is not
  // lost.
  await expect(figures(page)).toContainText(/公里0\.[45]\d.*用时00:04/);

  await button(page, '暂停').click();
  await expect(page.getByText('已暂停')).toBeVisible();
  await walkOn(page);
  // Two more minutes have passed during the pause, and the time still stands at four.
  await expect(figures(page)).toContainText(/用时00:04/);
  await button(page, '继续').click();
  await button(page, '暂停').click();
  await button(page, '结束').click();
  // The fault comes before the confirmation, so the first upload fails and the workout stays on
  // the phone.
  await misbehave(page, { method: 'UploadLocalActivity', status: 500 });
  await button(page, '确定结束').click();
  await expect(page.getByText('运动已保存在手机里，还没有上传')).toBeVisible();
  await expect(page).toHaveURL(/play_detail\?activityId=/);
  await button(page, '更多运动数据').click();
  await expect(figures(page)).toContainText('上传后揭晓');
  await expect(figures(page)).not.toContainText('累积运动');
  await page.goBack();
  // The counterpart of the check during the recording: the button is back in view once the workout
  // has ended.
  await expect(page.getByRole('button', { name: '消息' })).toBeInViewport();
  await expect(button(page, 'GO!')).toBeHidden();

  const unsent = page.getByText('1 次运动还没有上传');
  await button(page, '上传').click();
  await expect(page.getByText('没有上传成功，请稍后重试')).toBeVisible();
  await misbehave(page, null);
  await button(page, '上传').click();
  await expect(unsent).toBeHidden();
});

test('an expired session doesn’t stop a workout, which only its owner finds again', async ({
  page,
  context,
}) => {
  test.slow();
  const logInAgain = async (cellphone: string) => {
    await openCodePage(page, cellphone);
    await codeField(page).fill('1234');
  };
  await page.clock.install();
  await logIn(page, member);
  const line = drawLegs([120.14, 30.2489], [[40, 9000]]);
  await carryAlong(page, { line, speed: 2, jitter: 10 });
  await showTab(page, '路线');
  await useFirstRoute(page);
  await button(page, 'GO!').click();
  await expect(button(page, '暂停')).toBeVisible();
  await misbehave(page, { expireSessions: true });
  // Another tab that ends the session must not reload this one.
  const other = await context.newPage();
  await other.goto('/');
  // The checkbox shows that the other tab has reacted to the lost session; closing it earlier
  // would prove nothing.
  await other.getByRole('checkbox').waitFor();
  await other.close();
  await walkOn(page);
  await expect(figures(page)).toContainText(/公里0\.2\d.*用时00:02/);

  await button(page, '提供情报').click();
  await page.getByRole('textbox', { name: '情报' }).fill('小桥断了');
  await button(page, '提交').click();
  await expect(page.getByText('登录已失效，运动照常记录，结束后请重新登录')).toBeVisible();
  await page.goBack();
  await button(page, '确定').click();
  await button(page, '暂停').waitFor();

  await page.getByRole('main').getByRole('button', { name: '路线', exact: true }).click();
  await expect(page.getByText('登录已失效，请重新登录').last()).toBeVisible();
  await page.getByRole('checkbox').waitFor();
  // The walk goes on while the log-in is open. Four minutes on the workout page afterwards show
  // that recording didn't stop for it.
  await walkOn(page);
  await logInAgain(member);
  await expect(page).toHaveURL(/route_detail_page/);
  await page.goBack();
  await button(page, '暂停').waitFor();
  await expect(figures(page)).toContainText(/公里0\.[45]\d.*用时00:04/);

  // The session ends before the workout does, so the upload can't succeed and another person logs
  // in on a phone with an unsent workout.
  await misbehave(page, { expireSessions: true });
  await button(page, '暂停').click();
  await button(page, '结束').click();
  await button(page, '确定结束').click();
  await logInAgain(organiser);
  await showTab(page, '路线');
  await expect(page.getByRole('article').first()).toBeVisible();
  // The routes are awaited first, because a count of zero would also hold on a page that is still
  // empty.
  await expect(page.getByText(/还没有/)).toHaveCount(0);

  await misbehave(page, { expireSessions: true });
  // The log-in replaces this tab at once.
  await page.getByRole('navigation').getByRole('button', { name: '我的' }).click();
  // The wait is set up before the log-in, which starts the upload without a further tap.
  const upload = page.waitForResponse(/UploadLocalActivity/);
  await logInAgain(member);
  expect((await upload).status()).toBe(200);
});
