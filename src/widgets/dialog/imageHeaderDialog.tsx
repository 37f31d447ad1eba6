import type { ReactNode } from 'react';
import { navigation } from '#/navigation/navigator';
import closeUrl from '../assets/ic_close_trans.svg';
import nextUrl from '../assets/ic_next.svg';
import { IconButton } from '../controls/IconButton';
import { AppImage } from '../image/AppImage';
import type { ConfirmDialogButton } from './confirmDialog';
import styles from './dialog.module.css';
import { useAnswer } from './useAnswer';

interface ImageHeaderDialogOptions {
  /** Shown on top of the picture. */
  content?: ReactNode;
  /** The label of a button below the picture. Without it, a tap on the lower part of the picture answers `right`. */
  buttonLabel?: string;
  hasArrow?: boolean;
  hasTapZone?: boolean;
  /** Space beside the picture. */
  sideMargin?: number;
  closesOnBarrierTap?: boolean;
}

/**
 * Shows a picture that leads on to something. Resolves with undefined after a tap on the barrier or when the user goes
 * back.
 */
export function showImageHeaderDialog(
  imageUrl: string,
  { closesOnBarrierTap = false, ...options }: ImageHeaderDialogOptions = {},
): Promise<ConfirmDialogButton | undefined> {
  return navigation.pushOverlay<ConfirmDialogButton>(
    <ImageHeaderDialog imageUrl={imageUrl} {...options} />,
    { barrier: 'var(--color-barrier)', closesOnBarrierTap },
  );
}

function ImageHeaderDialog({
  imageUrl,
  content,
  buttonLabel,
  hasArrow = true,
  hasTapZone = true,
  sideMargin = 60,
}: ImageHeaderDialogOptions & { imageUrl: string }) {
  const answer = useAnswer();
  return (
    <div
      className={styles.popup}
      style={{ paddingInline: sideMargin }}
      role="dialog"
      aria-modal="true"
      aria-label={buttonLabel ?? '活动图片'}
    >
      <div className={styles.picture}>
        <AppImage src={imageUrl} className={styles.popupImage} height="auto" />
        {content && <div className={styles.popupContent}>{content}</div>}
        {!buttonLabel && hasTapZone && (
          <button
            type="button"
            className={styles.popupZone}
            aria-label="继续"
            onClick={() => answer('right')}
          />
        )}
      </div>
      {buttonLabel && (
        <div className={styles.popupBar}>
          <button type="button" className={styles.popupButton} onClick={() => answer('right')}>
            <span>{buttonLabel}</span>
            {hasArrow && <img src={nextUrl} width={36} height={36} alt="" />}
          </button>
        </div>
      )}
      <div className={styles.popupClose}>
        <IconButton src={closeUrl} name="关闭" size={32} onClick={() => answer('left')} />
      </div>
    </div>
  );
}
