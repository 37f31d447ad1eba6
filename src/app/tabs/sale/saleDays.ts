/** The professional edition is on sale from 17 to 22 June 2024. */
export function isSaleDay(now: Date): boolean {
  const isSaleMonth = now.getFullYear() === 2024 && now.getMonth() === 5;
  return isSaleMonth && now.getDate() >= 17 && now.getDate() <= 22;
}
