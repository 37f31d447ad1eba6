/*
 * Holds the camera state of the scanner and turns texts from the camera or from a picked picture
 * into a confirmation page or a toast. Both sources end in `takeCode`, but only the camera's texts
 * are throttled and compared with the last one.
 */
import { getLocalFile, releaseLocalFile } from '#/platform/media/localFiles';
import { QrReader } from '#/platform/scanner/qrReader';
import { requestAppPermissions } from '#/widgets/permission/appPermissions';
import { runActionWithErrorToast } from '#/widgets/toast/runActionWithErrorToast';
import { showTextToast } from '#/widgets/toast/toasts';
import { pickMedia } from '#/widgets/upload/pickMedia';
import { BaseViewModel } from '#/widgets/viewModel/BaseViewModel';
import { openScanLoginConfirm } from '../routes';
import { isLoginCode } from './loginCode';

/** Throttle: ignores codes right after the start, before the user has aimed, and right after another code. */
const detectionGapMs = 1000;

export class ScanLoginViewModel extends BaseViewModel {
  /**
   * `off` lasts until the permission request is answered. After `broken` or `refused`, another
   * `openCamera` can bring it back to `on`.
   */
  camera: 'off' | 'on' | 'refused' | 'broken' = 'off';
  private lastAcceptedMs = performance.now();
  private lastText = '';

  override onStart(): void {
    this.openCamera();
  }

  readonly openCamera = async (): Promise<boolean> => {
    const { allGranted } = await requestAppPermissions(['camera']);
    this.setCamera(allGranted ? 'on' : 'refused');
    return allGranted;
  };

  readonly reportBrokenCamera = () => this.setCamera('broken');

  readonly handleDetection = (text: string) => {
    const now = performance.now();
    // A gap of exactly 1000 ms is still too short; 1001 ms is enough.
    if (now - this.lastAcceptedMs <= detectionGapMs) return;
    this.lastAcceptedMs = now;
    if (text !== this.lastText) this.takeCode(text);
  };

  readonly pickPicture = async () => {
    // The camera permission is needed for pictures as well: a refusal ends here, before the picker
    // opens.
    if (!(await this.openCamera())) return;
    const [picture] = await pickMedia('gallery', 1, 'image');
    if (picture) await runActionWithErrorToast(() => this.readPicture(picture.localUri));
  };

  private async readPicture(uri: string): Promise<void> {
    const reader = new QrReader();
    // The reader and the local file are released after a failure too, before the error reaches the
    // toast.
    const text = await reader.readPicture(getLocalFile(uri)).finally(() => {
      reader.dispose();
      releaseLocalFile(uri);
    });
    // The page may have closed during the reading, and a late result must not navigate or show a
    // toast.
    if (this.isDisposed) return;
    if (text) {
      this.takeCode(text);
    } else {
      // Forgetting the last text lets the camera take the same code once more.
      this.lastText = '';
      showTextToast('图片里没有找到二维码');
    }
  }

  /** Remembers the text, since the camera goes on seeing the same code. */
  private takeCode(text: string): void {
    this.lastText = text;
    if (isLoginCode(text)) openScanLoginConfirm({ token: text });
    else showTextToast('这不是登录Peltra的二维码');
  }

  private setCamera(camera: typeof this.camera): void {
    this.camera = camera;
    this.notify();
  }
}
