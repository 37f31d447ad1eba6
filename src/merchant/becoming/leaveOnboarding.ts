import { openClubHomePage } from '#/club/routes';
import { navigation } from '#/navigation/navigator';
import { ClubStuffRole } from '#/proto/gen/club_stuff_role_pb';
import { tellChange } from '#/services/changes';
import { getService } from '#/services/locator';
import { UserProfileStore } from '#/services/userProfileStore';
import { UserStateService } from '#/services/userState';
import {
  chooseIdentityRoute,
  createMerchantRoute,
  merchantStatusRoute,
  updateMerchantImageRoute,
} from '../routes';
import { forgetMerchantInfo } from '../shared/merchantInfoCache';

const steps: readonly unknown[] = [
  chooseIdentityRoute,
  createMerchantRoute,
  merchantStatusRoute,
  updateMerchantImageRoute,
];

/** Clears the cached account and refreshes other pages. */
export async function tellMerchantChange(): Promise<void> {
  await forgetMerchantInfo();
  tellChange('merchant', getService(UserProfileStore).getCurrentUserProfile()?.id ?? '');
}

/** Returns to the page from which the user started the application. */
export async function leaveOnboarding(): Promise<void> {
  const pages = navigation.getPages();
  const origin = pages.findLastIndex(({ route }) => !steps.includes(route));
  const count = pages.length - 1 - origin;
  if (!(await navigation.popPagesWithResult(undefined, count))) await navigation.goLocation('/');
}

/** Opens the club that the user has founded. Returns false when there is none. */
export async function openOwnClub(): Promise<boolean> {
  const { data: clubs = [] } = await getService(UserStateService).refreshStaffClubs();
  const own = clubs.find(({ role, clubId }) => role === ClubStuffRole.BOSS && clubId);
  if (own) void openClubHomePage(own.clubId, { scene: 'opened' });
  return own !== undefined;
}
