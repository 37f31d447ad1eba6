/**
 * Scales a picture's longer side into the range 56 to 196 and derives the other side from the
 * aspect ratio, so small pictures are enlarged too.
 */
const minSide = 56;
const maxSide = 196;
const maxRatio = 3.5;

function clampSide(length: number): number {
  return Math.min(maxSide, Math.max(minSide, length));
}

/** The size at which a chat message shows a picture of the given size. */
export function fitThumbnailSize(width: number, height: number): { width: number; height: number } {
  if (!width || !height) return { width: minSide, height: minSide };
  if (clampSide(width) === width && clampSide(height) === height) return { width, height };
  if (width >= height) {
    const fitted = clampSide(width);
    // 4000 × 500 has the ratio 8, capped at 3.5: 196 / 3.5 gives a height of 56.
    return { width: fitted, height: clampSide(fitted / Math.min(maxRatio, width / height)) };
  }
  const fitted = clampSide(height);
  return { width: clampSide(fitted * Math.max(1 / maxRatio, width / height)), height: fitted };
}
