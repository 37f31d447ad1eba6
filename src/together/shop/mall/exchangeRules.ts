/** The maximum length of a typed quantity. */
export const quantityDigits = 4;

/** Returns the number of bundles that the balance covers. Both arguments are in hundredths of a coin. */
export const countAffordable = (balance: number, price: number): number =>
  Math.floor(balance / price);

/** Without enough coins for one bundle, any quantity is allowed, to show its price. */
export const limitQuantity = (quantity: number, affordable: number): number =>
  affordable > 0 ? Math.min(quantity, affordable) : quantity;
