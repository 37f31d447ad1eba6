/*
 * Lays out a modal dialog from its props alone: a picture, a note placed over it, and a heading
 * with a button. It holds no state; the two callbacks carry every decision back to the caller.
 */
import type { ReactNode } from 'react';
import closeUrl from '#/widgets/assets/ic_close_trans.svg';
import { IconButton } from '#/widgets/controls/IconButton';
import { PillButton } from '#/widgets/controls/PillButton';
import styles from './pictureDialog.module.css';

interface PictureDialogProps {
  /**
   * `width` also sets the width of the dialog, so both follow the picture that the caller passes.
   */
  picture: { url: string; width: number; height: number };
  /** Shown over the picture, `noteTop` pixels below its top edge. */
  note: ReactNode;
  noteTop: number;
  /**
   * Serves as the visible heading and as the dialog's accessible name; the picture itself has an
   * empty `alt`.
   */
  title: string;
  buttonText: string;
  buttonWidth: number;
  /**
   * Neither callback is followed by a step that closes the dialog here, so the caller has to do
   * that in both.
   */
  onAccept: () => unknown;
  onClose: () => unknown;
}

/** An offer to a club: a picture with a text and a button. */
export function PictureDialog(props: PictureDialogProps) {
  const { picture, note, noteTop, title, buttonText, buttonWidth, onAccept, onClose } = props;
  const { url, width, height } = picture;
  return (
    <div className={styles.stage}>
      <div
        className={styles.dialog}
        role="dialog"
        aria-modal="true"
        aria-label={title}
        style={{ width }}
      >
        <img src={url} width={width} height={height} alt="" />
        <p className={styles.note} style={{ top: noteTop }}>
          {note}
        </p>
        <div className={styles.offer} style={{ width: buttonWidth }}>
          <h2>{title}</h2>
          <PillButton size="medium" className={styles.button} onClick={onAccept}>
            {buttonText}
          </PillButton>
        </div>
        <div className={styles.close}>
          <IconButton src={closeUrl} name="关闭" size={32} onClick={onClose} />
        </div>
      </div>
    </div>
  );
}
