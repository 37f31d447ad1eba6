import { useEffect, useRef } from 'react';
import { useClosePage, usePageVisibility } from '#/navigation/pageHooks';

/**
 * Closes the calling form with `true` once it is sent. When the person is just being asked whether to
 * leave it, that happens after their answer.
 */
export function useCloseWhenSent(isSent: boolean): void {
  const close = useRef(useClosePage<boolean>());
  const isVisible = usePageVisibility();
  useEffect(() => {
    if (isSent && isVisible) void close.current(true);
  }, [isSent, isVisible]);
}
