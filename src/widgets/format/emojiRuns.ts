export interface TextRun {
  text: string;
  isEmoji: boolean;
}

/**
 * Matches all characters beyond the basic plane, keycaps, and the pictures and arrows of the basic plane. Joiners and
 * variation selectors must stay with their emoji: without them it falls apart.
 */
const emojiRun =
  /((?:(?:[\u{10000}-\u{10ffff}]|[#-9]\ufe0f?\u20e3|[\u00a9\u00ae\u203c\u2049\u2122\u2139\u2190-\u21ff\u231a\u231b\u2328\u23cf\u23e9-\u23f3\u23f8-\u23fa\u24c2\u25aa\u25ab\u25b6\u25c0\u25fb-\u25fe\u2600-\u27bf\u2934\u2935\u2b05-\u2b07\u2b1b\u2b1c\u2b50\u2b55\u3030\u303d\u3297\u3299])[\u200d\ufe0f]*)+)/u;

/** Splits a text into runs of emoji and the text between them. */
export function splitEmojiRuns(text: string): TextRun[] {
  return text
    .split(emojiRun)
    .map((run, i) => ({ text: run, isEmoji: i % 2 === 1 }))
    .filter((run) => run.text);
}
