import { peltraClient } from '#/data/clients';
import { ClubMemberState } from '#/proto/gen/peltra/club_member_pb';
import type { GetClubInfoResponse } from '#/proto/gen/peltra/club_pb';
import { showConfirmDialog } from '#/widgets/dialog/confirmDialog';
import { showTextToast, showToastWithOptions } from '#/widgets/toast/toasts';
import { changeClub } from '../shared/changeClub';
import { ClubWelcomeCard } from './ClubWelcomeCard';

export type JoinableClub = Pick<GetClubInfoResponse, 'clubId' | 'profile' | 'joinClubNeedVerify'>;

const welcomeDuration = 2000;

/** Resolves with true after a success. */
export const joinClub = ({ clubId, profile }: JoinableClub): Promise<boolean> =>
  changeClub(
    clubId,
    async ({ timeoutMs }) => {
      const { memberIndex } = await peltraClient().callUserJoinClub({ clubId }, { timeoutMs });
      // The club may have begun to review people since this page was loaded.
      const isApplying = await peltraClient()
        .callGetJoinClubState({ clubId })
        .then(
          ({ state }) => state === ClubMemberState.APPLYING,
          () => false,
        );
      return { memberIndex, isApplying };
    },
    ({ memberIndex, isApplying }) =>
      isApplying
        ? showTextToast('俱乐部正在审核中~')
        : showToastWithOptions({
            text: '',
            content: <ClubWelcomeCard club={profile} memberIndex={memberIndex} />,
            duration: welcomeDuration,
          }),
  );

/** Resolves with true if the club has received the application. */
export const applyToClub = (clubId: string, reason: string): Promise<boolean> =>
  changeClub(clubId, async ({ timeoutMs }) => {
    try {
      await peltraClient().callUserJoinClub({ clubId, reason }, { timeoutMs });
    } catch (error) {
      // The answer may have been lost. The club accepts no second application, so check the state.
      const { state } = await peltraClient().callGetJoinClubState({ clubId });
      if (state !== ClubMemberState.APPLYING) throw error;
    }
  });

/** Asks for a confirmation first. Resolves with true after a success. */
export async function quitClub(clubId: string): Promise<boolean> {
  const answer = await showConfirmDialog('你真的要和TA散了吗', { message: '主理人会伤心的T.T' });
  if (answer !== 'right') return false;
  return changeClub(clubId, ({ timeoutMs }) =>
    peltraClient().callUserQuitClub({ clubId }, { timeoutMs }),
  );
}
