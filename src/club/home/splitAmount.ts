/** "12.50" is "12" and "50"; a part that is missing counts nothing. */
export function splitAmount(amount: string): [yuan: string, fen: string] {
  const [yuan, fen] = amount.split('.');
  return [yuan || '0', fen || '00'];
}
