/*
 * Two controls are tried in the gallery, each on its own group of examples: a text that folds and
 * a ruler that scrolls. The checks read sizes and `aria-valuetext`, so they cover what people see
 * and what a screen reader says.
 */
import { expect, test } from './gallery.ts';

test('a long text expands and collapses, and a short one has no link', async ({ page }) => {
  await page.goto('/gallery?group=texts');
  const long = page.getByText('我们是一群热爱山野的人');
  const folded = await long.boundingBox();
  await expect(page.getByRole('button', { name: '展开' })).toHaveCount(2);

  await page.getByRole('button', { name: '展开' }).first().click();
  await expect(page.getByRole('button', { name: '收起' })).toBeInViewport();
  expect((await long.boundingBox())?.height).toBeGreaterThan(folded?.height ?? 0);

  await page.getByRole('button', { name: '收起' }).click();
  expect(await long.boundingBox()).toEqual(folded);

  // In the wider window one of the two long texts fits without folding, so its link has to go.
  await page.setViewportSize({ width: 590, height: 812 });
  await expect(page.getByRole('button', { name: '展开' })).toHaveCount(1);
});

test('a ruler starts at its value and goes from tick to tick', async ({ page }) => {
  await page.goto('/gallery?group=people');
  const weight = page.getByRole('slider', { name: '体重' });
  await expect(weight).toHaveAttribute('aria-valuetext', '65.0kg');
  await weight.press('ArrowRight');
  await expect(weight).toHaveAttribute('aria-valuetext', '65.5kg');

  const height = page.getByRole('slider', { name: '身高' });
  // The distance is far beyond the scale, so the browser stops at the left end and the lowest
  // value shows.
  await height.evaluate((ruler) => ruler.scrollBy({ left: -100_000 }));
  await expect(height).toHaveAttribute('aria-valuetext', '10厘米');
});
