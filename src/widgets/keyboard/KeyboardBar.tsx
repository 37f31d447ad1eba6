import { type FocusEvent, type ReactNode, useEffect, useLayoutEffect, useState } from 'react';
import { useBackGuard } from '#/navigation/pageHooks';
import { useKeyboardHeight, useKeyboardInset } from '#/platform/keyboard/keyboardInset';
import { useValue } from '../viewModel/hooks';
import styles from './keyboardBar.module.css';
import {
  knownKeyboardHeight,
  loadKeyboardHeight,
  rememberKeyboardHeight,
} from './knownKeyboardHeight';

interface KeyboardBarProps {
  /** The bar itself: usually a text field and buttons that open panels. */
  children: ReactNode;
  /** Shown below the bar instead of the keyboard, at the same height. */
  panel?: ReactNode;
  /** For a panel with its own height. */
  panelHeight?: number;
  /** Called on back and when a text field gets the focus. */
  onClosePanel: () => void;
}

/** Anything lower is a bar of the browser, not a keyboard. */
const minKeyboardHeight = 120;
const defaultHeight = 250;
/** A keyboard changes its height several times while it opens. */
const settleMs = 200;
/** If no keyboard has opened by then, there is a hardware keyboard. */
const keyboardTimeoutMs = 700;

const textFields = 'input, textarea, [contenteditable]';

/** Keeps the space below the bar until the keyboard covers it. */
interface HeldPlace {
  height: string;
  panel: ReactNode;
}

/** A bar at the bottom of a page. It doesn't move when the keyboard and a panel below it replace each other. */
export function KeyboardBar({ children, panel, panelHeight, onClosePanel }: KeyboardBarProps) {
  const isPanelOpen = Boolean(panel);
  const inset = useKeyboardInset();
  const isKeyboardOpen = useSettledKeyboard();
  const knownHeight = useValue(knownKeyboardHeight);
  const [held, setHeld] = useState<HeldPlace>();

  useBackGuard(onClosePanel, isPanelOpen, { isForSystemBack: true });

  useLayoutEffect(() => {
    const { activeElement } = document;
    if (isPanelOpen && activeElement?.matches(textFields)) (activeElement as HTMLElement).blur();
  }, [isPanelOpen]);

  useEffect(() => {
    if (!held) return;
    const letGo = () => setHeld(undefined);
    const timer = setTimeout(letGo, isKeyboardOpen ? 0 : keyboardTimeoutMs);
    return () => clearTimeout(timer);
  }, [held, isKeyboardOpen]);

  const ownHeight = `calc(${panelHeight ?? defaultHeight}px + var(--safe-bottom))`;
  const keyboardHeight = knownHeight ? `${knownHeight}px` : undefined;
  const openHeight = panelHeight === undefined ? (keyboardHeight ?? ownHeight) : ownHeight;
  const shown = isPanelOpen ? { height: openHeight, panel } : held;

  /** Reserves the space before the keyboard opens. This also stops browsers from scrolling the whole page up. */
  function makeRoom({ target }: FocusEvent) {
    if (!target.matches(textFields)) return;
    const height = keyboardHeight ?? (isPanelOpen && openHeight);
    if (height && matchMedia('(any-pointer: coarse)').matches) setHeld({ height, panel });
    if (isPanelOpen) onClosePanel();
  }

  return (
    <div className={styles.stand}>
      {/* biome-ignore lint/a11y/noStaticElementInteractions: handles the focus events of the field inside */}
      <div className={styles.bar} onFocus={makeRoom}>
        {children}
      </div>
      <div
        className={styles.place}
        style={{ '--place': `max(${inset}px, ${shown?.height ?? 'var(--safe-bottom)'})` }}
      >
        {shown?.panel && (
          <div style={{ height: shown.height }} inert={!isPanelOpen}>
            {shown.panel}
          </div>
        )}
      </div>
    </div>
  );
}

/** True while the keyboard is open. Stores its height for the panels. */
function useSettledKeyboard(): boolean {
  const height = useKeyboardHeight();
  const isOpen = height >= minKeyboardHeight;

  useEffect(() => {
    loadKeyboardHeight();
  }, []);

  useEffect(() => {
    if (!isOpen) return;
    const timer = setTimeout(() => rememberKeyboardHeight(height), settleMs);
    return () => clearTimeout(timer);
  }, [isOpen, height]);

  return isOpen;
}
