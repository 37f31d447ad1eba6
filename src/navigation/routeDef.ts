import type { ComponentType } from 'react';

/** The data of a navigation, from which a page reads its arguments. */
export interface RouteState {
  location: string;
  query: URLSearchParams;
  /** The object that was passed with the navigation. It isn't in the address, so a reload loses it. */
  extra: unknown;
}

export interface PageProps<Args = undefined> {
  args: Args;
}

/**
 * The transition of a page: it slides in from the side, rises from below as a sheet, fades in as a dialog, or just
 * appears.
 */
export type PageMotion = 'page' | 'sheet' | 'fade' | 'none';

/**
 * Pages with the prefix "/" stand above the main page. Those with "/unauth/" need neither consent nor log-in. Without a
 * prefix, the name is the whole path.
 */
export interface PageRouteDef<Args = undefined> {
  prefix: '' | '/' | '/unauth/';
  name: string;
  page: () => Promise<{ default: ComponentType<PageProps<Args>> }>;
  /** Throws if a required argument is missing. */
  readArgs?: (state: RouteState) => Args;
  /** `page` by default, and `fade` for a translucent page. */
  motion?: PageMotion;
  /** True if the page only returns a result to the page that opened it, and is useless alone. */
  needsOpener?: (args: Args) => boolean;
}

/** A translucent page: the page beneath stays visible. */
export interface FullScreenRouteDef<Args = undefined> extends PageRouteDef<Args> {
  translucent: true;
  /** The colour over the page beneath; none by default. */
  barrier?: string;
  /** Whether Escape and a tap beside the content close the page. True by default. */
  closesOnBarrierTap?: boolean;
}

// biome-ignore lint/suspicious/noExplicitAny: a table holds definitions of every argument type
export type AnyRouteDef = PageRouteDef<any> | FullScreenRouteDef<any>;

export function isTranslucent(route: AnyRouteDef | undefined): route is FullScreenRouteDef {
  return route !== undefined && 'translucent' in route;
}

type QueryValue = string | number | boolean | null | undefined;
export type RouteQuery<Query> = { [Key in keyof Query]: QueryValue };

/** Builds the location of a route. Encodes the query, and leaves out `undefined` and `null`. */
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
