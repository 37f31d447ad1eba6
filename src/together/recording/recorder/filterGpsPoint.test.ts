/*
 * Checks the position filter case by case, both its decision and the remark it gives for the log.
 * Each case changes only what matters to it: the new point starts from `after`, and the situation
 * from a running workout 20 seconds old. Acceptance and remarks are independent, since a point can
 * be accepted and still be remarked on.
 */
import { expect, it } from 'vitest';
import { createEmptyTrackPoint, type TrackPoint } from '#/platform/location/trackPoint';
import { filterGpsPoint } from './filterGpsPoint';
import type { RecordingStatus } from './recordingStatus';

const start = Date.parse('2026-05-01T08:00:00+08:00');
const previous: TrackPoint = {
  longitude: 120.1,
  latitude: 30.2,
  time: new Date(start),
  elevationMeter: 100,
  speed: 1.3,
  bearing: 0,
  accuracy: 8,
};
const standing = { ...previous, speed: 0 };
/**
 * Walks north by 1e-5 degrees, about 1.1 m, per second. `changes` comes last, so a case can
 * override the latitude and make a jump or a standstill.
 */
const after = (seconds: number, changes: Partial<TrackPoint> = {}): TrackPoint => ({
  ...previous,
  latitude: 30.2 + seconds * 1e-5,
  time: new Date(start + seconds * 1000),
  ...changes,
});

/**
 * A case without a remark expects that there are none at all.
 */
type Case = [
  what: string,
  point: TrackPoint,
  situation: { status?: RecordingStatus; elapsedSeconds?: number; previous?: TrackPoint },
  isAccepted: boolean,
  remark?: string,
];

// Neighbouring cases mark the limits. An accuracy of 35 m passes at 10 elapsed seconds and fails
// at 11, unless the point is farther away than its error: 80e-5 degrees is about 89 m. A latitude
// of 30.2009 is about 100 m away, refused after 2 s while recording but accepted in a pause or
// when the previous position was itself bad.
it.each<Case>([
  ['a good position', after(2), {}, true],
  ['the same fix again', after(5, { latitude: 30.2 }), { status: 'none' }, false, '相同丢弃'],
  ['an unknown accuracy', after(2, { accuracy: -1 }), { status: 'none' }, false, '精度非法'],
  ['one too early', after(1), {}, false, '2s以内'],
  ['one from before', after(-3), {}, false, '2s以内'],
  ['one a second later, in a pause', after(1), { status: 'suspend' }, true],
  ['a bad one at the start', after(2, { accuracy: 35 }), { elapsedSeconds: 10 }, true],
  ['a bad one later', after(2, { accuracy: 35 }), { elapsedSeconds: 11 }, false, '精度太差'],
  [
    'a bad one that is farther away than its error',
    after(60, { latitude: 30.2 + 80e-5, accuracy: 35 }),
    {},
    true,
  ],
  ['one from the network', after(600, { latitude: 30.22, accuracy: 800 }), {}, false, '精度太差'],
  ['a jump of 100 m in 2 s', after(2, { latitude: 30.2009 }), {}, false, '移动太快'],
  ['a jump of 20 km in 4 min', after(240, { latitude: 30.38 }), {}, false, '移动太快'],
  ['a ride in a fast train', after(301, { latitude: 30.4 }), {}, true],
  ['a jump of 100 m in a pause', after(2, { latitude: 30.2009 }), { status: 'suspend' }, true],
  [
    'a good one after a bad one',
    after(2, { latitude: 30.2009 }),
    { previous: { ...previous, accuracy: 90 } },
    true,
  ],
  [
    'somebody who sits in a narrow street',
    after(60, { latitude: 30.2 + 30e-5, accuracy: 18, speed: 0 }),
    { previous: standing },
    false,
    '速度都是0',
  ],
  ['a very bad one at the start', after(2, { accuracy: 60 }), { elapsedSeconds: 5 }, false, '太差'],
  ['a bad one before the start', after(2, { accuracy: 60 }), { status: 'readying' }, true],
  ['no move', after(2, { speed: 0 }), { previous: standing }, false, '速度都是0'],
  ['no move at the start', after(2, { speed: 0 }), { previous: standing, elapsedSeconds: 8 }, true],
  ['a slow climb', after(40, { speed: 0 }), { previous: standing }, true],
  ['a leap upwards', after(2, { elevationMeter: 116 }), {}, true, '海拔相差超过15m'],
  ['a sudden hurry', after(2, { speed: 4 }), {}, true, '速度相差大于3倍'],
  ['a ride', after(2, { speed: 12 }), { previous: { ...previous, speed: 11 } }, true, '速度太快'],
  [
    'the first one of all',
    after(2),
    { previous: createEmptyTrackPoint(new Date(0)) },
    true,
    '海拔',
  ],
])('judges %s', (_, point, situation, isAccepted, remark) => {
  // 20 seconds lies past the lenient first 10, so the strict rules apply unless a case sets less.
  const usual = { status: 'ongoing' as const, elapsedSeconds: 20, previous };
  const answer = filterGpsPoint(point, { ...usual, ...situation });
  expect(answer.isAccepted).toBe(isAccepted);
  // Only the first remark is compared, and only by a part of its text, so further remarks don't
  // fail a case.
  if (remark) expect(answer.remarks[0]).toContain(remark);
  else expect(answer.remarks).toEqual([]);
});
