/*
 * Adds, sorts and deletes profile photos on a page of the gallery, and compares the screen with
 * what is sent. A listener decodes the list of ids in each update, so the newest entry tells which
 * order the page asked for. The counter on the page is awaited after a change, before that entry
 * is read.
 */
import { fromBinary } from '@bufbuild/protobuf';
import type { Page } from '@playwright/test';
import { UpdateProfileImagesRequestSchema } from '#/proto/gen/peltra/profile_pb';
import { expect, test } from './gallery.ts';
import { takePhoto } from './media.ts';
import { misbehave } from './steps.ts';

test.use({ expectedErrors: /status of 400/ });

async function addPhoto(page: Page, file: string): Promise<void> {
  // Waits before the taps, since the chooser opens during the second one.
  const chooser = page.waitForEvent('filechooser');
  await page.getByRole('button', { name: '添加照片' }).click();
  await page.getByRole('button', { name: '从相册选择' }).click();
  await (await chooser).setFiles(file);
}

test('photos are added, sorted and deleted, and shown as the backend keeps them', async ({
  page,
}) => {
  // Also gets the updates that are refused, since it records requests and not answers.
  const orders: string[][] = [];
  page.on('request', (request) => {
    if (!request.url().endsWith('/UpdateProfileImages')) return;
    // No bytes decode to a message with an empty list.
    const body = request.postDataBuffer() ?? new Uint8Array();
    orders.push(fromBinary(UpdateProfileImagesRequestSchema, body).imgIds);
  });
  await page.goto('/gallery?group=profilePhotos');
  await expect(page.getByText('(0/20)')).toBeVisible();
  await expect(page.getByRole('img', { name: '头像' })).toHaveCount(0);
  const photo = await takePhoto(page, 64, 48);
  // Waiting for the counter keeps the additions apart, so the last request lists all three ids in
  // the order in which they were added.
  for (const count of [1, 2, 3]) {
    await addPhoto(page, photo);
    await expect(page.getByText(`(${count}/20)`)).toBeVisible();
  }
  const [first, second, third] = orders.at(-1) ?? [];

  await page.getByRole('button', { name: '第3张照片' }).click();
  await page.getByRole('button', { name: '设为头像' }).click();
  await expect(page.getByText('更新成功')).toBeVisible();
  // The photo moves to the front and the others keep their order: 1, 2, 3 becomes 3, 1, 2.
  expect(orders.at(-1)).toEqual([third, first, second]);
  await expect(page.getByRole('img', { name: '头像' })).toHaveAttribute('src', RegExp(`${third}`));

  await misbehave(page, { method: 'UpdateProfileImages', status: 400, msg: '照片审核中' });
  await page.getByRole('button', { name: '第2张照片' }).click();
  await page.getByRole('button', { name: '删除' }).click();
  await expect(page.getByText('照片审核中')).toBeVisible();
  // The refused deletion must leave the photo in place.
  await expect(page.getByText('(3/20)')).toBeVisible();

  await misbehave(page, null);
  await page.getByRole('button', { name: '第2张照片' }).click();
  await page.getByRole('button', { name: '删除' }).click();
  await expect(page.getByText('(2/20)')).toBeVisible();
  // The order was third, first, second, so deleting the second place removes the photo that was
  // added first.
  expect(orders.at(-1)).toEqual([third, second]);
});
