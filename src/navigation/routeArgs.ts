import type { RouteState } from './routeDef';

/** The page needs an object that only another page can pass. */
export class MissingExtraError extends Error {
  constructor(location: string) {
    super(`${location} was opened without its extra object`);
  }
}

export function requireExtra<Extra>({ extra, location }: RouteState): Extra {
  if (extra === undefined || extra === null) throw new MissingExtraError(location);
  return extra as Extra;
}

/** The `extra` of web addresses that the app itself opens. A link from outside can't have an `extra`. */
export const chosenByApp = 'chosen by the app';

/** Reads query parameters. Throws if one is missing; empty ones are accepted. */
export function requireTexts<Key extends string>(
  query: URLSearchParams,
  ...keys: Key[]
): Record<Key, string> {
  const missing = keys.find((key) => !query.has(key));
  if (missing) throw new Error(`the location has no "${missing}"`);
  return readTexts(query, ...keys);
}

/** Reads query parameters. Missing ones are empty. */
export function readTexts<Key extends string>(
  query: URLSearchParams,
  ...keys: Key[]
): Record<Key, string> {
  return Object.fromEntries(keys.map((key) => [key, query.get(key) ?? ''])) as Record<Key, string>;
}

/** Any text other than "true" is false. */
export function readFlag(query: URLSearchParams, key: string): boolean {
  return query.get(key) === 'true';
}

/**
 * Accepts only http and https. Links from outside could contain a `javascript:` URL, which would run inside the app.
 */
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
