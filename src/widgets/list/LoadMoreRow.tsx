import { useEffect, useRef } from 'react';
import { LoadingView } from '../stateViews/LoadingView';
import { useRetryOnline } from '../stateViews/useRetryOnline';
import styles from './list.module.css';
import { findScroller } from './scroller';

interface LoadMoreRowProps {
  /** The shown page. Every outcome of a load must be a new object. */
  page: { loadFailed: boolean; loadingMore: boolean };
  onLoad: () => unknown;
}

/** The last row of an unfinished list. Loads the next page one screen ahead, or offers a retry. */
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
        // Shown only while loading: an animation keeps the phone drawing even when it is off screen.
        page.loadingMore && <LoadingView />
      )}
    </div>
  );
}
