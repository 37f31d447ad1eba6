import { expect, it } from 'vitest';
import { readPlayerState } from './playerState';

const playing = {
  error: null,
  ended: false,
  paused: false,
  readyState: 4,
  currentTime: 3,
  duration: 75,
};

it.each([
  ['playing', {}],
  ['buffering', { readyState: 2 }],
  ['paused', { paused: true }],
  ['ready', { paused: true, currentTime: 0 }],
  ['complete', { ended: true, currentTime: 75 }],
  ['idle', { readyState: 0, currentTime: 0, duration: Number.NaN }],
  ['playing', { ended: true, currentTime: 0, duration: 0 }],
  ['error', { error: {} as MediaError, ended: true }],
])('is %s with %o', (status, changes) => {
  expect(readPlayerState({ ...playing, ...changes }, undefined).status).toBe(status);
});

it('counts an unknown duration as 0', () => {
  const state = (duration: number) => readPlayerState({ ...playing, duration }, undefined);
  expect(state(Number.NaN).duration).toBe(0);
  expect(state(Number.POSITIVE_INFINITY).duration).toBe(0);
});
