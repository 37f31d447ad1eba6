import { type ComponentType, useCallback, useEffect, useState } from 'react';
import { whenIdle } from '#/platform/whenIdle';
import { parseLocation } from './location';
import type { AnyRouteDef, PageProps } from './routeDef';

type PageComponent = ComponentType<PageProps<unknown>>;
type PageImport = AnyRouteDef['page'];
/** A route, or a part of a page that is loaded like one. */
type PageSource = Pick<AnyRouteDef, 'page'>;

const loadedPages = new Map<PageImport, PageComponent>();

async function loadPage(importPage: PageImport): Promise<PageComponent> {
  const component = (await importPage()).default as PageComponent;
  loadedPages.set(importPage, component);
  return component;
}

/** Starts to load the page of the current URL while the stores are being opened. */
export function loadFirstPage(routes: readonly AnyRouteDef[]): void {
  const { path } = parseLocation(window.location.pathname);
  const first = routes.find(({ prefix, name }) => parseLocation(prefix + name).path === path);
  if (first) loadPage(first.page).catch(() => {}); // opening the page tries again
}

/** Loads pages that are likely to be opened next when the browser is idle. */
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

/** Returns the component of a page. Available in the first render if it was loaded before. */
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
