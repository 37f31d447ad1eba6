/*
 * Runs the sale offer against an in-memory IndexedDB, with the dialog mocked and stubs registered
 * for the profile and the subscription. The day of the last offer is stored in the key-value box
 * opened for 'u1', so the days in the loop depend on each other and have to run in order.
 */
import 'fake-indexeddb/auto';
import { create } from '@bufbuild/protobuf';
import { expect, it, vi } from 'vitest';
import { userKeyValueCache } from '#/data/stores/keyValueCache';
import { UserBaseProfileSchema, UserType } from '#/proto/gen/peltra/person_pb';
import { registerService } from '#/services/locator';
import { UserProfileStore } from '#/services/userProfileStore';
import { UserStateService } from '#/services/userState';
import { showImageHeaderDialog } from '#/widgets/dialog/imageHeaderDialog';
import { showProfessionalSale } from './professionalSale';
import { isSaleDay } from './saleDays';

vi.mock('#/widgets/dialog/imageHeaderDialog', () => ({ showImageHeaderDialog: vi.fn() }));

/**
 * The profile stub reads this on each call, so a test can change the type midway.
 */
let userType = UserType.CLUB;
registerService(UserProfileStore, {
  getCurrentUserProfile: () => create(UserBaseProfileSchema, { id: 'u1', userType }),
} as never);
registerService(UserStateService, {
  hasActiveProfessionalSubscription: async () => true,
} as never);

it('shows the offer once on each day of the sale, and only to businesses and clubs', async () => {
  await userKeyValueCache.openKeyValueBox('u1');
  const daysShown: number[] = [];
  // Days 16 and 23 lie outside the sale, and the second 17 and 22 find their own day stored.
  for (const day of [16, 17, 17, 20, 22, 22, 23]) {
    vi.mocked(showImageHeaderDialog).mockClear();
    const morning = new Date(2024, 5, day, 9);
    if (isSaleDay(morning)) await showProfessionalSale(morning);
    if (vi.mocked(showImageHeaderDialog).mock.calls.length) daysShown.push(day);
  }
  expect(daysShown).toEqual([17, 20, 22]);

  userType = UserType.NORMAL;
  vi.mocked(showImageHeaderDialog).mockClear();
  // The stored day is the 22nd, so only the user type can stop this call.
  await showProfessionalSale(new Date(2024, 5, 21));
  expect(showImageHeaderDialog).not.toHaveBeenCalled();
});
