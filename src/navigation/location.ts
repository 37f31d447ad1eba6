export interface ParsedLocation {
  path: string;
  query: URLSearchParams;
  /** Shown in the browser's address bar. */
  address: string;
}

/**
 * Reduces slashes at the start to one: the main page's location begins with "//", which a browser would read as another
 * host.
 */
export function parseLocation(location: string): ParsedLocation {
  const [beforeHash = ''] = location.split('#');
  const queryStart = beforeHash.indexOf('?');
  const pathText = queryStart < 0 ? beforeHash : beforeHash.slice(0, queryStart);
  const queryText = queryStart < 0 ? '' : beforeHash.slice(queryStart + 1);
  const path = `/${pathText.replace(/^\/+|\/+$/g, '')}`;
  return {
    path,
    query: new URLSearchParams(queryText),
    address: queryText ? `${path}?${queryText}` : path,
  };
}
