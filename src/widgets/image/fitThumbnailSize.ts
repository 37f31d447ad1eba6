const smallest = 56;
const largest = 196;
const longestRatio = 3.5;

function clampSide(length: number): number {
  return Math.min(largest, Math.max(smallest, length));
}

/** The size in which a message shows a picture of this size. */
export function fitThumbnailSize(width: number, height: number): { width: number; height: number } {
  if (width === 0 || height === 0) return { width: smallest, height: smallest };
  if (clampSide(width) === width && clampSide(height) === height) return { width, height };
  if (width >= height) {
    const fitted = clampSide(width);
    return { width: fitted, height: clampSide(fitted / Math.min(longestRatio, width / height)) };
  }
  const fitted = clampSide(height);
  return { width: clampSide(fitted * Math.max(1 / longestRatio, width / height)), height: fitted };
}
