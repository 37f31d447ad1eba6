import type { ComponentType } from 'react';

/** What a page learns from the navigation that opened it. */
export interface RouteState {
  location: string;
  query: URLSearchParams;
  /** The live object handed over with the navigation. It is not in the address and a reload loses it. */
  extra: unknown;
}

export interface PageProps<Args = undefined> {
  args: Args;
}

/**
 * How a page comes and goes: it slides in from the side, lets its sheet rise from below, lets its
 * dialog fade in, or is simply there.
 */
export type PageMotion = 'page' | 'sheet' | 'fade' | 'none';

/**
 * Prefix "/" stands below the main page, "/unauth/" is reachable without consent and log-in,
 * and a definition without prefix carries its whole path in its name.
 */
export interface PageRouteDef<Args = undefined> {
  prefix: '' | '/' | '/unauth/';
  name: string;
  page: () => Promise<{ default: ComponentType<PageProps<Args>> }>;
  /** Throws when something the page can't do without is missing. */
  readArgs?: (state: RouteState) => Args;
  /** `page` unless told otherwise; `fade` for a translucent page. */
  motion?: PageMotion;
  /** Whether the page only answers the one that opens it, and is of no use alone. */
  needsOpener?: (args: Args) => boolean;
}

/** A translucent page: the page beneath stays visible and keeps its state. */
export interface FullScreenRouteDef<Args = undefined> extends PageRouteDef<Args> {
  translucent: true;
  /** The colour laid over the page beneath; none by default. */
  barrier?: string;
  /** A tap beside the page's content and Escape close it unless told otherwise. */
  closesOnBarrierTap?: boolean;
}

// biome-ignore lint/suspicious/noExplicitAny: a table holds definitions of every argument type
export type AnyRouteDef = PageRouteDef<any> | FullScreenRouteDef<any>;

export function isTranslucent(route: AnyRouteDef | undefined): route is FullScreenRouteDef {
  return route !== undefined && 'translucent' in route;
}

type QueryValue = string | number | boolean | null | undefined;
export type RouteQuery<Query> = { [Key in keyof Query]: QueryValue };

/** The definition's location, with its query percent-encoded; `undefined` and `null` are left out. */
export function buildRouteLocation<Query extends RouteQuery<Query>>(
  def: Pick<AnyRouteDef, 'prefix' | 'name'>,
  query?: Query,
): string {
  const path = def.prefix + def.name;
  const pairs = Object.entries<QueryValue>(query ?? {})
    .filter(([, value]) => value !== undefined && value !== null)
    .map(([key, value]) => `${key}=${encodeURIComponent(String(value))}`);
  return pairs.length > 0 ? `${path}?${pairs.join('&')}` : path;
}
