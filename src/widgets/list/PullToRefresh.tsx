import { type ReactNode, type Ref, useEffect, useImperativeHandle, useRef, useState } from 'react';
import { LoadingAnimation } from '../stateViews/LoadingView';
import styles from './pullToRefresh.module.css';
import { armedDistance, RefreshIndicator, type RefreshIndicatorEvent } from './RefreshIndicator';
import { watchPulls } from './watchPulls';

interface PullToRefreshProps {
  /** `false` or a rejection means that the refresh failed. The page itself must show the error. */
  onRefresh: () => unknown;
  children: ReactNode;
  /** `trigger()` refreshes without a pull. */
  ref?: Ref<Pick<RefreshIndicator, 'trigger'>>;
}

/** Pull-to-refresh for content that scrolls inside. Its scrollers need `overscroll-behavior-y: none`. */
export function PullToRefresh({ onRefresh, children, ref }: PullToRefreshProps) {
  const container = useRef<HTMLDivElement>(null);
  const latestRefresh = useRef(onRefresh);
  const [indicator] = useState(() => new RefreshIndicator(() => latestRefresh.current()));

  useEffect(() => {
    latestRefresh.current = onRefresh;
  });
  useImperativeHandle(ref, () => indicator, [indicator]);
  useEffect(() => {
    const element = container.current as HTMLDivElement;
    const stopDrawing = indicator.subscribe((event) => draw(element, event));
    const stopWatching = watchPulls(element, indicator);
    return () => {
      stopWatching();
      stopDrawing();
    };
  }, [indicator]);

  return (
    <div ref={container} className={styles.container} data-mode="idle" data-scrolls>
      <div className={styles.header}>
        <LoadingAnimation />
      </div>
      <div className={styles.content}>{children}</div>
    </div>
  );
}

/** Writes to the DOM directly, so that a pull renders no component. */
function draw(container: HTMLElement, { mode, value }: RefreshIndicatorEvent): void {
  const [header, content] = container.children as unknown as [HTMLElement, HTMLElement];
  container.dataset.mode = mode ?? 'idle';
  container.ariaBusy = String(mode === 'refresh');
  const progress = Math.min(value / armedDistance, 1);
  content.style.transform = value ? `translateY(${value}px)` : '';
  header.style.transform = `translateY(${value / 2}px)`;
  header.style.opacity = String(progress);
  if (mode === 'drag') header.style.setProperty('--progress', String(progress));
}
