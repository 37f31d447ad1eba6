type Line<Item> = [Item, ...Item[]];

/** Splits items into the rows of a grid. Drops duplicates: with new items at the top, the next page repeats some. */
export function arrangeInLines<Item>(
  items: readonly Item[],
  getKey: (item: Item) => string,
  columns: number,
): Line<Item>[] {
  const keys = new Set<string>();
  const lines: Line<Item>[] = [];
  for (const item of items) {
    const key = getKey(item);
    if (keys.has(key)) continue;
    if (keys.size % columns === 0) lines.push([item]);
    else lines.at(-1)?.push(item);
    keys.add(key);
  }
  return lines;
}
