import { createElement } from 'react';
import type { AnyRouteDef } from '#/navigation/routeDef';

/** Stands in a route definition until its page is built; `name` is what people call the page. */
export function pageToCome(name: string): Pick<AnyRouteDef, 'page' | 'motion'> {
  const page = async () => {
    const { PageToCome } = await import('./PageToCome');
    return { default: () => createElement(PageToCome, { name }) };
  };
  return { page, motion: 'page' };
}
