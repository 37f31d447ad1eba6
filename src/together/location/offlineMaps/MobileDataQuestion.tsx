/*
 * Asks whether an offline map may be downloaded over mobile data, and hands the choice back to
 * whoever opened the dialog.
 */
import closeUrl from '#/widgets/assets/ic_close_trans.svg';
import { IconButton } from '#/widgets/controls/IconButton';
import { PillButton } from '#/widgets/controls/PillButton';
import { useAnswer } from '#/widgets/dialog/useAnswer';
import { DownloadPermission } from '../shared/offlineMaps/downloadPermission';
import tipUrl from './assets/offline_map_download_tip.svg';
import styles from './mobileDataQuestion.module.css';

/**
 * Nothing is stored here, so remembering `always` is up to the caller. The close button answers
 * without a value, which is undefined and not `DownloadPermission.none`, so it looks the same as
 * going back.
 */
export default function MobileDataQuestion() {
  const answer = useAnswer<DownloadPermission>();
  return (
    <div className={styles.stage} role="dialog" aria-modal="true" aria-labelledby="traffic">
      <img src={tipUrl} width={136} height={76} alt="" />
      <div className={styles.card}>
        <h2 id="traffic">流量提醒</h2>
        <p>即将下载该路线的离线地图，当前处于非wifi环境，是否允许使用流量下载？</p>
        <PillButton size="medium" onClick={() => answer(DownloadPermission.always)}>
          总是允许
        </PillButton>
        <PillButton size="medium" tone="plain" onClick={() => answer(DownloadPermission.once)}>
          允许一次
        </PillButton>
      </div>
      <IconButton src={closeUrl} name="关闭" size={32} onClick={() => answer()} />
    </div>
  );
}
