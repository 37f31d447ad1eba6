import type { ViewState } from '#/data/viewState';
import type { CreatePostPreCheckResponse } from '#/proto/gen/peltra/campaign_editing_pb';
import type {
  GetClubInfoResponse,
  ListClubMessageSummaryResponse,
} from '#/proto/gen/peltra/club_pb';
import type { StuffClub } from '#/proto/gen/peltra/club_stuff_pb';
import type { GetStatusResponse } from '#/proto/gen/subscription_pb';
import { serviceKey } from './locator';
import type { ValueNotifier } from './notifier';

/** The club in whose name the person works; its information may have failed to load. */
export interface ManagedClub {
  club: StuffClub;
  info: GetClubInfoResponse | undefined;
}

/** What belongs to the signed-in person: loaded after login, reset at logout. */
export interface UserStateService {
  /** Travels with every backend call. Empty when the person manages no club; changed by `setCurrentClubHeader`. */
  currentClubId: string;
  /** The clubs that the person works for, as far as they are known. */
  readonly managedClubs: ValueNotifier<readonly StuffClub[]>;
  /** The one of them that the person acts for. */
  readonly currentClub: ValueNotifier<StuffClub | undefined>;
  /** What waits in each of these clubs: as last seen, then as the backend tells. */
  readonly clubMessages: ValueNotifier<ViewState<ListClubMessageSummaryResponse>>;
  /** Unread messages of them all. */
  readonly clubMessageCount: ValueNotifier<number>;

  loadUserStateForUser(userId: string): Promise<void>;
  reset(): void;

  /**
   * Success without data when the person manages no club. A load that fails changes neither the
   * choice nor the header.
   */
  loadManagedClubAndSetHeader(options?: {
    refresh?: boolean;
  }): Promise<ViewState<ManagedClub | undefined>>;
  /** Settles with the first try. After a failure what was known stays, and more tries follow. */
  refreshClubMessages(): Promise<void>;
  /** The clubs as last seen, at once; a newer list follows in `managedClubs`. */
  refreshStaffClubs(): Promise<ViewState<StuffClub[]>>;
  /** From a success on, every call is made for this club. */
  switchCurrentClub(clubId: string): Promise<ViewState<StuffClub>>;
  /** For a club that was founded a moment ago, which no list names yet. */
  actForNewClub(clubId: string): Promise<ViewState<StuffClub>>;
  /** Whether the person may publish a campaign, or found a club to do so. */
  checkCreatePost(): Promise<ViewState<CreatePostPreCheckResponse>>;

  /** Of the current club. Asked once, until the club changes; failures reach the caller. */
  getClubSubscriptionStatus(): Promise<GetStatusResponse>;
  /** Asks anew, after a purchase for instance. */
  refreshClubSubscriptionStatus(): Promise<GetStatusResponse>;
  hasActiveProfessionalSubscription(): Promise<boolean>;
}

export const UserStateService = serviceKey<UserStateService>('UserStateService');
