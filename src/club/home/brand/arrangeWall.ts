/** Four rows of four. */
export const wallSize = 16;

/** Fills the wall: fewer photos are walked forward and back in turn. */
export function arrangeWall<Photo>(photos: readonly Photo[]): Photo[] {
  const there = photos.slice(0, wallSize);
  const round = [...there, ...there.toReversed()];
  return Array.from({ length: wallSize }, (_, place) => round[place % round.length]).flatMap(
    (photo) => photo ?? [],
  );
}
