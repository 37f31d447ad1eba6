/*
 * Runs the scanner's view model without a page, with mocked permission, picker, reader, toasts and
 * navigation. Time is faked, so the tests step exactly around the one-second throttle and observe
 * the results through the mocked calls.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { addLocalFile } from '#/platform/media/localFiles';
import { newMediaItem } from '#/platform/media/mediaItem';
import { QrReader } from '#/platform/scanner/qrReader';
import { requestAppPermissions } from '#/widgets/permission/appPermissions';
import { showTextToast } from '#/widgets/toast/toasts';
import { pickMedia } from '#/widgets/upload/pickMedia';
import { openScanLoginConfirm } from '../routes';
import { ScanLoginViewModel } from './ScanLoginViewModel';

vi.mock('../routes');
vi.mock('#/platform/scanner/qrReader');
vi.mock('#/widgets/permission/appPermissions');
vi.mock('#/widgets/toast/toasts');
vi.mock('#/widgets/upload/pickMedia');

const loginCode = 'peltra://login?token=abc';
let model: ScanLoginViewModel;

beforeEach(() => {
  // Must precede the constructor, which reads `performance.now()` as the start of the first gap.
  vi.useFakeTimers();
  vi.mocked(requestAppPermissions).mockResolvedValue({ allGranted: true, statuses: new Map() });
  model = new ScanLoginViewModel();
});

afterEach(() => {
  vi.useRealTimers();
  // Drops the recorded calls, since the tests count calls exactly and share the module mocks.
  vi.clearAllMocks();
});

it('ignores codes in the first second, then accepts one with its whole text', () => {
  // Right on the limit: 1000 ms is not yet past the gap, so this code is dropped. One more
  // millisecond lets it through. The sighting 5000 ms later passes the throttle but equals the
  // last text, so nothing opens again.
  vi.advanceTimersByTime(1000);
  model.handleDetection(loginCode);
  expect(openScanLoginConfirm).not.toHaveBeenCalled();

  vi.advanceTimersByTime(1);
  model.handleDetection(loginCode);
  vi.advanceTimersByTime(5000);
  model.handleDetection(loginCode);
  expect(openScanLoginConfirm).toHaveBeenCalledExactlyOnceWith({ token: loginCode });
});

it('reports a wrong code once and accepts the next one', () => {
  // Steps of 1001 ms get each text past the throttle. The second one is silent because it repeats
  // the first; the third differs and opens the page.
  for (const text of ['https://example.com', 'https://example.com', loginCode]) {
    vi.advanceTimersByTime(1001);
    model.handleDetection(text);
  }
  expect(showTextToast).toHaveBeenCalledExactlyOnceWith('这不是登录Peltra的二维码');
  expect(openScanLoginConfirm).toHaveBeenCalledExactlyOnceWith({ token: loginCode });
});

it('accepts the same code again after a picture without a code', async () => {
  vi.advanceTimersByTime(1001);
  model.handleDetection(loginCode);
  const localUri = addLocalFile(new File([], 'cat.jpg'));
  vi.mocked(pickMedia).mockResolvedValue([newMediaItem('image', { localUri })]);
  // `undefined` stands for a picture in which no code was found.
  vi.mocked(QrReader.prototype.readPicture).mockResolvedValue(undefined);
  await model.pickPicture();
  // The picture has cleared the remembered text, so only the throttle has to be passed again
  // before the second opening.
  vi.advanceTimersByTime(1001);
  model.handleDetection(loginCode);
  expect(openScanLoginConfirm).toHaveBeenCalledTimes(2);
});

it('opens no picker without the camera permission', async () => {
  vi.mocked(requestAppPermissions).mockResolvedValue({ allGranted: false, statuses: new Map() });
  await model.pickPicture();
  expect(pickMedia).not.toHaveBeenCalled();
  expect(model.camera).toBe('refused');
});
