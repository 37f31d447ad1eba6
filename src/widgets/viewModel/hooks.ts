import { useEffect, useLayoutEffect, useRef, useState, useSyncExternalStore } from 'react';
import { usePageReturn } from '#/navigation/pageHooks';
import { countChanges, listChangesSince, type Subject } from '#/services/changes';
import type { ValueReader } from '#/services/notifier';
import type { BaseViewModel } from './BaseViewModel';

/** The value of a notifier. Renders the component again when it changes. */
export function useValue<Value>({ subscribe, getValue }: ValueReader<Value>): Value {
  return useSyncExternalStore(subscribe, getValue);
}

/** Renders the component again whenever the model notifies. */
export function useViewModel<Model extends BaseViewModel>(model: Model): Model {
  useSyncExternalStore(model.subscribe, model.getVersion);
  return model;
}

/** Renders the component again only when the read value changes. Use it in rows of a list. */
export function useViewModelValue<Model extends BaseViewModel, Value>(
  model: Model,
  read: (model: Model) => Value,
): Value {
  return useSyncExternalStore(model.subscribe, () => read(model));
}

/** Creates the page's model, starts it once and disposes it when the page leaves the stack. */
export function usePageViewModel<Model extends BaseViewModel>(create: () => Model): Model {
  const page = useRef<{ model: Model; isStarted: boolean; isMounted: boolean }>(null);
  page.current ??= { model: create(), isStarted: false, isMounted: false };
  const owned = page.current;

  // A layout effect runs before the page is painted, so that its requests leave at once.
  useLayoutEffect(() => {
    owned.isMounted = true;
    if (!owned.isStarted) {
      owned.isStarted = true;
      owned.model.onStart();
    }
    return () => {
      owned.isMounted = false;
      // Strict mode and hot reload unmount a page and mount it again at once, with the same model.
      queueMicrotask(() => {
        if (!owned.isMounted) owned.model.dispose();
      });
    };
  }, [owned]);

  return useViewModel(owned.model);
}

/**
 * Calls `refresh` when the user returns to the page and the subject has changed meanwhile. A long list should use the
 * ids and reload only those items. With `isShown` false, for instance in a hidden tab, the refresh waits until it is
 * true. A page that is changed by sheets above it passes `usePageVisibility()` as `isShown`.
 */
export function useRefreshAfterChange(
  subject: Subject,
  refresh: (changedIds: readonly string[]) => unknown,
  isShown = true,
): void {
  const [seen] = useState(() => ({ count: countChanges() }));
  function catchUp() {
    if (!isShown) return;
    const changedIds = listChangesSince(seen.count, subject);
    seen.count = countChanges();
    if (changedIds.length > 0) refresh(changedIds);
  }
  usePageReturn(catchUp);
  // biome-ignore lint/correctness/useExhaustiveDependencies: must run only when `isShown` changes
  useEffect(catchUp, [isShown]);
}
