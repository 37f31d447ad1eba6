/*
 * Files go through the gallery's upload forms, and the checks compare what the app announces with
 * what the storage receives. `watchUploads` listens to the requests, so it must be called before
 * files are picked, and its lists are complete only once the page shows the uploads as finished.
 * The journeys cover the size and direction of pictures, the removal of camera data, and uploads
 * that fail or hang.
 */
import { fromBinary } from '@bufbuild/protobuf';
import type { Page } from '@playwright/test';
import sharp from 'sharp';
import { CreateUploadSignatureRequestSchema } from '#/proto/gen/peltra/upload_pb';
import { expect, test } from './gallery.ts';
import { recordVideo, takePhoto } from './media.ts';
import { misbehave } from './steps.ts';

async function openAttachments(page: Page): Promise<void> {
  await page.goto('/gallery?group=uploads');
  // The first file isn't a picture, so it has no button to retry.
  await expect(page.getByText('上传失败：这张图片打不开')).toBeVisible();
  await expect(page.getByRole('button', { name: '重试' })).toHaveCount(0);
  // One uploaded file of the gallery remains after this, which is why the journeys count two after
  // their first own upload.
  await page.getByRole('button', { name: '删除' }).last().click();
}

async function pick(page: Page, ...files: string[]): Promise<void> {
  // The wait starts before the click and is awaited after it. Otherwise the chooser could open
  // before anybody listens.
  const chooser = page.waitForEvent('filechooser');
  await page.getByRole('button', { name: '从相册选择' }).click();
  await (await chooser).setFiles(files);
}

/** Records the description and the URL of each uploaded file. */
function watchUploads(page: Page) {
  const described: unknown[] = [];
  const objects: string[] = [];
  page.on('request', (request) => {
    if (request.method() === 'PUT') objects.push(request.url());
    if (!request.url().endsWith('/CreateUploadSignature')) return;
    // A request without a body is read as an empty message, which has no media choice, so it
    // appears in the list as `undefined`.
    const body = request.postDataBuffer() ?? new Uint8Array();
    described.push(fromBinary(CreateUploadSignatureRequestSchema, body).mediaChoice);
  });
  return { described, objects };
}

test('a photo is uploaded upright and smaller, a video with its size and length', async ({
  page,
}) => {
  await openAttachments(page);
  const { described, objects } = watchUploads(page);
  const photo = await takePhoto(page, 3000, 2400);
  const chooser = page.waitForEvent('filechooser');
  await page.getByRole('button', { name: '从相册选择' }).click();
  // This is what the browser reports when somebody closes the chooser without a file. The next
  // pick shows that the button still works afterwards.
  await (await chooser).element().dispatchEvent('cancel');
  await pick(page, photo);
  await expect(page.getByText('已上传')).toHaveCount(2);
  // The announced size differs from that of the stored picture, which is checked below.
  expect(described).toMatchObject([{ case: 'imageInfo', value: { widthPx: 156, heightPx: 196 } }]);
  const stored = await page.evaluate(async (url) => {
    const picture = await createImageBitmap(await (await fetch(url)).blob());
    // Squeezing the picture into two pixels leaves one for each half. A pixel has four values, so
    // indexes 0 and 4 are the red of the left and of the right half.
    const context = new OffscreenCanvas(2, 1).getContext('2d') as OffscreenCanvasRenderingContext2D;
    context.drawImage(picture, 0, 0, 2, 1);
    const [left, , , , right] = context.getImageData(0, 0, 2, 1).data;
    return { width: picture.width, height: picture.height, left, right };
  }, objects[0] as string);
  // The noise must be in the right half now.
  expect(stored).toMatchObject({ width: 1920, height: 2400, left: 0 });
  expect(stored.right).toBeGreaterThan(50);

  // The same photo is picked again beside a new video. The count rises by one, from two to three,
  // and just the video is announced, so the repeated photo isn't uploaded twice.
  await pick(page, photo, await recordVideo(page, 320, 180));
  await expect(page.getByText('已上传')).toHaveCount(3);
  await expect(page.getByText('上传中')).toHaveCount(0);
  expect(described.slice(1)).toMatchObject([
    { case: 'videoInfo', value: { durationSeconds: 0, widthPx: 320, heightPx: 180 } },
  ]);
});

test('uploaded pictures contain neither the place nor the camera', async ({ page }) => {
  await page.goto('/gallery?group=uploads');
  const { objects } = watchUploads(page);
  const scene = sharp({ create: { width: 40, height: 30, channels: 3, background: 'green' } });
  const taken = scene.withExif({ IFD0: { Model: 'Phone of mine' } });
  const files = [
    { name: 'photo.jpg', mimeType: 'image/jpeg', buffer: await taken.jpeg().toBuffer() },
    { name: 'screen.png', mimeType: 'image/png', buffer: await taken.png().toBuffer() },
    // The name doesn't match the type of the file.
    { name: 'photo.gif', mimeType: 'image/gif', buffer: await taken.avif().toBuffer() },
    { name: 'moving.gif', mimeType: 'image/gif', buffer: await scene.gif().toBuffer() },
  ];
  // The camera's name has to be in the files beforehand, or its absence after the upload would
  // prove nothing. The moving picture is left out because it was made without this data.
  for (const { buffer } of files.slice(0, 3)) expect(buffer.includes('Phone of mine')).toBe(true);

  const chooser = page.waitForEvent('filechooser');
  await page.getByRole('button', { name: '评论' }).click();
  await (await chooser).setFiles(files);
  await expect(page.getByRole('img', { name: '已上传' })).toHaveCount(files.length);
  const types: (string | undefined)[] = [];
  for (const address of objects) {
    const stored = await page.request.get(address);
    expect((await stored.body()).includes('Phone of mine')).toBe(false);
    types.push(stored.headers()['content-type']);
  }
  // The PNG and the AVIF file both arrive as JPEG, although the latter claims to be a GIF, and the
  // real GIF stays one. The list is sorted because uploads may start in any order.
  expect(types.sort()).toEqual(['image/gif', 'image/jpeg', 'image/jpeg', 'image/jpeg']);
});

test.describe('with a storage that fails', () => {
  test.use({ expectedErrors: /status of 401/ });

  test('failed files are kept and retried, and the form can’t be sent before', async ({ page }) => {
    // The clock is installed before the page loads, so that the timers of the upload run on it.
    await page.clock.install();
    await openAttachments(page);
    const send = page.getByRole('button', { name: '发布' });
    await expect(send).toBeEnabled();

    await misbehave(page, { method: 'upload', status: 401 });
    await pick(page, await recordVideo(page, 64, 48));
    await expect(page.getByText('上传失败')).toBeVisible();
    await expect(send).toBeDisabled();

    await misbehave(page, { method: 'upload', status: 0, delay: 5000 });
    await page.getByRole('button', { name: '重试' }).click();
    // Everything is sent but no answer has come, so the file isn't finished and the form stays
    // locked.
    await expect(page.getByText('上传中 100%')).toBeVisible();
    await expect(send).toBeDisabled();
    // Sixty-one seconds pass on the page's clock at once, enough for the app to give up on the
    // silent upload.
    await page.clock.fastForward('01:01');
    await expect(page.getByText('上传失败')).toBeVisible();

    await misbehave(page, null);
    await page.getByRole('button', { name: '重试' }).click();
    await expect(page.getByText('已上传')).toHaveCount(2);
    await expect(send).toBeEnabled();
  });
});
