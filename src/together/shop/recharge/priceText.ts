/** A price in yuan as the backend writes it, without a fraction of nothing. */
export const formatYuanPrice = (price: string): string =>
  `￥${price.replace(/^([^.]*)\.00?$/, '$1')}`;
