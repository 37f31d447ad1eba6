import { type ComponentProps, useContext, useLayoutEffect, useRef } from 'react';
import { PageContext } from './pageHooks';

const appName = 'Peltra';
let namedAfter: HTMLElement | null = null;

function nameWindow(title: HTMLElement): void {
  const picture = title.querySelector('img');
  const name = title.textContent || picture?.alt || appName;
  namedAfter = title;
  if (document.title !== name) document.title = name;
}

function forgetTitle(title: HTMLElement | null): void {
  if (namedAfter === title) document.title = appName;
}

interface PageTitleProps extends ComponentProps<'h1'> {
  /** For a page whose design has no title: it is only read by screen readers. */
  isUnseen?: boolean;
}

/**
 * The title of a page, which may arrive late or change: the window is named after it while the page is in view.
 * A title that arrives late takes the focus unless the person has put it somewhere meanwhile.
 */
export function PageTitle({ isUnseen, ...props }: PageTitleProps) {
  const title = useRef<HTMLHeadingElement>(null);
  const page = useContext(PageContext);
  const isInSight = page !== undefined && !page.isCovered && !page.isTabHidden;
  const isAbove = isInSight && page.isTop;

  useLayoutEffect(() => {
    if (isAbove && title.current && !title.current.closest('[inert]')) nameWindow(title.current);
  });
  useLayoutEffect(() => {
    const { current } = title;
    if (isInSight) return () => forgetTitle(current);
  }, [isInSight]);
  useLayoutEffect(() => {
    const { current } = title;
    if (!current || !document.activeElement?.contains(current)) return;
    current.tabIndex = -1;
    current.focus({ preventScroll: true });
  }, []);

  return <h1 ref={title} data-unseen={isUnseen || undefined} {...props} />;
}
