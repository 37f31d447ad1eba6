/*
 * Checks the geometry of markers and how groups change with the zoom. Groups are written as short
 * texts, which `read` and `write` convert from and to the maps that `reclusterMapItems` works
 * with. Most cases lie along one horizontal line, so a row needs only x positions.
 */
import { describe, expect, it } from 'vitest';
import {
  hidesSights,
  type ItemGroups,
  type MapItemRegroupReason,
  mapItemsOverlap,
  type PlacedItem,
  reclusterMapItems,
} from './grouping';

/** A pet at `x` pixels. Its marker is 40 pixels wide and needs 20 more on each side. */
const at = (id: string, x: number, kind: PlacedItem['kind'] = 'pet'): PlacedItem => ({
  id,
  kind,
  width: kind === 'post' ? 140 : 40,
  height: 68,
  offset: { x, y: 100 },
});

/**
 * Names the items by their order: the first x belongs to "a", the second to "b". The letters last
 * for six items.
 */
const place = (...xs: number[]) => xs.map((x, index) => at('abcdef'[index] ?? '', x));

/** "ab c" stands for a group of two and a single item. */
const write = (groups: ItemGroups) =>
  [...groups.values()].map((group) => [...group].join('')).join(' ');
/**
 * The first letter of each word represents its group, so "a bc" becomes a with {a} and b with {b,
 * c}.
 */
const read = (text: string): ItemGroups =>
  new Map(text.split(' ').map((group) => [group[0] ?? '', new Set(group)]));

describe('two markers', () => {
  // A pet at 100 claims 60 to 140 and one at 180 claims 140 to 220. They share only an edge, which
  // is no overlap; at 179 they do overlap. Campaigns claim just their own 140 pixels.
  it.each([
    ['pets that touch each other', at('a', 100), at('b', 180), false],
    ['pets a pixel nearer', at('a', 100), at('b', 179), true],
    ['a pet and a chest at one place', at('a', 100), at('b', 100, 'chest'), false],
    ['campaigns as far as their cards', at('a', 100, 'post'), at('b', 239, 'post'), true],
    ['campaigns beside each other', at('a', 100, 'post'), at('b', 240, 'post'), false],
    ['pets above each other', at('a', 100), { ...at('b', 100), offset: { x: 100, y: 236 } }, false],
  ])('%s', (_, one, other, doOverlap) => {
    expect([mapItemsOverlap(one, other), mapItemsOverlap(other, one)]).toEqual([
      doOverlap,
      doOverlap,
    ]);
  });
});

// With pets at 0, 70 and 140, a reaches b and b reaches c, but a doesn't reach c. As only the
// representative counts, the result is "ab c" and not one chain.
it.each<[string, MapItemRegroupReason, string, number[], string]>([
  ['counts from the representative alone', 'refresh', 'a', [0, 70, 140], 'ab c'],
  ['begins anew after a change', 'refresh', 'a bc', [0, 70, 140], 'ab c'],
  ['merges on the way out', 'zoomOut', 'a b c', [0, 70, 140], 'ab c'],
  ['takes the members of merged groups along', 'zoomOut', 'a bc d', [0, 70, 300, 600], 'abc d'],
  ['splits nothing on the way out', 'zoomOut', 'abc', [0, 300, 600], 'abc'],
  ['splits on the way in', 'zoomIn', 'abc', [0, 100, 170], 'a bc'],
  ['merges nothing on the way in', 'zoomIn', 'a b', [0, 10], 'a b'],
  ['keeps who stands for the others', 'zoomIn', 'b a', [0, 300, 310], 'a bc'],
])('%s', (_, reason, groups, xs, expected) => {
  // Zoom 15 lies below the limit of 19, so grouping is active.
  const options = { items: place(...xs), groups: read(groups), zoom: 15 };
  expect(write(reclusterMapItems(options, reason))).toBe(expected);
});

it.each<MapItemRegroupReason>(['refresh', 'zoomIn', 'zoomOut'])(
  'does not group the target of the user, nor anything at a high zoom: %s',
  (reason) => {
    // At 10 pixels apart all three overlap, so only the target's exemption or the zoom can keep
    // them single.
    const options = { items: place(0, 10, 20), groups: read('a b c') };
    const target = { ...options, zoom: 15, standAloneId: 'b' };
    expect([...(reclusterMapItems(target, reason).get('b') ?? [])]).toEqual(['b']);
    // 19 is the limit itself, which already counts as ungrouped.
    expect(write(reclusterMapItems({ ...options, zoom: 19 }, reason))).toBe('a b c');
  },
);

/** The card covers x from 30 to 170 and y from 34 to 80. */
it.each([
  ['nothing', {}, false],
  ['a route under its corner', { line: [20, 60, 60, 20] }, true],
  ['a route that passes its corner', { line: [20, 40, 60, 0] }, false],
  ['a route from edge to edge, with no point of it below', { line: [0, 50, 300, 60] }, true],
  ['a route below its point', { line: [0, 95, 300, 95] }, false],
  ['somebody who rests', { line: [100, 50, 100, 50] }, true],
  ['a face beside it that is half covered', { face: [185, 50] }, true],
  ['a face further away', { face: [195, 50] }, false],
])(
  'the card of a campaign gives way to %s',
  (_, { line = [], face }: { line?: number[]; face?: number[] }, isHidden) => {
    // A row without a line must give an empty list, or the zeros here would become a route at the
    // origin. The route from (20, 40) to (60, 0) overlaps the card's range in x and y, so only the
    // test of the corners' sides rules it out.
    const [fromX = 0, fromY = 0, toX = 0, toY = 0] = line;
    const sights = {
      lines: line.length
        ? [
            [
              { x: fromX, y: fromY },
              { x: toX, y: toY },
            ],
          ]
        : [],
      faces: face ? [{ x: face[0] ?? 0, y: face[1] ?? 0 }] : [],
    };
    expect(hidesSights(at('a', 100, 'post'), sights)).toBe(isHidden);
  },
);
