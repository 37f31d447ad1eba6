/*
 * Pages through the people banned from a club and lifts a ban after a confirmation. A confirmed
 * change removes the person from the loaded items; otherwise the list is loaded again.
 */
import { peltraClient } from '#/data/clients';
import type { UserBaseProfile } from '#/proto/gen/peltra/person_pb';
import { BlockUserType } from '#/proto/gen/peltra/profile_pb';
import { showConfirmDialog } from '#/widgets/dialog/confirmDialog';
import { buildSuccessToastOptions } from '#/widgets/toast/successToast';
import { showToastWithOptions } from '#/widgets/toast/toasts';
import { CursorPagedViewModel, type FetchedPage } from '#/widgets/viewModel/CursorPagedViewModel';
import { changeClub } from '../shared/changeClub';

/**
 * Shared by the listing and the unblocking request, so that the ban being lifted is of the same
 * kind as the ones listed.
 */
const blockType = BlockUserType.CLUB_BAN_USER;

export class ClubBlockListViewModel extends CursorPagedViewModel<UserBaseProfile> {
  constructor(private readonly clubId: string) {
    super();
  }

  readonly unblock = async ({ id }: UserBaseProfile): Promise<void> => {
    const answer = await showConfirmDialog('确定要将他移出黑名单吗？', {
      message: '对方将可以参加你的活动，并与你互动。',
    });
    // Any answer other than the right button, such as closing the dialog, leaves the ban in place.
    if (answer !== 'right') return;
    const hasChanged = await changeClub(
      this.clubId,
      (options) => peltraClient().callUnblockUser({ id, blockType }, options),
      () => {
        showToastWithOptions(buildSuccessToastOptions('已移除黑名单', 'TA可以继续和你一起玩了~'));
        // Takes the person out of the loaded items without fetching the pages again.
        this.removeItems((person) => person.id === id);
      },
    );
    // Without a confirmed change the loaded list may differ from the server's, so it is fetched
    // anew.
    if (!hasChanged) await this.refresh();
  };

  protected async fetchPage(cursor: string, limit: number): Promise<FetchedPage<UserBaseProfile>> {
    const { clubId } = this;
    const request = { pagination: { cursor, limit }, blockType };
    const { blockedUsers, nextCursor } = await peltraClient().callGetBlockList(request, { clubId });
    return { items: blockedUsers, nextCursor };
  }
}
