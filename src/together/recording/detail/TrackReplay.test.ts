/*
 * Checks how the replay draws a track over time: it waits for the map, draws for four seconds,
 * shows everything at once when there is nothing to animate, and stops on disposal. Fake timers
 * drive both the clock and the frames, and real map lines collect the points, so the tests can
 * read what was drawn at a chosen moment.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { EventBroadcaster } from '#/platform/location/eventBroadcaster';
import type { Coordinates } from '#/platform/location/geoPoint';
import { MapLine } from '#/platform/map/MapLine';
import { TrackReplay } from './TrackReplay';

beforeEach(() => {
  vi.useFakeTimers();
  vi.stubGlobal('matchMedia', () => ({ matches: false }));
  // Frames become timers of 16 ms, so advancing the fake time also draws.
  vi.stubGlobal('requestAnimationFrame', (draw: () => void) => setTimeout(draw, 16));
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

const toStretch = (...longitudes: number[]): Coordinates[] =>
  longitudes.map((longitude) => ({ longitude, latitude: 30 }));

/**
 * Starts a replay and keeps its lines in the order they were added, so the index of a line is also
 * the index of its stretch.
 */
function replay(way: Coordinates[][]) {
  const lines: MapLine[] = [];
  const completions = new EventBroadcaster<boolean>();
  const addLine = (look: ConstructorParameters<typeof MapLine>[0]) => {
    const line = new MapLine(look, undefined, () => {});
    lines.push(line);
    return line;
  };
  const model = new TrackReplay({ addLine, completions }, way);
  model.onStart();
  const listEnds = () => lines.map(({ points }) => points.at(-1)?.longitude);
  return { model, completions, lines, listEnds };
}

it('draws the sections before and after a pause once the map is ready, and ends with the whole track', async () => {
  // Both stretches are 4 long, and the gap from 4 to 10 doesn't count. A quarter of the total 8
  // ends at 2; three quarters is 6, the whole first stretch and 2 of the second, so it ends at 12.
  const way = [toStretch(0, 1, 4), toStretch(10, 14)];
  const { model, completions, lines, listEnds } = replay(way);
  await vi.advanceTimersByTimeAsync(500);
  expect([model.share.getValue(), lines.length]).toEqual([0, 0]);

  completions.emit(true);
  await vi.advanceTimersByTimeAsync(1000);
  expect(model.share.getValue()).toBeCloseTo(0.25, 1);
  expect(listEnds()).toEqual([expect.closeTo(2, 0)]);
  await vi.advanceTimersByTimeAsync(2000);
  expect(listEnds()).toEqual([4, expect.closeTo(12, 0)]);

  await vi.advanceTimersByTimeAsync(2000);
  expect(model.share.getValue()).toBe(1);
  for (const [index, stretch] of way.entries()) {
    const longitudes = lines[index]?.points.map(({ longitude }) => longitude) ?? [];
    // Sorted points prove that the line never runs backwards when a temporary end is replaced.
    expect(longitudes).toEqual(longitudes.toSorted((one, other) => one - other));
    expect(longitudes).toEqual(expect.arrayContaining(stretch.map(({ longitude }) => longitude)));
  }
});

it.each([
  ['without a way', [], false],
  ['for people who want nothing to move', [toStretch(0, 1)], true],
])('shows the total at once %s', async (_, way, matches) => {
  vi.stubGlobal('matchMedia', () => ({ matches }));
  const { model, listEnds } = replay(way);
  await vi.advanceTimersByTimeAsync(0);
  expect(model.share.getValue()).toBe(1);
  expect(listEnds()).toEqual(way.map(() => 1));
});

it('stops when its page closes', async () => {
  const { model, lines } = replay([toStretch(0, 1)]);
  await vi.advanceTimersByTimeAsync(2000);
  // From here on the next frame returns before it draws or asks for another one.
  model.dispose();
  const drawn = lines[0]?.length;
  await vi.advanceTimersByTimeAsync(2000);
  expect(lines[0]?.length).toBe(drawn);
});
