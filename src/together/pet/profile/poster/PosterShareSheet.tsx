/*
 * Shows a finished poster in a sheet and carries out the user's answer. The image in the sheet
 * needs a URL, while saving and sharing work on the file itself.
 */
import { saveImageToGallery } from '#/platform/album/album';
import { addLocalFile, releaseLocalFile } from '#/platform/media/localFiles';
import { useAnswer } from '#/widgets/dialog/useAnswer';
import { type ShareWay, ShareWays } from '#/widgets/poster/ShareWays';
import { pushSheet, Sheet } from '#/widgets/sheet/Sheet';
import { showTextToast } from '#/widgets/toast/toasts';
import { shareImageToWeChat } from '#/widgets/wechat/weChat';
import styles from './posterShareSheet.module.css';

/** Shows the poster with buttons to send it to WeChat or to save it to the album. */
export async function showPosterShareSheet(poster: File): Promise<void> {
  const url = addLocalFile(poster);
  const way = await pushSheet<ShareWay>(<PosterShareSheet url={url} />);
  // The URL lives as long as the sheet is waiting for an answer. It is released before the slower
  // work starts, which doesn't need it.
  releaseLocalFile(url);
  // Cancelling answers without a value, so neither branch runs.
  if (way === 'album') await save(poster);
  else if (way) await shareImageToWeChat(poster, way);
}

function PosterShareSheet({ url }: { url: string }) {
  const answer = useAnswer<ShareWay>();
  return (
    <Sheet name="分享幻兽" background="transparent">
      <img className={styles.poster} src={url} alt="幻兽海报" />
      <div className={styles.sheet}>
        <h2>分享幻兽</h2>
        <ShareWays saveText="保存海报" onChoose={answer} />
        <button type="button" className={styles.cancel} onClick={() => answer()}>
          取消
        </button>
      </div>
    </Sheet>
  );
}

/**
 * A failed save ends here with a toast, whereas an error from sharing reaches the caller of
 * showPosterShareSheet.
 */
async function save(poster: File): Promise<void> {
  try {
    // A false result shows no toast at all; just a thrown error counts as a failure.
    if (await saveImageToGallery(poster)) showTextToast('保存成功');
  } catch (error) {
    console.warn('the poster was not saved:', error);
    showTextToast('没有保存成功，请稍后重试');
  }
}
