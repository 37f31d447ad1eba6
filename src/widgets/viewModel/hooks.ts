import { useEffect, useRef, useState, useSyncExternalStore } from 'react';
import { usePageReturn } from '#/navigation/pageHooks';
import { countChanges, listChangesSince, type Subject } from '#/services/changes';
import type { ValueReader } from '#/services/notifier';
import type { BaseViewModel } from './BaseViewModel';

/** The value that a notifier holds; another one draws the calling component anew. */
export function useValue<Value>({ subscribe, getValue }: ValueReader<Value>): Value {
  return useSyncExternalStore(subscribe, getValue);
}

/** Draws the calling component anew whenever the model notifies. */
export function useViewModel<Model extends BaseViewModel>(model: Model): Model {
  useSyncExternalStore(model.subscribe, model.getVersion);
  return model;
}

/** Draws the calling component anew only when the value read is another: for a row among many. */
export function useViewModelValue<Model extends BaseViewModel, Value>(
  model: Model,
  read: (model: Model) => Value,
): Value {
  return useSyncExternalStore(model.subscribe, () => read(model));
}

/** Makes the page's own model, starts it once and disposes it when the page has left the stack. */
export function usePageViewModel<Model extends BaseViewModel>(create: () => Model): Model {
  const page = useRef<{ model: Model; isStarted: boolean; isMounted: boolean }>(null);
  page.current ??= { model: create(), isStarted: false, isMounted: false };
  const owned = page.current;

  useEffect(() => {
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
 * Refreshes what the page shows of the subject when the person comes back from having changed it. A
 * long list takes the ids, and asks only for the items that it shows of them. What isn't shown at the
 * moment, such as a list behind another tab, catches up when it is. A page that is changed from sheets
 * above it hands over `usePageVisibility()`.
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
  // biome-ignore lint/correctness/useExhaustiveDependencies: runs when it is shown again, and only then
  useEffect(catchUp, [isShown]);
}
