import type { ReactNode } from 'react';
import { copyText } from '../toast/copyText';
import { isLastTapOfSeries } from './multiTap';

interface CopyOnMultiTapProps {
  children: ReactNode;
  text: string;
  /** Runs instead when there is no text to copy. */
  action?: () => void;
}

/** Copies a text, such as an id for the support, after six quick taps on the content. */
export function CopyOnMultiTap({ children, text, action }: CopyOnMultiTapProps) {
  async function countTap() {
    if (!isLastTapOfSeries(Date.now())) return;
    if (text) await copyText(text);
    else action?.();
  }

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: a hidden shortcut for the support, not a control
    // biome-ignore lint/a11y/useKeyWithClickEvents: as above
    <div style={{ display: 'contents' }} onClick={countTap}>
      {children}
    </div>
  );
}
