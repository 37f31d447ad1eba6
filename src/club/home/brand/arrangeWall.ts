/** 4 × 4 photos. */
export const wallSize = 16;

/** Fills the wall. If there are too few photos, repeats them forwards and backwards. */
export function arrangeWall<Photo>(photos: readonly Photo[]): Photo[] {
  const there = photos.slice(0, wallSize);
  const round = [...there, ...there.toReversed()];
  return Array.from({ length: wallSize }, (_, place) => round[place % round.length]).flatMap(
    (photo) => photo ?? [],
  );
}
