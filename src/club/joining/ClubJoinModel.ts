import { peltraClient } from '#/data/clients';
import { ClubMemberState, type GetJoinClubStateResponse } from '#/proto/gen/peltra/club_member_pb';
import { showTextToast } from '#/widgets/toast/toasts';
import { PagedListViewModel } from '#/widgets/viewModel/PagedListViewModel';

/** The user's membership in a club. */
export class ClubJoinModel extends PagedListViewModel<GetJoinClubStateResponse> {
  constructor(private readonly clubId: string) {
    super();
  }

  /** Tells a refusal: the button only offers to join again. */
  override setViewStateSuccess(membership: GetJoinClubStateResponse): void {
    const wasApplying = this.viewState.data?.state === ClubMemberState.APPLYING;
    if (wasApplying && membership.state === ClubMemberState.REJECTED) {
      showTextToast('申请没有通过');
    }
    super.setViewStateSuccess(membership);
  }

  protected load(): Promise<GetJoinClubStateResponse> {
    return peltraClient().callGetJoinClubState({ clubId: this.clubId });
  }

  /** Drops the old state after an error. This hides the button, since its action could be wrong. */
  protected override handleLoadError(error: unknown): void {
    this.setViewStateFailed(error);
  }
}
