/*
 * Checks which follow action is offered for another person, for oneself and for incomplete or
 * deactivated profiles.
 */
import { expect, it } from 'vitest';
import { UserStatus } from '#/proto/gen/peltra/person_pb';
import { computeFollowState } from './followState';

const { ACTIVE, DEACTIVATED } = UserStatus;

// A deactivated person cannot be newly followed, but an existing follow still yields `followed`,
// so that it can be undone.
it.each([
  ['follow', { id: 'other', status: ACTIVE }, false],
  ['followed', { id: 'other', status: ACTIVE }, true],
  ['none', { id: 'own', status: ACTIVE }, false],
  ['none', { id: '', status: ACTIVE }, false],
  ['none', undefined, false],
  ['none', { id: 'other', status: DEACTIVATED }, false],
  ['followed', { id: 'other', status: DEACTIVATED }, true],
])('offers %s for %j, following: %s', (expected, base, following) => {
  expect(computeFollowState({ base, following }, 'own')).toBe(expected);
});
