import { getService } from '#/services/locator';
import { UserStateService } from '#/services/userState';
import { MerchantRepository } from '../shared/MerchantRepository';

/** The club's, or those of the club that the person acts for when a page came without one. */
export const openBooks = (clubId: string): MerchantRepository =>
  new MerchantRepository(clubId || getService(UserStateService).currentClubId);
