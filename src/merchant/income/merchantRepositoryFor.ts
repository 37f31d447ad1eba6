import { getService } from '#/services/locator';
import { UserStateService } from '#/services/userState';
import { MerchantRepository } from '../shared/MerchantRepository';

/** An empty id stands for the club that the user acts for. */
export const merchantRepositoryFor = (clubId: string): MerchantRepository =>
  new MerchantRepository(clubId || getService(UserStateService).currentClubId);
