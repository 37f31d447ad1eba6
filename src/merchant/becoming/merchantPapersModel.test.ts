/*
 * Checks the draft form model for picked photos, failed uploads and restored texts. The picker,
 * the upload and the preview are replaced by mocks, while the drafts go to an in-memory IndexedDB.
 * Each mocked upload lands in a shared list and stays open until a test settles it by hand, so a
 * test can decide the order in which uploads end. The list is emptied before each test.
 */
import 'fake-indexeddb/auto';
import { beforeEach, expect, it, vi } from 'vitest';
import { AppException } from '#/data/errors';
import { userKeyValueCache } from '#/data/stores/keyValueCache';
import { forgetPlainDrafts } from '#/data/stores/PersonalDraft';
import { addLocalFile } from '#/platform/media/localFiles';
import { newMediaItem } from '#/platform/media/mediaItem';
import { getToastState } from '#/widgets/toast/toasts';
import { MerchantPapersModel } from './MerchantPapersModel';

interface Upload {
  file: File;
  signal: AbortSignal;
  succeed: (result: { objectId: string }) => void;
  fail: (error: Error) => void;
}

let uploads: Upload[];
/**
 * The name of the file that the mocked picker returns next. The mocked preview repeats it, which
 * shows whose photo the model holds.
 */
let nextFile = '';

// Vitest hoists these mocks above the imports, so the shared variables may be read only inside the
// mocked functions, when they are called.
vi.mock('#/widgets/upload/pickMedia', () => ({
  pickMedia: async () => [
    newMediaItem('image', { localUri: addLocalFile(new File([], nextFile)) }),
  ],
}));
vi.mock('#/widgets/upload/uploadMedia', () => ({
  uploadImageFile: (file: File, _: string, { signal }: { signal: AbortSignal }) =>
    new Promise((succeed, fail) => {
      // An aborted upload rejects at once. A later succeed has no effect, since a promise settles
      // only once.
      signal.addEventListener('abort', () => fail(signal.reason));
      uploads.push({ file, signal, succeed, fail });
    }),
}));
vi.mock('./drawPreview', () => ({ drawPreview: async ({ name }: File) => `preview of ${name}` }));

beforeEach(async () => {
  uploads = [];
  await userKeyValueCache.openKeyValueBox('u1');
  forgetPlainDrafts();
});

/**
 * Starts a pick and waits until its upload has been registered. The promise is returned inside an
 * object: returned bare, it would be awaited here, before the test could settle the upload.
 */
async function pick(model: MerchantPapersModel, name: string) {
  nextFile = name;
  const count = uploads.length;
  const done = model.pickPhoto('portrait', 'gallery');
  await vi.waitUntil(() => uploads.length > count);
  return { done, upload: uploads[count] as Upload };
}

it('keeps the newer of two photos, whichever upload ends first', async () => {
  const model = new MerchantPapersModel('personal');
  const first = await pick(model, 'first');
  const second = await pick(model, 'second');
  second.upload.succeed({ objectId: 'second' });
  first.upload.succeed({ objectId: 'first' });
  await Promise.all([first.done, second.done]);
  expect(model.papers.photos.portrait).toEqual({
    objectId: 'second',
    preview: 'preview of second',
  });
});

it('shows the old photo again and a reason when the upload of a new one fails', async () => {
  const model = new MerchantPapersModel('personal');
  const good = await pick(model, 'good');
  good.upload.succeed({ objectId: 'good' });
  await good.done;
  const bad = await pick(model, 'bad');
  expect(model.showPhoto('portrait')).toMatchObject({ isUploading: true });
  bad.upload.fail(new AppException('网络连接失败'));
  await bad.done;
  expect(model.showPhoto('portrait')).toEqual({ src: 'preview of good', isUploading: false });
  expect(getToastState().toast?.text).toContain('网络连接失败');
});

it('restores the draft until the user deletes it or logs out', async () => {
  const model = new MerchantPapersModel('company');
  model.enterText('payeeName', '山野户外');
  const reopen = async () => {
    const next = new MerchantPapersModel('company');
    await next.restore();
    return next.papers.texts.payeeName;
  };
  // Typing returns before the draft can be read back, so a fresh model is opened again and again
  // until the text appears.
  await expect.poll(reopen).toBe('山野户外');
  await model.forget();
  expect(await reopen()).toBeUndefined();

  model.enterText('payeeName', '山野户外');
  await expect.poll(reopen).toBe('山野户外');
  forgetPlainDrafts();
  await expect.poll(reopen).toBeUndefined();
});
