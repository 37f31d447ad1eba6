import type { RouteState } from './routeDef';

/** The page lives from an object that only another page can hand over. */
export class MissingExtraError extends Error {
  constructor(location: string) {
    super(`${location} was opened without its extra object`);
  }
}

export function requireExtra<Extra>({ extra, location }: RouteState): Extra {
  if (extra === undefined || extra === null) throw new MissingExtraError(location);
  return extra as Extra;
}

/**
 * The extra with which the app's own doors open a web address. A link from outside brings an address and
 * nothing else.
 */
export const chosenByApp = 'chosen by the app';

/** The named texts of the query; each must be there, though it may be empty. */
export function requireTexts<Key extends string>(
  query: URLSearchParams,
  ...keys: Key[]
): Record<Key, string> {
  const missing = keys.find((key) => !query.has(key));
  if (missing) throw new Error(`the location has no "${missing}"`);
  return readTexts(query, ...keys);
}

/** The named texts of the query, empty where absent. */
export function readTexts<Key extends string>(
  query: URLSearchParams,
  ...keys: Key[]
): Record<Key, string> {
  return Object.fromEntries(keys.map((key) => [key, query.get(key) ?? ''])) as Record<Key, string>;
}

/** Only "true" is true. */
export function readFlag(query: URLSearchParams, key: string): boolean {
  return query.get(key) === 'true';
}

/** Locations come from outside too, and a `javascript:` address would run inside the app. */
export function requireWebUrl(query: URLSearchParams, key: string): string {
  const text = query.get(key) ?? '';
  if (!isWebUrl(text)) throw new Error(`"${key}" is no web address`);
  return text;
}

function isWebUrl(text: string): boolean {
  try {
    return ['http:', 'https:'].includes(new URL(text).protocol);
  } catch {
    return false;
  }
}
