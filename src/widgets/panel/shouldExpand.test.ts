import { expect, it } from 'vitest';
import { shouldExpand } from './shouldExpand';

it.each([
  [100, undefined, true],
  [130, undefined, false],
  [20, 'down', false],
  [300, 'up', true],
] as const)(
  'is let go %i points short of its full height, flicked %s',
  (missing, flick, expected) => {
    expect(shouldExpand(missing, flick)).toBe(expected);
  },
);
