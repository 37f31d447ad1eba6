/*
 * Walks through the three parts of the backpack, and separately sends a person without pets to the
 * routes. The new pet links the steps: opening its profile removes its badge, which is checked
 * after going back and once more after a fresh load.
 */
import { expect, test } from './journey.ts';
import { logIn, member, showTab } from './steps.ts';

test('looks at pets, supplies and the compendium', async ({ page }) => {
  await logIn(page, member);
  await showTab(page, '我的');
  await page.getByRole('button', { name: '我的背包' }).click();

  const newPet = page.getByRole('button', { name: '月影鹭' });
  await expect(newPet).toContainText('NEW');
  await expect(page.getByRole('button', { name: '荷包蛋' })).toContainText('陪你运动24公里');
  await newPet.click();
  await expect(page).toHaveURL(/pet_profile_page/);
  await page.goBack();
  await expect(newPet).toBeVisible();
  // The page that was returned to must drop the badge too, without being loaded anew.
  await expect(newPet).not.toContainText('NEW');

  await page.getByRole('tab', { name: '补给' }).click();
  await page.getByRole('button', { name: '橘子 12个' }).click();
  const item = page.getByRole('dialog', { name: '橘子' });
  await expect(item).toContainText('喂给幻兽可恢复');
  await item.getByRole('button', { name: '确定' }).click();
  await expect(item).toBeHidden();

  await page.getByRole('tab', { name: '图鉴' }).click();
  await expect(page.getByText('收集进度: 7/8')).toBeVisible();
  await expect(page.getByRole('button', { name: 'No. 007 未收集' })).toBeVisible();
  await page.getByRole('button', { name: 'No. 001 苔角鹿' }).click();
  // The address has to mention the compendium, which tells this visit from the one to an owned pet
  // above.
  await expect(page).toHaveURL(/pet_profile_page.*compendium/);

  // The backend knows that the new pet was seen.
  await page.goto('/my_pet_home_page');
  // Waiting for the pet first makes sure that the missing badge is read from a loaded list.
  await expect(newPet).toBeVisible();
  await expect(newPet).not.toContainText('NEW');
});

test('goes out to find the first pet', async ({ page }) => {
  await logIn(page, '13800000003');
  await page.goto('/my_pet_home_page');
  await page.getByRole('button', { name: '去运动' }).click();
  const tab = page.getByRole('navigation').getByRole('button', { name: '路线' });
  await expect(tab).toHaveAttribute('aria-current', 'page');
});
