/** Random numbers that are the same for the same seed. */
export interface Random {
  /** `to` is not included. */
  between(from: number, to: number): number;
  integer(from: number, to: number): number;
  /**
   * `items` must not be empty: an empty list gives `undefined`, which the cast in `pick` hides
   * from the type.
   */
  pick<T>(items: readonly T[]): T;
  /** Chooses different items, in random order. */
  sample<T>(items: readonly T[], count: number): T[];
  chance(probability: number): boolean;
}

/**
 * All methods advance the same `state`, so a result depends on the seed and on the calls before
 * it. One extra call shifts the later results.
 */
export function seededRandom(seed: string): Random {
  let state = hashText(seed);
  const next = () => {
    state = (state + 0x6d2b79f5) | 0;
    let mixed = Math.imul(state ^ (state >>> 15), 1 | state);
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed;
    // `>>> 0` makes the signed 32-bit value unsigned, so the quotient is at least 0 and below 1.
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 4294967296;
  };
  const random: Random = {
    between: (from, to) => from + next() * (to - from),
    integer: (from, to) => from + Math.floor(next() * (to - from)),
    pick: (items) => items[Math.floor(next() * items.length)] as (typeof items)[number],
    sample: (items, count) => {
      const rest = [...items];
      const chosen = [];
      while (chosen.length < count && rest.length > 0) {
        // Taking the item out of the copy prevents repeats. A `count` above the length gives the
        // whole list, shuffled.
        chosen.push(...rest.splice(random.integer(0, rest.length), 1));
      }
      return chosen;
    },
    chance: (probability) => next() < probability,
  };
  return random;
}

function hashText(text: string): number {
  let hash = 2166136261;
  for (const character of text) hash = Math.imul(hash ^ (character.codePointAt(0) ?? 0), 16777619);
  return hash;
}
