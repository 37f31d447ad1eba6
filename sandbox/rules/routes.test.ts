/*
 * Tests the rules for what people add to a route, against collections in memory that hold a single
 * route, "ridge". The helpers send valid input by default, and a test overrides just the fields it
 * is about. The database is replaced before each test, so records don't carry over from one to the
 * next.
 */
import { beforeEach, expect, test } from 'vitest';
import { Collection, type StoredRecord } from '../records.ts';
import type { Route, RouteWorld } from '../world/routes.ts';
import * as routes from './routes.ts';

const now = Date.UTC(2025, 4, 1);
const picture = { id: 'photo', path: '/objects/photo', width: 4, height: 3 };
const route: Route = {
  id: 'ridge',
  categoryId: 'hiking',
  title: '山脊',
  description: '',
  cover: picture,
  creatorId: 'founder',
  createdAt: now,
  address: '',
  labelIds: [],
  ownLabels: [],
  stops: [],
};

/**
 * The callback does nothing, so the tests run without storage.
 */
const hold = <T extends StoredRecord>(records: T[] = []) => new Collection(records, () => {});

const openDb = () => ({
  routes: hold([route]),
  routePhotos: hold<RouteWorld['routePhotos'][number]>(),
  routeReports: hold<RouteWorld['routeReports'][number]>(),
  routeReplies: hold<RouteWorld['routeReplies'][number]>(),
  thumbUps: hold<RouteWorld['thumbUps'][number]>(),
  routeRatings: hold<RouteWorld['routeRatings'][number]>(),
  routeSuggestions: hold<RouteWorld['routeSuggestions'][number]>(),
});

let db: ReturnType<typeof openDb>;
beforeEach(() => {
  db = openDb();
});

/**
 * Ann's valid report on the ridge. `more` comes last, so it wins over the defaults.
 */
const report = (more = {}) =>
  routes.fileReport(
    db,
    { routeId: 'ridge', personId: 'ann', content: '有水', pictures: [], ...more },
    now,
  );
const reply = (reportId: string, more = {}) =>
  routes.addReply(db, { reportId, personId: 'ben', content: '谢谢', replyTo: '', ...more }, now);
/**
 * Suggests nothing by itself: the rules accept a difficulty of 0 in a suggestion, though not in a
 * rating.
 */
const suggestion = {
  routeId: 'ridge',
  personId: 'ann',
  addedLabelIds: [],
  removedLabelIds: [],
  addedOwnLabels: [],
  removedOwnLabels: [],
  difficulty: 0,
};

// The actions are functions because the table is built before `beforeEach` has set `db`. Each must
// throw an error with the given code; the message isn't compared.
test.each([
  ['a report that says nothing', 'NOTHING_SAID', () => report({ content: ' \n' })],
  ['a report of no route', 'ROUTE_NOT_FOUND', () => report({ routeId: 'sea' })],
  ['ten pictures', 'TOO_MANY_PICTURES', () => report({ pictures: Array(10).fill(picture) })],
  ['a reply to no report', 'REPORT_NOT_FOUND', () => reply('none')],
  ['an empty reply', 'NOTHING_SAID', () => reply(report().id, { content: '' })],
  [
    'an answer to a reply elsewhere',
    'COMMENT_NOT_FOUND',
    () => reply(report().id, { replyTo: reply(report().id).id }),
  ],
  ['six stars', 'BAD_DIFFICULTY', () => routes.rate(db, 'ridge', 'ann', 6)],
  ['no star', 'BAD_DIFFICULTY', () => routes.rate(db, 'ridge', 'ann', 0)],
  [
    'a label that nobody knows',
    'UNKNOWN_LABEL',
    () => routes.suggest(db, { ...suggestion, addedLabelIds: ['moon'] }, now),
  ],
  [
    'an empty label of their own',
    'BAD_LABEL',
    () => routes.suggest(db, { ...suggestion, addedOwnLabels: [' '] }, now),
  ],
  [
    'the same photo twice',
    'ALREADY_ADDED',
    () => {
      routes.addPhoto(db, 'ridge', 'ann', picture, now);
      // Only this second call is refused, because the photo's id is now taken.
      routes.addPhoto(db, 'ridge', 'ann', picture, now);
    },
  ],
])('refuses %s', (_, code, act) => {
  expect(act).toThrow(expect.objectContaining({ code }));
});

test('a repeated suggestion counts once', () => {
  for (const difficulty of [3, 3, 4]) routes.suggest(db, { ...suggestion, difficulty }, now);
  routes.suggest(db, { ...suggestion, difficulty: 3, personId: 'ben' }, now);
  // Ann's 3, 3 and 4 make two records, and Ben's 3 makes the third, since the person is part of
  // what is compared.
  expect(db.routeSuggestions.all()).toHaveLength(3);
});

test('a reply stays in its thread', () => {
  const { id } = report();
  const first = reply(id);
  const second = reply(id, { personId: 'cem', replyTo: first.id });
  const third = reply(id, { personId: 'ann', replyTo: second.id });
  // The third reply answers the second, yet gets the id of the first: threads are one level deep.
  // Who was answered is kept apart, in `repliedPersonId`.
  expect([first, second, third].map(({ threadId }) => threadId)).toEqual(['', first.id, first.id]);
  expect(third.repliedPersonId).toBe('cem');
});

test('a person can mark a report as useful once, and undo it', () => {
  const { id } = report();
  for (const person of ['ann', 'ben', 'ann']) routes.thumbUp(db, id, person);
  expect(db.thumbUps.all()).toHaveLength(2);
  routes.takeThumbUpBack(db, id, 'ann');
  // Taking back a mark that is already gone does no harm, and Ben's stays.
  routes.takeThumbUpBack(db, id, 'ann');
  expect(db.thumbUps.all()).toMatchObject([{ personId: 'ben' }]);
});

test('ratings raise the difficulty of a route, and each person counts once', () => {
  expect(routes.difficultyOf(db, route)).toBe(1);
  for (let time = 0; time < 9; time++) routes.rate(db, 'ridge', 'ann', 5);
  // Ann's nine ratings count as one: (1 × 5 + 5) / 6 is 1.67, so 2. Counted nine times, they would
  // give 50 / 14, so 4.
  expect(routes.difficultyOf(db, route)).toBe(2);
  // Each letter is a person, so there are now eleven ratings of 5: (5 + 55) / 16 is 3.75, so 4.
  for (const person of 'bcdefghijk') routes.rate(db, 'ridge', person, 5);
  expect(routes.difficultyOf(db, route)).toBe(4);
});

test.each([
  [2_000, 0, 1],
  [4_000, 150, 2],
  [9_000, 390, 3],
  [12_000, 600, 4],
  [17_000, 520, 5],
])('%i metres with %i of climb have %i stars', (metres, climb, stars) => {
  // The efforts are 2, 5.5, 12.9, 18 and 22.2, one in each band between the limits 5, 9, 14 and
  // 20.
  expect(routes.estimateDifficulty({ metres, climb })).toBe(stars);
});
