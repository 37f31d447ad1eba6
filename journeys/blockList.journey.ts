/*
 * Empties a black list of three people one by one, after showing that neither a cancelled
 * confirmation nor a refused request takes anyone off it. The countdown at the end relies on all
 * three still being there.
 */
import { expect, test } from './journey.ts';
import { logIn, member, misbehave, openSettings } from './steps.ts';

test.use({ expectedErrors: /status of 400/ });

test('removes people from the black list, and keeps them when the backend refuses', async ({
  page,
}) => {
  await logIn(page, member);
  await openSettings(page);
  await page.getByRole('button', { name: '黑名单' }).click();
  const remove = page.getByRole('button', { name: '移出' });
  await expect(remove).toHaveCount(3);

  await remove.first().click();
  await page.getByRole('button', { name: '取消' }).click();
  await misbehave(page, { method: 'UnblockUser', status: 400, msg: '稍后再试' });
  await remove.first().click();
  await page.getByRole('button', { name: '确定' }).click();
  await expect(page.getByText('稍后再试')).toBeVisible();
  await expect(remove).toHaveCount(3);
  await misbehave(page, null);

  // Waiting for each count keeps `first()` from finding a row that is about to go.
  for (const left of [2, 1, 0]) {
    await remove.first().click();
    await page.getByRole('button', { name: '确定' }).click();
    await expect(remove).toHaveCount(left);
  }
  await expect(page.getByText('Peltra真好，一个讨厌的人都没有')).toBeVisible();
});
