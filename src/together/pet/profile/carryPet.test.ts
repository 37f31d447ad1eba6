/*
 * Checks how carryPet deals with open workouts, using a small fake backend instead of the network.
 * The fake refuses the pet while its list of workouts isn't empty and records the calls, so the
 * tests can compare their exact order.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { ApiCallError } from '#/data/errors';
import { showConfirmDialog } from '#/widgets/dialog/confirmDialog';
import { carryPet } from './carryPet';

/** Refuses another pet while a workout is open. With `isStuck`, the workout can't be cancelled. */
const backend = vi.hoisted(() => ({ open: [] as string[], isStuck: false, calls: [] as string[] }));
vi.mock('#/widgets/dialog/confirmDialog');
vi.mock('#/data/clients', () => ({
  petClient: () => ({
    async callUpdateEquippedPet({ petId }: { petId: string }) {
      backend.calls.push(`carry ${petId}`);
      if (backend.open.length > 0) throw new ApiCallError(412, {}, 'WORKOUT_OPEN', '运动中');
    },
  }),
  togetherClient: () => ({
    callGetCurrentActivity: async () => ({ activity: backend.open[0] && { id: backend.open[0] } }),
    async callCancelActivity({ activityId }: { activityId: string }) {
      backend.calls.push(`cancel ${activityId}`);
      if (!backend.isStuck) backend.open.shift();
    },
  }),
}));

beforeEach(() => {
  // Object.assign keeps the same object, which the mocked clients refer to.
  Object.assign(backend, { open: ['first', 'second'], isStuck: false, calls: [] });
  vi.mocked(showConfirmDialog).mockReset().mockResolvedValue('right');
});

it('ends all open workouts and then takes the pet along', async () => {
  expect(await carryPet('fox')).toBe(true);
  // The first try is refused, each cancel removes one workout, and the second try succeeds. One
  // question covers both workouts.
  expect(backend.calls).toEqual(['carry fox', 'cancel first', 'cancel second', 'carry fox']);
  expect(showConfirmDialog).toHaveBeenCalledTimes(1);
});

it('changes nothing if the user continues the workout', async () => {
  vi.mocked(showConfirmDialog).mockResolvedValue('left');
  expect(await carryPet('fox')).toBe(false);
  expect(backend.calls).toEqual(['carry fox']);
});

it('fails if the workout stays open', async () => {
  backend.isStuck = true;
  await expect(carryPet('fox')).rejects.toThrow('上次运动没有结束');
  // The second look finds "first" again, so carryPet gives up instead of cancelling it forever.
  expect(backend.calls).toEqual(['carry fox', 'cancel first']);
});
