import {
  type KeyboardEvent,
  type MouseEvent,
  memo,
  useEffect,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
} from 'react';
import { releaseFirstFrame } from './firstFrame';
import { isTranslucent, navigation, type Page } from './navigator';
import { PageBoundary } from './PageBoundary';
import { PageErrorView } from './PageErrorView';
import { PageContext } from './pageHooks';
import { usePageComponent } from './pageLoader';
import styles from './pageStack.module.css';
import type { AnyRouteDef } from './routeDef';

type Motion = 'entering' | 'leaving';

interface PageFrameProps {
  page: Page;
  isTop: boolean;
  isVisible: boolean;
  /** Beneath another page, though still seen while that one is on its way. */
  isCovered: boolean;
  motion: Motion | undefined;
  onMotionEnd: () => void;
}

/** A page that loads longer than this shows that it does; until then the page beneath stays in view. */
const quietLoadingMs = 250;

export const PageFrame = memo(function PageFrame(props: PageFrameProps) {
  const { page, isTop, isVisible, isCovered, motion, onMotionEnd } = props;
  const { route, args, error } = page;
  const frame = useRef<HTMLDivElement>(null);
  const isTapped = useRef(false);
  const { component: Component, hasFailed, retry } = usePageComponent(route);
  const isSettled = Component !== undefined || hasFailed || error !== undefined || !route;
  const isSlow = useDelay(quietLoadingMs);
  const isReady = isSettled || isSlow;

  useEffect(() => {
    if (isSettled) releaseFirstFrame();
  }, [isSettled]);

  useMotion(frame, isReady ? motion : undefined, route, onMotionEnd);
  const rememberFocus = useFocus(frame, isTop);

  const content = useMemo(() => {
    if (!route) return <PageErrorView title="找不到这个页面" />;
    if (error) return <PageErrorView />;
    return Component && <Component args={args} />;
  }, [route, error, Component, args]);
  const context = useMemo(() => ({ page, isTop, isCovered }), [page, isTop, isCovered]);

  /** The second half of a double tap was meant for the page beneath, which took the first. */
  const dropStrayTap = (event: MouseEvent) => {
    if (event.detail === 1) isTapped.current = true;
    if (event.detail < 2 || isTapped.current) return;
    event.stopPropagation();
    event.preventDefault();
  };

  const closesFromOutside = isTranslucent(route) && route.closesOnBarrierTap !== false;
  const closeFromBarrier = (event: MouseEvent) => {
    if (closesFromOutside && event.target === event.currentTarget) navigation.popPagesWithResult();
  };
  const closeFromKeyboard = ({ key, nativeEvent }: KeyboardEvent) => {
    if (closesFromOutside && key === 'Escape' && !nativeEvent.isComposing)
      navigation.popPagesWithResult();
  };

  return (
    <div
      ref={frame}
      className={styles.frame}
      data-translucent={isTranslucent(route) || undefined}
      data-waiting={(motion === 'entering' && !isReady) || undefined}
      data-covered={!isVisible || undefined}
      data-leaving={motion === 'leaving' || undefined}
      inert={!isTop}
      aria-hidden={!isTop || undefined}
      tabIndex={-1}
      style={isTranslucent(route) ? { background: route.barrier } : undefined}
      onClickCapture={dropStrayTap}
      onClick={closeFromBarrier}
      onKeyDown={closeFromKeyboard}
      onFocus={rememberFocus}
    >
      <PageContext value={context}>
        <PageBoundary>
          {content}
          {!isSettled && isSlow && (
            <div className={styles.loading} role="status" aria-label="加载中" />
          )}
          {hasFailed && (
            <PageErrorView title="页面没有加载出来" message="请检查网络后重试" onRetry={retry} />
          )}
        </PageBoundary>
      </PageContext>
    </div>
  );
});

function useDelay(milliseconds: number): boolean {
  const [isOver, setOver] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setOver(true), milliseconds);
    return () => clearTimeout(timer);
  }, [milliseconds]);
  return isOver;
}

function useMotion(
  frame: React.RefObject<HTMLDivElement | null>,
  motion: Motion | undefined,
  route: AnyRouteDef | undefined,
  onEnd: () => void,
): void {
  useLayoutEffect(() => {
    if (!motion || !frame.current) return;
    const isStill = isTranslucent(route) && route.fade === false;
    if (isStill || matchMedia('(prefers-reduced-motion: reduce)').matches) {
      onEnd();
      return;
    }
    const away = isTranslucent(route)
      ? { opacity: 0 }
      : { opacity: 0, transform: 'translateX(28px)' };
    const animation = frame.current.animate([away, {}], {
      duration: 150,
      easing: 'ease-out',
      fill: 'both',
      direction: motion === 'leaving' ? 'reverse' : 'normal',
    });
    animation.onfinish = onEnd;
    return () => animation.cancel();
  }, [frame, motion, route, onEnd]);
}

/** The focus moves into a page that opens, and back to where it was when the page above closes. */
function useFocus(frame: React.RefObject<HTMLDivElement | null>, isTop: boolean) {
  const last = useRef<HTMLElement>(null);
  useLayoutEffect(() => {
    const { current } = frame;
    if (!isTop || !current || current.contains(document.activeElement)) return;
    const target = last.current?.isConnected ? last.current : current;
    target.focus({ preventScroll: true });
  }, [frame, isTop]);
  return (event: React.FocusEvent<HTMLElement>) => {
    last.current = event.target;
  };
}
