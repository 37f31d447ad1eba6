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
import { findClubId } from './profileClub';

/** By user id: the number of people who have taken part in the same campaigns. */
export const playerCounts = new AnswerCache(async (uid) => {
  const { statInfo } = await peltraClient().callGetUserStatistics({ uid });
  return statInfo?.togetherPlayerCount ?? 0;
});

/** By user id: the number of their clubs. */
export const joinedClubCounts = new AnswerCache(async (userId) => {
  const { joinedClubCount } = await peltraClient().callGetUserJoinedClubCount({ userId });
  return joinedClubCount;
});

/** By club id. The current club is also cached on the phone. */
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

/** By club id: the total income, or why the merchant account was refused. After a failure the old values stay. */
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

/** Keeps only the refusal, since the answer also has a bank account number. */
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

const factsTimeoutMs = 500;

/** Waits for the counts and the club, so that the profile appears as a whole, but only for a short time. */
export async function awaitFacts(user: UserBaseProfile): Promise<void> {
  const clubId = findClubId(user);
  const facts = [playerCounts.get(user.id), joinedClubCounts.get(user.id)];
  const clubFacts = clubId ? [clubInfos.get(clubId), clubLatestCampaigns.get(clubId)] : [];
  const timeout = new Promise((resolve) => setTimeout(resolve, factsTimeoutMs));
  await Promise.race([Promise.all([...facts, ...clubFacts]), timeout]);
}

followChanges(({ subject, id }) => {
  if (subject === 'club') {
    clubInfos.forget(id);
    joinedClubCounts.refresh();
  }
  if (subject === 'merchant') clubAccounts.refresh();
  if (subject === 'campaign') clubInfos.refresh();
});
