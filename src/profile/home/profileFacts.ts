import { peltraClient } from '#/data/clients';
import type { MerchantStatusPageArgs } from '#/merchant/routes';
import { MerchantRepository } from '#/merchant/shared/MerchantRepository';
import { describeRefusal, isMerchantReviewFailed } from '#/merchant/shared/reviewedAccount';
import { clubLatestCampaigns } from '#/post/shared/campaignFacts';
import type { GetMerchantInfoResponse } from '#/proto/gen/peltra/merchant_pb';
import type { UserBaseProfile } from '#/proto/gen/peltra/person_pb';
import { followChanges } from '#/services/changes';
import { getService } from '#/services/locator';
import { UserStateService } from '#/services/userState';
import { AnswerCache } from '#/widgets/viewModel/AnswerCache';
import { findClubId } from './clubTexts';

/** By person: with how many others they have been out. */
export const playerCounts = new AnswerCache(async (uid) => {
  const { statInfo } = await peltraClient().callGetUserStatistics({ uid });
  return statInfo?.togetherPlayerCount ?? 0;
});

/** By person: how many clubs they belong to. */
export const joinedClubCounts = new AnswerCache(async (userId) => {
  const { joinedClubCount } = await peltraClient().callGetUserJoinedClubCount({ userId });
  return joinedClubCount;
});

/** By club. Of the one that the person acts for the phone also knows without a network. */
export const clubInfos = new AnswerCache(async (clubId) => {
  const userState = getService(UserStateService);
  if (clubId === userState.currentClub.getValue()?.clubId) {
    const { data } = await userState.loadManagedClubAndSetHeader({ refresh: true });
    if (data?.info?.clubId === clubId) return data.info;
  }
  return peltraClient().callGetClubInfo({ clubId });
});

interface ClubAccount {
  refusal: MerchantStatusPageArgs | undefined;
  earned: string | undefined;
}

/**
 * By club: what its founder has earned, or why their account was refused. What can't be read stays as it was
 * known, or is left out.
 */
export const clubAccounts: AnswerCache<ClubAccount> = new AnswerCache(async (clubId) => {
  const merchant = new MerchantRepository(clubId);
  const known = clubAccounts.peek(clubId);
  const [refusal, earned] = await Promise.all([
    merchant.loadMerchantInfo().then(findRefusal, () => known?.refusal),
    merchant.loadAccount().then(
      ({ summaryIncome }) => summaryIncome || '0.00',
      () => known?.earned,
    ),
  ]);
  return { refusal, earned };
});

/** The rest of the answer holds a bank number. */
const findRefusal = (info: GetMerchantInfoResponse) =>
  isMerchantReviewFailed(info) ? describeRefusal(info, 'profile') : undefined;

export function refreshFacts(userId: string): void {
  for (const counts of [playerCounts, joinedClubCounts]) {
    counts.forget(userId);
    void counts.get(userId);
  }
  clubInfos.refresh();
  clubAccounts.refresh();
}

const patienceMs = 500;

/** Lets what stands around a profile come together with it, but not for long. */
export async function awaitFacts(user: UserBaseProfile): Promise<void> {
  const clubId = findClubId(user);
  const facts = [playerCounts.get(user.id), joinedClubCounts.get(user.id)];
  const clubFacts = clubId ? [clubInfos.get(clubId), clubLatestCampaigns.get(clubId)] : [];
  const patience = new Promise((resolve) => setTimeout(resolve, patienceMs));
  await Promise.race([Promise.all([...facts, ...clubFacts]), patience]);
}

followChanges(({ subject, id }) => {
  if (subject === 'club') {
    clubInfos.forget(id);
    joinedClubCounts.refresh();
  }
  if (subject === 'merchant') clubAccounts.refresh();
  if (subject === 'campaign') clubInfos.refresh();
});
