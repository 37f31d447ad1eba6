import { useEffect, useRef } from 'react';
import { LoadingView } from '../stateViews/LoadingView';
import { useRetryOnline } from '../stateViews/useRetryOnline';
import styles from './list.module.css';
import { findScroller } from './scroller';

interface LoadMoreRowProps {
  /** What the list shows so far; every outcome of a load is a new object. */
  page: { loadFailed: boolean; loadingMore: boolean };
  onLoad: () => unknown;
}

/** Ends a list that has more to come: asks for it a screen ahead, or offers to try again. */
export function LoadMoreRow({ page, onLoad }: LoadMoreRowProps) {
  const row = useRef<HTMLDivElement>(null);
  useRetryOnline(page.loadFailed ? onLoad : undefined);

  useEffect(() => {
    if (page.loadFailed || page.loadingMore || !row.current) return;
    const observer = new IntersectionObserver(
      (entries) => {
        if (entries.some(({ isIntersecting }) => isIntersecting)) onLoad();
      },
      { root: findScroller(row.current), rootMargin: '100% 0px' },
    );
    observer.observe(row.current);
    return () => observer.disconnect();
  }, [page, onLoad]);

  return (
    <div ref={row} className={styles.more}>
      {page.loadFailed ? (
        <button type="button" className={styles.retry} onClick={onLoad}>
          加载失败，点击重试
        </button>
      ) : (
        // An animation that runs below the edge of the screen keeps the phone drawing, too.
        page.loadingMore && <LoadingView />
      )}
    </div>
  );
}
