import { peltraClient } from '#/data/clients';
import { getService } from '#/services/locator';
import { UserStateService } from '#/services/userState';
import { PagedListViewModel } from '#/widgets/viewModel/PagedListViewModel';

interface Counts {
  unreadOrders: number;
  openApplications: number;
}

/** The badges of the two message lists of a club. */
export class ClubMessageCounts extends PagedListViewModel<Counts> {
  constructor(private readonly clubId: string) {
    super();
  }

  /** Doesn't load here: the page calls `recount` whenever it appears. */
  override onStart(): void {}

  /** Also refreshes the badge on the main page. */
  readonly recount = async (): Promise<void> => {
    await Promise.all([this.refresh(), getService(UserStateService).refreshClubMessages()]);
  };

  protected async load(): Promise<Counts> {
    const { clubId } = this;
    const client = peltraClient();
    // Every page of the list contains the total, so one item is enough.
    const applications = { clubId, applying: true, pagination: { cursor: '', limit: 1 } };
    const [{ unreadCount }, { totalCount }] = await Promise.all([
      client.callGetParticipatedRecordUnreadCount({ clubId }),
      client.callListMembersOfClub(applications),
    ]);
    return { unreadOrders: unreadCount, openApplications: totalCount };
  }

  /** Keeps the last counts. */
  protected override handleLoadError(): void {}
}
