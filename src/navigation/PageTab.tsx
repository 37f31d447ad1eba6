import { type ReactNode, useContext, useMemo } from 'react';
import { PageContext } from './pageHooks';

interface PageTabProps {
  isChosen: boolean;
  children: ReactNode;
}

/** A part of a page that lives on behind the page's other tabs: what stands in it knows when it is hidden. */
export function PageTab({ isChosen, children }: PageTabProps) {
  const page = useContext(PageContext);
  const context = useMemo(() => page && { ...page, isTabHidden: !isChosen }, [page, isChosen]);
  return <PageContext value={context}>{children}</PageContext>;
}
