/*
 * Lays the scanner's controls over a live camera picture and shows whichever state the view model
 * reports. Codes and camera failures flow from the preview into the model, which decides what to
 * do with them. The buttons call the model too, to ask for the camera again or to read a picture
 * from the album.
 */
import { Images } from 'lucide-react';
import { usePageVisibility } from '#/navigation/pageHooks';
import { PageAppBar } from '#/widgets/controls/PageAppBar';
import { PillButton } from '#/widgets/controls/PillButton';
import { useBusyAction } from '#/widgets/controls/useBusyAction';
import { usePageViewModel } from '#/widgets/viewModel/hooks';
import { CameraPreview } from './CameraPreview';
import { ScanFrame } from './ScanFrame';
import { ScanLoginViewModel } from './ScanLoginViewModel';
import styles from './scan.module.css';

export default function ScanLoginPage() {
  const model = usePageViewModel(() => new ScanLoginViewModel());
  const isVisible = usePageVisibility();
  const [pickPicture, isPicking] = useBusyAction(model.pickPicture);
  const isOn = model.camera === 'on';

  // The preview is mounted only while the camera is granted and the page is visible, so covering
  // the page ends the scan. Its handlers are fields of the model and keep their identity between
  // renders; inline functions here would restart the camera on each render, since the effect in
  // `CameraPreview` depends on them.
  return (
    <div className={styles.scanPage}>
      {isOn && isVisible && (
        <CameraPreview onCode={model.handleDetection} onFail={model.reportBrokenCamera} />
      )}
      <div className={styles.window}>
        <ScanFrame />
        {model.camera === 'refused' && (
          <Notice text="没有相机权限，还不能扫码" action="开启相机" onAction={model.openCamera} />
        )}
        {model.camera === 'broken' && (
          <Notice
            text={'没有可用的相机\n可以从相册选择二维码'}
            action="重试"
            onAction={model.openCamera}
          />
        )}
      </div>
      {isOn && <p className={styles.hint}>请将二维码对准扫码框中心</p>}
      {isOn && <div className={styles.scanLine} />}
      <PageAppBar className={styles.bar} title="扫描二维码" />
      <button type="button" className={styles.album} aria-busy={isPicking} onClick={pickPicture}>
        <Images size={24} aria-hidden />
        从相册选择
      </button>
    </div>
  );
}

interface NoticeProps {
  text: string;
  action: string;
  /**
   * Returns `unknown` so that an async function such as `openCamera` fits without a wrapper.
   */
  onAction: () => unknown;
}

function Notice({ text, action, onAction }: NoticeProps) {
  return (
    <div className={styles.notice}>
      <p>{text}</p>
      <PillButton size="small" onClick={onAction}>
        {action}
      </PillButton>
    </div>
  );
}
