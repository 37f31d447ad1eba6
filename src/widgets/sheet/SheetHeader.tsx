/*
 * Lays out the top of a sheet in three slots and supplies a close button that can fill one. The
 * heading carries the id that a surrounding `Sheet` can take as its `titleId`, so the visible
 * title names the dialog.
 */
import type { ReactNode } from 'react';
import { useLeavePage } from '#/navigation/pageHooks';
import closeUrl from '../assets/ic_close.svg';
import { IconButton } from '../controls/IconButton';
import styles from './sheet.module.css';

interface SheetHeaderProps {
  title?: ReactNode;
  titleId?: string;
  leading?: ReactNode;
  trailing?: ReactNode;
  height?: number;
}

/** A centred title with room for a button on either side. */
export function SheetHeader({ title, titleId, leading, trailing, height = 56 }: SheetHeaderProps) {
  // Both side divs are rendered even when empty, so the title stays the middle child.
  return (
    <header className={styles.header} style={{ minHeight: height }}>
      <div>{leading}</div>
      {title && (
        <h2 id={titleId} className={styles.title}>
          {title}
        </h2>
      )}
      <div>{trailing}</div>
    </header>
  );
}

/** Closes the sheet without a result. */
export function SheetCloseButton() {
  const leavePage = useLeavePage();
  return (
    <div className={styles.close}>
      <IconButton src={closeUrl} name="关闭" onClick={leavePage} />
    </div>
  );
}
