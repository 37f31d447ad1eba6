/*
 * Keeps the last used emoji as JSON text under one key. Adding reads the list, puts the emoji in
 * front and writes the whole list back. This runs inside a lock, because two overlapping adds
 * would read the same list and one would be lost.
 */
import { Lock } from '#/data/lock';
import { userKeyValueCache } from '#/data/stores/keyValueCache';

const key = 'recent_emojis';
const maxRecents = 7;

/** `code_point` holds a JSON array as text. */
interface StoredEmoji {
  name: string;
  code_point: string;
}

const writing = new Lock();

/** The last used emoji, newest first. */
export async function loadRecentEmojis(): Promise<string[]> {
  const stored = await userKeyValueCache.readKeyValueString(key);
  if (!stored) return [];
  try {
    const entries: StoredEmoji[] = JSON.parse(stored);
    // One bad entry makes the whole list empty, and the next add then overwrites it. The emoji
    // comes from `code_point`; `name` isn't read.
    return entries.map(({ code_point }) => String.fromCodePoint(...JSON.parse(code_point)));
  } catch (error) {
    console.debug('recent emoji are unreadable', error);
    return [];
  }
}

export function addRecentEmoji(emoji: string): Promise<void> {
  return writing.run(async () => {
    const recents = await loadRecentEmojis();
    if (recents[0] === emoji) return;
    const next = [emoji, ...recents.filter((recent) => recent !== emoji)].slice(0, maxRecents);
    const entries = next.map(
      (name): StoredEmoji => ({
        name,
        code_point: JSON.stringify(Array.from(name, (character) => character.codePointAt(0))),
      }),
    );
    await userKeyValueCache.putKeyValue(key, JSON.stringify(entries));
  });
}
