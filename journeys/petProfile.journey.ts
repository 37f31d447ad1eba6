/*
 * Takes one pet through feeding, renaming, carrying and sharing, in a single run where later steps
 * rely on earlier ones. The new name and the carried state must both show on the home page at the
 * end.
 */
import { expect, test } from './journey.ts';
import { logIn } from './steps.ts';

/** A person with an unfinished workout. */
const walker = '13800000004';

test.use({ expectedErrors: /status of 412/ });

test('a pet is fed, renamed and taken along, and friends get its poster', async ({ page }) => {
  await logIn(page, walker);
  await page.goto('/my_pet_home_page');
  await page.getByRole('button', { name: '荷叶獭' }).click();
  const vitality = page.getByRole('img', { name: /^活力/ });
  const feed = page.getByRole('button', { name: '喂TA' });
  // The first tap opens the food with one kind already selected, and the second one feeds it, so
  // the stock falls from 3 to 2.
  await feed.click();
  await expect(page.getByRole('button', { name: '西瓜 x3' })).toHaveAttribute(
    'aria-pressed',
    'true',
  );
  await feed.click();
  await expect(page.getByRole('button', { name: '西瓜 x2' })).toBeVisible();
  await expect(vitality).toHaveAccessibleName('活力 5/5');
  // Going back leaves the feeding but not the profile, where the next steps go on.
  await page.goBack();

  await page.getByRole('button', { name: '改名' }).click();
  await page.getByRole('textbox', { name: '更改幻兽昵称' }).fill('小莲蓬');
  await page.getByRole('button', { name: '保存' }).click();
  await expect(page.getByRole('heading', { name: '小莲蓬' })).toBeVisible();

  // Without exact, the name would also match '取消携带'.
  await page.getByRole('button', { name: '携带', exact: true }).click();
  await expect(page.getByText('是否结束该次运动')).toBeVisible();
  await page.getByRole('button', { name: '确定' }).click();
  await expect(page.getByText('携带成功')).toBeVisible();
  await expect(page.getByRole('button', { name: '取消携带' })).toBeVisible();

  await page.getByRole('button', { name: '分享海报' }).click();
  await expect(page.getByRole('img', { name: '幻兽海报' })).toBeVisible();
  const download = page.waitForEvent('download');
  await page.getByRole('button', { name: '保存海报' }).click();
  expect((await download).suggestedFilename()).toMatch(/\.png$/);
  await expect(page.getByText('保存成功')).toBeVisible();

  // The page shows another pet, also after a reload.
  const address = page.url();
  await page.getByRole('button', { name: '小火苗' }).click();
  await expect(page).not.toHaveURL(address);
  // The address changed with the pet, so a reload must show the second one and not the pet that
  // was opened first.
  await page.reload();
  await expect(page.getByRole('heading', { name: '小火苗' })).toBeVisible();
  await page.getByRole('button', { name: '返回' }).click();
  // The pattern accepts the name and the carried mark in either order.
  await expect(page.getByRole('button', { name: /小莲蓬.*携带中|携带中.*小莲蓬/ })).toBeVisible();
});
