/** The longest number of bundles that somebody can type. */
export const quantityDigits = 4;

/** How many bundles the balance covers. Both are in hundredths of a coin. */
export const countAffordable = (balance: number, price: number): number =>
  Math.floor(balance / price);

/** Who can't pay for a single one may look what more would cost. */
export const limitQuantity = (quantity: number, affordable: number): number =>
  affordable > 0 ? Math.min(quantity, affordable) : quantity;
