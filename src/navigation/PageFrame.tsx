/*
 * Draws one page of the stack with its backdrop, and decides when the page may move in, take the
 * focus and close. The loading state of the route's component and a delay give `isSettled` and
 * `isReady`. Together with `motion`, these set the data attributes for the stylesheet and start
 * the wait in `useMotionEnd`, which reports back through `onMotionEnd`. To close, the frame asks
 * `navigation.leavePage` and doesn't remove the page itself.
 */
import {
  type KeyboardEvent,
  type MouseEvent,
  memo,
  useEffect,
  useEffectEvent,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
} from 'react';
import { releaseFirstFrame } from './firstFrame';
import { keepFocus } from './keepFocus';
import { navigation, type Page } from './navigator';
import { PageBoundary } from './PageBoundary';
import { PageErrorView } from './PageErrorView';
import { PageContext } from './pageHooks';
import { usePageComponent } from './pageLoader';
import { type DrawnPage, getPageMotion } from './pageMotion';
import styles from './pageStack.module.css';
import { beginMotion } from './rest';
import { isTranslucent } from './routeDef';
import { isStrayTap, noteInput, renewTap } from './strayTaps';

interface PageFrameProps {
  page: Page;
  isTop: boolean;
  isVisible: boolean;
  /** True below another page, also while that one is still moving in. */
  isCovered: boolean;
  motion: DrawnPage['motion'];
  onMotionEnd: (pageId: number) => void;
}

/**
 * After this time, a page that is still loading is shown with a loading view. Until then, the page beneath stays
 * visible.
 */
const quietLoadingMs = 250;

export const PageFrame = memo(function PageFrame(props: PageFrameProps) {
  const { page, isTop, isVisible, isCovered, motion, onMotionEnd } = props;
  const { route, args, error } = page;
  const frame = useRef<HTMLDivElement>(null);
  const backdrop = useRef<HTMLDivElement>(null);
  const { component: Component, hasFailed, retry } = usePageComponent(route);
  const isSettled = Component !== undefined || hasFailed || error !== undefined || !route;
  const isSlow = useDelay(quietLoadingMs);
  const isReady = isSettled || isSlow;

  // A layout effect runs before the page is painted, which saves one frame.
  useLayoutEffect(() => {
    if (!isSettled) return;
    releaseFirstFrame();
    renewTap();
  }, [isSettled]);

  // An entering page waits for its content, a leaving one doesn't. If the component arrives after
  // 100 ms, the motion starts then; if it takes 400 ms, the motion starts at 250 ms with the
  // loading view. Without `isReady`, a page that is still held back would report its end.
  const isMoving = motion === 'leaving' || (motion === 'entering' && isReady);
  useMotionEnd(backdrop, isMoving && motion, () => onMotionEnd(page.id));
  const rememberFocus = useFocus(frame, isTop, isSettled);

  // While the element stays the same, the page isn't rendered again when only `isTop` or `motion`
  // changes. Components that read the context still update.
  const content = useMemo(() => {
    if (!route) {
      return <PageErrorView title="找不到这个页面" message="狗狗闻了一圈，这里什么也没有～" />;
    }
    if (error) return <PageErrorView />;
    return Component && <Component args={args} />;
  }, [route, error, Component, args]);
  const context = useMemo(() => ({ page, isTop, isCovered }), [page, isTop, isCovered]);

  // Runs in the capture phase, so a stray tap is stopped before a button in the page or
  // `closeFromBarrier` gets it.
  const dropStrayTap = (event: MouseEvent) => {
    if (!isStrayTap(event)) return;
    event.stopPropagation();
    event.preventDefault();
  };

  const closesFromOutside = isTranslucent(route) && route.closesOnBarrierTap !== false;
  const closeFromBarrier = (event: MouseEvent) => {
    // A tap on the content bubbles up to here with another target, so only a tap on the frame's
    // own free area closes the page.
    if (closesFromOutside && event.target === event.currentTarget) navigation.leavePage(page.id);
  };
  const closeFromKeyboard = ({ key, nativeEvent }: KeyboardEvent) => {
    if (closesFromOutside && key === 'Escape' && !nativeEvent.isComposing)
      navigation.leavePage(page.id);
  };

  const isAway = motion === 'leaving' || (motion === 'entering' && !isReady);
  const state = {
    'data-motion': getPageMotion(page),
    'data-entering': motion === 'entering' || undefined,
    'data-leaving': motion === 'leaving' || undefined,
    'data-away': isAway || undefined,
    'data-covered': !isVisible || undefined,
  };

  return (
    <>
      <div
        ref={backdrop}
        className={styles.backdrop}
        style={isTranslucent(route) ? { background: route.barrier ?? 'none' } : undefined}
        {...state}
      />
      <div
        ref={frame}
        className={styles.frame}
        data-page
        data-translucent={isTranslucent(route) || undefined}
        {...state}
        inert={!isTop}
        aria-hidden={!isTop || undefined}
        tabIndex={-1}
        onClickCapture={dropStrayTap}
        onInputCapture={noteInput}
        onClick={closeFromBarrier}
        onKeyDown={closeFromKeyboard}
        onFocus={rememberFocus}
        onBlur={keepFocus}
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
    </>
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

/** Calls `onEnd` after the animation of the backdrop, which always takes as long as the page's own. */
function useMotionEnd(
  backdrop: React.RefObject<HTMLElement | null>,
  motion: DrawnPage['motion'] | false,
  onEnd: () => void,
): void {
  // `onEnd` is a new function on each render. As an effect event it stays out of the dependencies,
  // so a render during the motion doesn't restart the wait.
  const end = useEffectEvent(onEnd);
  useLayoutEffect(() => {
    if (!motion) return;
    const rest = beginMotion();
    let isCurrent = true;
    // Waits a frame so that the transitions caused by the new attributes have begun. `finished`
    // rejects when an animation is cancelled, which `allSettled` accepts. An empty list resolves
    // at once, so a page without animation also reports its end.
    const frame = requestAnimationFrame(async () => {
      const motions = backdrop.current?.getAnimations() ?? [];
      await Promise.allSettled(motions.map(({ finished }) => finished));
      // `cancelAnimationFrame` can't stop a callback that is already awaiting. Without this flag,
      // a page that turns from entering to leaving would report the end of the old motion during
      // the new one.
      if (isCurrent) end();
    });
    return () => {
      isCurrent = false;
      cancelAnimationFrame(frame);
      rest();
    };
  }, [backdrop, motion]);
}

/**
 * Moves the focus to the title of a new page or to its dialog, so that screen readers read it. Restores the focus when
 * the page above closes.
 */
function useFocus(frame: React.RefObject<HTMLElement | null>, isTop: boolean, isSettled: boolean) {
  const last = useRef<HTMLElement>(null);
  useLayoutEffect(() => {
    const { current } = frame;
    if (!isTop || !current) return;
    const { activeElement } = document;
    // Focus on something inside the page stays where it is. Focus on the frame itself is
    // provisional, so it moves on to the title or dialog once `isSettled` turns true.
    if (activeElement !== current && current.contains(activeElement)) return;
    const find = (what: string) => isSettled && current.querySelector<HTMLElement>(what);
    const entrance = find('[aria-modal]') || find('h1:not([inert] *)');
    if (entrance) entrance.tabIndex = -1;
    // When the page above closes, the control used last wins if it is still in the document. Until
    // the content is there, `entrance` is false and the frame takes the focus.
    const target = last.current?.isConnected ? last.current : entrance || current;
    target.focus({ preventScroll: true });
  }, [frame, isTop, isSettled]);
  return (event: React.FocusEvent<HTMLElement>) => {
    // The frame itself has the focus only until the content is there.
    if (event.target !== event.currentTarget) last.current = event.target;
  };
}
