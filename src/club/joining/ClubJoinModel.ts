import { peltraClient } from '#/data/clients';
import type { GetJoinClubStateResponse } from '#/proto/gen/peltra/club_member_pb';
import { PagedListViewModel } from '#/widgets/viewModel/PagedListViewModel';

/** How the person stands with a club. */
export class ClubJoinModel extends PagedListViewModel<GetJoinClubStateResponse> {
  constructor(private readonly clubId: string) {
    super();
  }

  protected load(): Promise<GetJoinClubStateResponse> {
    return peltraClient().callGetJoinClubState({ clubId: this.clubId });
  }

  /** What the button would do is unknown then, so there is none until the next answer. */
  protected override handleLoadError(error: unknown): void {
    this.setViewStateFailed(error);
  }
}
