import { type ReactNode, useRef } from 'react';
import { navigation } from '#/navigation/navigator';
import { useLeavePage } from '#/navigation/pageHooks';
import { useKeyboardRoom } from '#/platform/keyboard/keyboardInset';
import styles from './sheet.module.css';
import { useDragToClose } from './useDragToClose';

interface SheetProps {
  children: ReactNode;
  /** What the sheet asks, for those who can't see it. */
  name?: string;
  /** The id of the title, where the sheet shows one. */
  titleId?: string;
  background?: string;
  /** Rounds the lower corners too, and leaves out the space above the content. */
  isCard?: boolean;
  /** No slip of the finger closes it, and what is written in it isn't lost. */
  staysOpen?: boolean;
}

/** Opens a `<Sheet>`. It closes with `undefined` by a drag down, a tap beside it or system back. */
export function pushSheet<Result>(
  sheet: ReactNode,
  barrier = 'var(--color-barrier)',
): Promise<Result | undefined> {
  return navigation.pushOverlay<Result>(sheet, { barrier, motion: 'sheet' });
}

/** Slides up from the lower end of the screen and stands above the keyboard. */
export function Sheet({
  children,
  name,
  titleId,
  background,
  isCard,
  staysOpen = false,
}: SheetProps) {
  const sheet = useRef<HTMLDivElement>(null);
  useKeyboardRoom(sheet);
  useDragToClose(sheet, useLeavePage(), !staysOpen);
  return (
    <div className={styles.stage}>
      <div
        ref={sheet}
        className={styles.sheet}
        role="dialog"
        aria-modal="true"
        aria-label={name}
        aria-labelledby={titleId}
        data-card={isCard || undefined}
        style={{ background }}
      >
        {children}
      </div>
    </div>
  );
}
