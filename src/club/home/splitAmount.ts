/** Splits "12.50" into "12" and "50". A missing part becomes zero. */
export function splitAmount(amount: string): [yuan: string, fen: string] {
  const [yuan, fen] = amount.split('.');
  return [yuan || '0', fen || '00'];
}
