/** False also where the phone doesn't tell: what costs money is asked about once too often. */
export function isOnFreeNetwork(): boolean {
  const { connection } = navigator as Navigator & { connection?: { type?: string } };
  return ['wifi', 'ethernet'].includes(connection?.type ?? '');
}
