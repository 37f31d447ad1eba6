/** Stands in a route definition until its page is built. */
export const pageToCome = () => import('./PlaceholderPage');
