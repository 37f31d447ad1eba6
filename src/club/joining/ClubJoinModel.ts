import { peltraClient } from '#/data/clients';
import type { GetJoinClubStateResponse } from '#/proto/gen/peltra/club_member_pb';
import { PagedListViewModel } from '#/widgets/viewModel/PagedListViewModel';

/** The user's membership in a club. */
export class ClubJoinModel extends PagedListViewModel<GetJoinClubStateResponse> {
  constructor(private readonly clubId: string) {
    super();
  }

  protected load(): Promise<GetJoinClubStateResponse> {
    return peltraClient().callGetJoinClubState({ clubId: this.clubId });
  }

  /** Drops the old state after an error. This hides the button, since its action could be wrong. */
  protected override handleLoadError(error: unknown): void {
    this.setViewStateFailed(error);
  }
}
