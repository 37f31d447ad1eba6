/*
 * Tests how the workout feed merges the unsent workouts of the phone with those of the backend,
 * both of which are mocked. Sending changes the mocked phone storage, so each test starts from a
 * restored one.
 */
import { create } from '@bufbuild/protobuf';
import { afterEach, expect, it, vi } from 'vitest';
import { newNetworkError } from '#/data/errors';
import { ActivitySchema } from '#/proto/gen/together_pb';
import { Workouts } from './feeds';

/**
 * Vitest moves vi.mock above the imports, so what the mock factories use has to be hoisted as
 * well.
 */
const phone = vi.hoisted(() => ({ unsent: ['new', 'old'] }));
const backend = vi.hoisted(() => ({ list: vi.fn() }));
vi.mock('#/data/clients', () => ({
  togetherClient: () => ({ callListActivitiesByUser: backend.list }),
}));
vi.mock('#/together/recording/shared/unsentWorkouts', () => ({
  listUnsentWorkouts: async () => phone.unsent.map((id) => create(ActivitySchema, { id })),
  sendWorkout: async (_: string, id: string) => {
    phone.unsent = phone.unsent.filter((unsent) => unsent !== id);
  },
}));

/**
 * An empty nextCursor goes with each answer, as these tests need a single page.
 */
const answer = (...ids: string[]) => ({
  items: ids.map((id) => ({ activity: create(ActivitySchema, { id }) })),
  nextCursor: '',
});
const idsOf = ({ viewState }: Workouts) => viewState.data?.items.map(({ workout }) => workout.id);

afterEach(() => {
  phone.unsent = ['new', 'old'];
});

it('lists unsent workouts first, only on the own profile, until the backend has them', async () => {
  backend.list.mockResolvedValue(answer('sent'));
  const [own, other] = [new Workouts('me', true), new Workouts('you', false)];
  await Promise.all([own.refresh(), other.refresh()]);
  expect(idsOf(own)).toEqual(['new', 'old', 'sent']);
  expect(idsOf(other)).toEqual(['sent']);

  // The backend lists the sent workout under another id, so the check proves that the unsent entry
  // is gone and not merely hidden as a duplicate.
  backend.list.mockResolvedValue(answer('new at the backend', 'sent'));
  await own.send('new');
  expect(idsOf(own)).toEqual(['old', 'new at the backend', 'sent']);
});

it('shows unsent workouts without a network, and the others when it is back', async () => {
  backend.list.mockRejectedValue(newNetworkError('offline'));
  const workouts = new Workouts('me', true);
  await workouts.refresh();
  expect(idsOf(workouts)).toEqual(['new', 'old']);
  expect(workouts.viewState.data?.loadFailed).toBe(true);

  // The failed first page left a special cursor behind, so loading the next page asks for the
  // first one again and puts the unsent workouts in front once.
  backend.list.mockResolvedValue(answer('sent'));
  await workouts.loadNextPage();
  expect(idsOf(workouts)).toEqual(['new', 'old', 'sent']);
});
