import { type ReactNode, useRef } from 'react';
import { navigation } from '#/navigation/navigator';
import { useLeavePage } from '#/navigation/pageHooks';
import { useKeyboardRoom } from '#/platform/keyboard/keyboardInset';
import styles from './sheet.module.css';
import { useDragToClose } from './useDragToClose';

interface SheetProps {
  children: ReactNode;
  /** The accessible name, if there is no visible title. */
  name?: string;
  /** The id of the visible title. */
  titleId?: string;
  background?: string;
  /** Rounds the lower corners too, and removes the space above the content. */
  isCard?: boolean;
  /** Disables closing by a drag down, so that written text isn't lost by accident. */
  staysOpen?: boolean;
}

/** Opens a `<Sheet>`. Resolves with undefined after a drag down, a tap beside the sheet or system back. */
export function pushSheet<Result>(
  sheet: ReactNode,
  barrier = 'var(--color-barrier)',
): Promise<Result | undefined> {
  return navigation.pushOverlay<Result>(sheet, { barrier, motion: 'sheet' });
}

/** A sheet at the bottom of the screen, above the keyboard. */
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
