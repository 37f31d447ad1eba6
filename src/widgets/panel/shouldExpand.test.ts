/*
 * Checks that a flick decides alone, and that without one a panel near its expanded position or
 * risen far enough expands.
 */
import { expect, it } from 'vitest';
import { shouldExpand } from './shouldExpand';

it.each([
  [100, undefined, 0, true],
  [130, undefined, 0, false],
  [20, 'down', 0, false],
  [300, 'up', 0, true],
  [300, undefined, 130, true],
  [300, undefined, 100, false],
  [300, 'down', 130, false],
] as const)(
  'released %i pixels below its expanded position, with flick %s, after rising by %i',
  (missing, flick, risen, expected) => {
    expect(shouldExpand(missing, flick, risen)).toBe(expected);
  },
);
