import { addLocalFile } from '#/platform/media/localFiles';
import {
  getMediaDisplaySource,
  getMediaDisplayThumb,
  newMediaItem,
} from '#/platform/media/mediaItem';
import { PillButton } from '#/widgets/controls/PillButton';
import { AppImage } from '#/widgets/image/AppImage';
import { showTextToast } from '#/widgets/toast/toasts';
import { type MediaUploadEntry, MediaUploadListModel } from '#/widgets/upload/MediaUploadListModel';
import { type MediaPickSource, pickMedia } from '#/widgets/upload/pickMedia';
import { usePageViewModel } from '#/widgets/viewModel/hooks';
import styles from './gallery.module.css';
import { pictures } from './samples';
import { logInToSandbox } from './sandboxSession';

const mostEntries = 7;

class AttachmentsModel extends MediaUploadListModel {
  constructor() {
    super([{ item: newMediaItem('image', { remoteUrl: pictures.wide }), objectId: 'lake' }]);
  }

  override async onStart(): Promise<void> {
    await logInToSandbox();
    const noPicture = addLocalFile(new File(['?'], 'broken.jpg', { type: 'image/jpeg' }));
    this.addPickedMedia([newMediaItem('image', { localUri: noPicture })]);
  }
}

function describeStatus({ status, progress }: MediaUploadEntry): string {
  if (status === 'uploading') return `上传中 ${Math.round(progress * 100)}%`;
  return status === 'success' ? '已上传' : '上传失败';
}

function Attachments() {
  const model = usePageViewModel(() => new AttachmentsModel());
  const pick = async (source: MediaPickSource) =>
    model.addPickedMedia(
      await pickMedia(source, mostEntries - model.entries.length, 'imageAndVideo'),
    );
  return (
    <>
      {model.entries.map((entry, index) => (
        <div key={entry.id} className={styles.row}>
          <AppImage
            src={getMediaDisplayThumb(entry.item) || getMediaDisplaySource(entry.item)}
            width={72}
            height={72}
            radius={8}
          />
          {describeStatus(entry)}
          {entry.status === 'failed' && (
            <PillButton size="small" onClick={() => model.uploadMediaEntry(entry)}>
              重试
            </PillButton>
          )}
          {index > 0 && (
            <PillButton
              size="small"
              tone="plain"
              onClick={() => model.moveUploadEntry(index, index - 1)}
            >
              前移
            </PillButton>
          )}
          <PillButton size="small" tone="plain" onClick={() => model.removeUploadEntry(entry)}>
            删除
          </PillButton>
        </div>
      ))}
      <div className={styles.row}>
        <PillButton size="small" tone="dark" onClick={() => pick('gallery')}>
          从相册选择
        </PillButton>
        <PillButton size="small" tone="dark" onClick={() => pick('camera')}>
          拍照
        </PillButton>
        <PillButton
          size="small"
          disabled={!model.isComplete}
          onClick={() => showTextToast('可以发布了')}
        >
          发布
        </PillButton>
      </div>
    </>
  );
}

export const examples = {
  'MediaUploadListModel, uploading to the sandbox': <Attachments />,
};
