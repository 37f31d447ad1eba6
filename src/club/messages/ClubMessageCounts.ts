import { peltraClient } from '#/data/clients';
import { getService } from '#/services/locator';
import { UserStateService } from '#/services/userState';
import { PagedListViewModel } from '#/widgets/viewModel/PagedListViewModel';

interface Counts {
  unreadOrders: number;
  openApplications: number;
}

/** What waits for those who run a club, behind the two doors of its messages. */
export class ClubMessageCounts extends PagedListViewModel<Counts> {
  constructor(private readonly clubId: string) {
    super();
  }

  /** The page counts whenever it appears. */
  override onStart(): void {}

  /** Here, and on the main page beneath. */
  readonly recount = async (): Promise<void> => {
    await Promise.all([this.refresh(), getService(UserStateService).refreshClubMessages()]);
  };

  protected async load(): Promise<Counts> {
    const { clubId } = this;
    const client = peltraClient();
    // Every answer brings the number of them all.
    const applications = { clubId, applying: true, pagination: { cursor: '', limit: 1 } };
    const [{ unreadCount }, { totalCount }] = await Promise.all([
      client.callGetParticipatedRecordUnreadCount({ clubId }),
      client.callListMembersOfClub(applications),
    ]);
    return { unreadOrders: unreadCount, openApplications: totalCount };
  }

  /** The counts stay as last seen. */
  protected override handleLoadError(): void {}
}
