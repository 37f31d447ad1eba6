import { type ReactNode, useContext, useMemo } from 'react';
import { PageContext } from './pageHooks';

interface PageTabProps {
  isChosen: boolean;
  children: ReactNode;
}

/** The content of a tab inside a page. It stays mounted behind other tabs, and knows when it is hidden. */
export function PageTab({ isChosen, children }: PageTabProps) {
  const page = useContext(PageContext);
  const context = useMemo(() => page && { ...page, isTabHidden: !isChosen }, [page, isChosen]);
  return <PageContext value={context}>{children}</PageContext>;
}
