import { useState } from 'react';
import type { UploadResult, UploadScenario } from '#/data/upload/uploadFileToStorage';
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
import { uploadPickedPictures } from '#/widgets/upload/uploadPickedPictures';
import { usePageViewModel } from '#/widgets/viewModel/hooks';
import styles from './gallery.module.css';
import { pictures } from './samples';
import { logInToSandbox } from './sandboxSession';

const maxEntries = 7;

class AttachmentsModel extends MediaUploadListModel {
  constructor() {
    super('post', [
      { item: newMediaItem('image', { remoteUrl: pictures.wide }), objectId: 'lake' },
    ]);
  }

  override async onStart(): Promise<void> {
    await logInToSandbox();
    const noPicture = addLocalFile(new File(['?'], 'broken.jpg', { type: 'image/jpeg' }));
    this.addPickedMedia([newMediaItem('image', { localUri: noPicture })]);
  }
}

function describeStatus({ status, progress, failure }: MediaUploadEntry): string {
  if (status === 'uploading') return `上传中 ${Math.round(progress * 100)}%`;
  return status === 'success' ? '已上传' : `上传失败：${failure?.text}`;
}

function Attachments() {
  const model = usePageViewModel(() => new AttachmentsModel());
  const pick = async (source: MediaPickSource) =>
    model.addPickedMedia(
      await pickMedia(source, maxEntries - model.entries.length, 'imageAndVideo'),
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
          {entry.failure?.canRetry && (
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

const purposes: Record<string, UploadScenario> = {
  头像: 'avatar',
  评论: 'comment',
  俱乐部相册: 'club_album',
  路线照片: 'route_media',
  问卷: 'questionnaire',
  身份证: 'verify_id_card',
  营业执照: 'verify_license',
};

function Pictures() {
  const [uploads, setUploads] = useState<readonly UploadResult[]>([]);
  const pick = async (scenario: UploadScenario) => {
    await logInToSandbox();
    const { signal } = new AbortController();
    const isSingle = scenario === 'avatar' || scenario.startsWith('verify');
    const options = isSingle ? {} : { source: 'gallery' as const, maxCount: 9 };
    setUploads(await uploadPickedPictures(scenario, { signal, ...options }));
  };
  return (
    <>
      <div className={styles.row}>
        {Object.entries(purposes).map(([name, scenario]) => (
          <PillButton key={name} size="small" tone="plain" onClick={() => pick(scenario)}>
            {name}
          </PillButton>
        ))}
      </div>
      <div className={styles.row}>
        {uploads.map(({ objectId, remoteUrl }) => (
          <AppImage key={objectId} src={remoteUrl} alt="已上传" width={72} height={72} radius={8} />
        ))}
      </div>
    </>
  );
}

export const examples = {
  'MediaUploadListModel, uploading to the sandbox': <Attachments />,
  'uploadPickedPictures: one, or up to nine, for every purpose': <Pictures />,
};
