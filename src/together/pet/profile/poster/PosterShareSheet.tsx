import { Aperture, Download, MessageCircle } from 'lucide-react';
import type { ReactNode } from 'react';
import { saveImageToGallery } from '#/platform/album/album';
import { addLocalFile, releaseLocalFile } from '#/platform/media/localFiles';
import type { WeChatScene } from '#/platform/wechat/weChatRequest';
import { IconLabelButton } from '#/widgets/controls/IconLabelButton';
import { useAnswer } from '#/widgets/dialog/useAnswer';
import { pushSheet, Sheet } from '#/widgets/sheet/Sheet';
import { showTextToast } from '#/widgets/toast/toasts';
import { shareImageToWeChat } from '#/widgets/wechat/weChat';
import styles from './posterShareSheet.module.css';

type Way = WeChatScene | 'album';

const ways: { way: Way; name: string; icon: ReactNode }[] = [
  { way: 'chat', name: '微信', icon: <MessageCircle aria-hidden /> },
  { way: 'timeline', name: '朋友圈', icon: <Aperture aria-hidden /> },
  { way: 'album', name: '保存海报', icon: <Download aria-hidden /> },
];

/** Shows the poster, and sends it to WeChat or among the phone's pictures. */
export async function showPosterShareSheet(poster: File): Promise<void> {
  const url = addLocalFile(poster);
  const way = await pushSheet<Way>(<PosterShareSheet url={url} />);
  releaseLocalFile(url);
  if (way === 'album') await save(poster);
  else if (way) await shareImageToWeChat(poster, way);
}

function PosterShareSheet({ url }: { url: string }) {
  const answer = useAnswer<Way>();
  return (
    <Sheet name="分享幻兽" background="transparent">
      <img className={styles.poster} src={url} alt="幻兽海报" />
      <div className={styles.sheet}>
        <h2>分享幻兽</h2>
        <div className={styles.ways}>
          {ways.map(({ way, name, icon }) => (
            <IconLabelButton
              key={way}
              className={styles.way}
              icon={<span className={styles.icon}>{icon}</span>}
              label={name}
              onClick={() => answer(way)}
            />
          ))}
        </div>
        <button type="button" className={styles.cancel} onClick={() => answer()}>
          取消
        </button>
      </div>
    </Sheet>
  );
}

async function save(poster: File): Promise<void> {
  try {
    if (await saveImageToGallery(poster)) showTextToast('保存成功');
  } catch (error) {
    console.warn('the poster was not saved:', error);
    showTextToast('没有保存成功，请稍后再试');
  }
}
