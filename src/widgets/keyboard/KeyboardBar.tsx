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
  /** The bar: mostly a field, and buttons that open panels. */
  children: ReactNode;
  /** Stands below the bar in the keyboard's place, as high as the keyboard. */
  panel?: ReactNode;
  /** For a panel with a height of its own. */
  panelHeight?: number;
  /** The person goes back, or begins to type. */
  onClosePanel: () => void;
}

/** What covers less is a browser's own bar. */
const lowestKeyboard = 120;
const usualHeight = 250;
/** Keyboards come up in pieces. */
const settlingMs = 200;
/** Where no keyboard has come by then, the person types on a real one. */
const longestWaitMs = 700;

const textFields = 'input, textarea, [contenteditable]';

/** What stays below the bar until the keyboard covers it. */
interface HeldPlace {
  height: string;
  panel: ReactNode;
}

/**
 * Stands at the lower end of a page, below what scrolls, and on the keyboard while there is one. The
 * keyboard and a panel change places without moving the bar.
 */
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
    const timer = setTimeout(letGo, isKeyboardOpen ? 0 : longestWaitMs);
    return () => clearTimeout(timer);
  }, [held, isKeyboardOpen]);

  const ownHeight = `calc(${panelHeight ?? usualHeight}px + var(--safe-bottom))`;
  const keyboardHeight = knownHeight ? `${knownHeight}px` : undefined;
  const openHeight = panelHeight === undefined ? (keyboardHeight ?? ownHeight) : ownHeight;
  const shown = isPanelOpen ? { height: openHeight, panel } : held;

  /** Making room before the keyboard comes also keeps browsers from pushing the whole page up. */
  function makeRoom({ target }: FocusEvent) {
    if (!target.matches(textFields)) return;
    const height = keyboardHeight ?? (isPanelOpen && openHeight);
    if (height && matchMedia('(any-pointer: coarse)').matches) setHeld({ height, panel });
    if (isPanelOpen) onClosePanel();
  }

  return (
    <div className={styles.stand}>
      {/* biome-ignore lint/a11y/noStaticElementInteractions: it hears of the field in it */}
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

/** Whether the keyboard has come up. Its height is remembered for the panels. */
function useSettledKeyboard(): boolean {
  const height = useKeyboardHeight();
  const isOpen = height >= lowestKeyboard;

  useEffect(() => {
    loadKeyboardHeight();
  }, []);

  useEffect(() => {
    if (!isOpen) return;
    const timer = setTimeout(() => rememberKeyboardHeight(height), settlingMs);
    return () => clearTimeout(timer);
  }, [isOpen, height]);

  return isOpen;
}
