/**
 * False also when the browser doesn't tell the type of the network: rather ask once too often than let the user pay.
 */
export function isOnFreeNetwork(): boolean {
  const { connection } = navigator as Navigator & { connection?: { type?: string } };
  return ['wifi', 'ethernet'].includes(connection?.type ?? '');
}
