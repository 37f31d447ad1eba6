const shortest = { seconds: 2, width: 76 };
const longest = { seconds: 60, width: 211 };

/** A longer message has a longer bubble. */
export function voiceBubbleWidth(seconds: number): number {
  const growth = (longest.width - shortest.width) / (longest.seconds - shortest.seconds);
  return shortest.width + Math.max(0, seconds - shortest.seconds) * growth;
}
