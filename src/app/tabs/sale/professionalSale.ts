/*
 * Offers the sale in a dialog and opens the paywall if the user accepts. The sale dates aren't
 * checked here, so a caller has to test them first.
 */
import { settings } from '#/app/settings';
import { openCreatePostPaywall } from '#/club/routes';
import { userKeyValueCache } from '#/data/stores/keyValueCache';
import { UserType } from '#/proto/gen/peltra/person_pb';
import { getService } from '#/services/locator';
import { UserProfileStore } from '#/services/userProfileStore';
import { UserStateService } from '#/services/userState';
import { showImageHeaderDialog } from '#/widgets/dialog/imageHeaderDialog';
import saleUrl from '../../assets/professional_sale.svg';

/** In seconds. */
const lastShownKey = 'ads_618_professional_key';

/** Shows the offer at most once a day, and only to businesses and clubs. */
export async function showProfessionalSale(now = new Date()): Promise<void> {
  const profile = getService(UserProfileStore).getCurrentUserProfile();
  // Relies on the numeric order of the enum: NORMAL and every type below it are left out.
  if (!profile || profile.userType <= UserType.NORMAL) return;
  if (profile.id === settings.saleFreeUserId) return;

  const cache = userKeyValueCache.box;
  // If nothing is stored, undefined gives an invalid date and null one around the start of 1970,
  // so neither matches today.
  const lastShown = Number(await cache.getKeyValue(lastShownKey));
  if (new Date(lastShown * 1000).toDateString() === now.toDateString()) return;
  // Stored before the dialog opens, so a later call on the same day stops above even while the
  // dialog is still open.
  await cache.putKeyValue(lastShownKey, Math.floor(now.getTime() / 1000));

  // A failed check counts as no subscription and still shows the offer.
  const isRenewal = await getService(UserStateService)
    .hasActiveProfessionalSubscription()
    .catch(() => false);
  const buttonLabel = isRenewal ? '立即续费' : '立即开通';
  const answer = await showImageHeaderDialog(saleUrl, { buttonLabel, sideMargin: 40 });
  if (answer === 'right') await openCreatePostPaywall({ fromClubPage: true });
}
