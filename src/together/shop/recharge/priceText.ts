/** Formats a price in yuan from the backend, without ".0" or ".00" at its end. */
export const formatYuanPrice = (price: string): string =>
  `￥${price.replace(/^([^.]*)\.00?$/, '$1')}`;
