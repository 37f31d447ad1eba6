/*
 * Tests the simulated walkers on a fake clock and a new world in a temporary folder. The tests set
 * a position or join a team, let seconds pass so that the walkers' interval fires, and read the
 * result from the shared positions.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { Position } from '../map/ground.ts';
import { openDatabase } from '../records.ts';
import { positionsOf } from '../rules/positions.ts';
import { findTeamOf, joinTeam } from '../rules/teams.ts';
import { createWorld, type WorldDatabase } from '../world/index.ts';
import { walkingTeamId } from '../world/teams.ts';
import { Walkers } from './Walkers.ts';

/**
 * Ids that start with "u-" belong to real users, so the walkers leave this person alone.
 */
const me = 'u-newcomer';
let folder: string;
let database: WorldDatabase;
let walkers: Walkers;

beforeEach(() => {
  // Comes first, so that the interval and all times use the fake clock.
  vi.useFakeTimers();
  folder = mkdtempSync(join(tmpdir(), 'peltra-walkers-'));
  database = openDatabase(folder, createWorld);
  walkers = new Walkers(database);
});
afterEach(() => {
  // Clears the interval while the fake timers that created it are still in place.
  walkers.stop();
  vi.useRealTimers();
  rmSync(folder, { recursive: true });
});

const standAt = (at: Position) =>
  positionsOf(database).place(me, { at, time: Date.now(), elevationMeter: 0, speed: 0 });
const listNear = () => positionsOf(database).listPeopleNear(me);

test.each<[string, Position, number]>([
  ['on a route', [120.1162, 30.2105], 4],
  ['in town', [120.21, 30.25], 4],
  ['in the open country', [120.05, 30.4], 4],
  ['outside the land', [116.4, 39.9], 0],
])('a user in a workout %s has company that moves', (_, at, count) => {
  walkers.accompany([me]);
  standAt(at);
  vi.advanceTimersByTime(5000);
  // Being on the map isn't enough: the timer runs, but company comes only with a workout.
  expect(listNear()).toEqual([]);
  expect(vi.getTimerCount()).toBe(1);

  positionsOf(database).beginWorkout(me, 'mine');
  // One tick brings all four, starting about 40, 90, 140 and 190 metres along the line from the
  // meeting point.
  vi.advanceTimersByTime(1000);
  const before = listNear();
  expect(before).toHaveLength(count);
  expect(before.filter(({ metres }) => metres > 600)).toEqual([]);
  vi.advanceTimersByTime(5000);
  for (const { personId, at: start } of before) {
    expect(positionsOf(database).find(personId)?.at).not.toEqual(start);
  }

  // Without phones the walkers vanish at once, with no further tick.
  walkers.accompany([]);
  expect([listNear().length, vi.getTimerCount()]).toEqual([0, 0]);
});

test('a team is on its way, and sometimes changes its route', () => {
  const team = joinTeam(database, me, walkingTeamId);
  walkers.accompany([me]);
  vi.advanceTimersByTime(1000);
  const mates = team.memberIds.filter((id) => id !== me);
  const isOut = (id: string) => positionsOf(database).find(id) !== undefined;
  expect(mates.map(isOut)).toEqual(mates.map(() => true));
  // Five minutes exceed the four between two route changes, but not twice that, so the route
  // changes once.
  vi.advanceTimersByTime(300_000);
  expect(findTeamOf(database, me)?.routeId).not.toBe(team.routeId);

  // A walker stops when a user logs in as them.
  const [first = ''] = mates;
  // A session makes this teammate a real user, and the next tick takes just them off the map.
  database.sessions.put({ id: 'token', personId: first, chatSignature: '' });
  vi.advanceTimersByTime(1000);
  expect(mates.filter(isOut)).toEqual(mates.slice(1));
});
