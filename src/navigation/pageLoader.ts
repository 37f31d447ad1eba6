import { type ComponentType, useCallback, useEffect, useState } from 'react';
import { whenIdle } from '#/platform/whenIdle';
import { parseLocation } from './location';
import type { AnyRouteDef, PageProps } from './routeDef';

type PageComponent = ComponentType<PageProps<unknown>>;
type PageImport = AnyRouteDef['page'];
/** A route, or a part of a page that is loaded in the same way. */
type PageSource = Pick<AnyRouteDef, 'page'>;

const loadedPages = new Map<PageImport, PageComponent>();

async function loadPage(importPage: PageImport): Promise<PageComponent> {
  const component = (await importPage()).default as PageComponent;
  loadedPages.set(importPage, component);
  return component;
}

/** The page that the app is opened at comes from the network while the stores are opened. */
export function loadFirstPage(routes: readonly AnyRouteDef[]): void {
  const { path } = parseLocation(window.location.pathname);
  const first = routes.find(({ prefix, name }) => parseLocation(prefix + name).path === path);
  if (first) loadPage(first.page).catch(() => {}); // opening the page tries again
}

/** Loads what is likely to be opened next while there is nothing better to do. */
export function prefetchPages(...routes: PageSource[]): void {
  whenIdle(() => {
    for (const { page } of routes) loadPage(page).catch(() => {}); // opening the page tries again
  });
}

interface PageLoad {
  component?: PageComponent;
  hasFailed?: boolean;
  retry: () => void;
}

/** The page's component, at once when it has been loaded before. */
export function usePageComponent(route: PageSource | undefined): PageLoad {
  const importPage = route?.page;
  const [hasFailed, setFailed] = useState(false);
  const [component, setComponent] = useState<PageComponent | undefined>(
    () => importPage && loadedPages.get(importPage),
  );

  const load = useCallback(() => {
    if (!importPage) return;
    setFailed(false);
    loadPage(importPage).then(
      (loaded) => setComponent(() => loaded),
      (error) => {
        console.warn(error);
        setFailed(true);
      },
    );
  }, [importPage]);

  useEffect(() => {
    if (!component) load();
  }, [component, load]);

  useEffect(() => {
    if (!hasFailed) return;
    window.addEventListener('online', load);
    return () => window.removeEventListener('online', load);
  }, [hasFailed, load]);

  return { component, hasFailed, retry: load };
}
