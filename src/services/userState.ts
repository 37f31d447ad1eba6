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

/** The club that the user works for. `info` is undefined if it failed to load. */
export interface ManagedClub {
  club: StuffClub;
  info: GetClubInfoResponse | undefined;
}

/** The clubs of the signed-in user: loaded after login, reset at logout. */
export interface UserStateService {
  /** Sent as a header with every call. Empty when the user manages no club. Change it with `setCurrentClubHeader`. */
  currentClubId: string;
  /** The clubs that the user works for. May be incomplete until they are loaded. */
  readonly managedClubs: ValueNotifier<readonly StuffClub[]>;
  /** The managed club that the user acts for. */
  readonly currentClub: ValueNotifier<StuffClub | undefined>;
  /** Pending tasks and messages of the managed clubs: first the cached ones, then the backend's. */
  readonly clubMessages: ValueNotifier<ViewState<ListClubMessageSummaryResponse>>;
  /** The number of unread messages in all managed clubs. */
  readonly clubMessageCount: ValueNotifier<number>;

  loadUserStateForUser(userId: string): Promise<void>;
  reset(): void;

  /** Succeeds without data when the user manages no club. A failed load keeps the chosen club and the header. */
  loadManagedClubAndSetHeader(options?: {
    refresh?: boolean;
  }): Promise<ViewState<ManagedClub | undefined>>;
  /** Resolves after the first attempt. After a failure the old state stays, and retries follow. */
  refreshClubMessages(): Promise<void>;
  /**
   * Resolves with the cached clubs at once, and a newer list follows in `managedClubs`. With `refresh`, it waits for that
   * list: somebody may have added the user to another club.
   */
  refreshStaffClubs(options?: { refresh?: boolean }): Promise<ViewState<StuffClub[]>>;
  /** Asks the backend, since somebody may have changed the user's role. Uses the last known roles if that fails. */
  checkManages(clubId: string): Promise<boolean>;
  /** After a success, all calls are made for this club. */
  switchCurrentClub(clubId: string): Promise<ViewState<StuffClub>>;
  /** For a new club, which isn't in the list yet. Doesn't wait for the backend: a campaign may be published next. */
  actForNewClub(club: StuffClub): Promise<ViewState<StuffClub>>;
  /** Whether the user may publish a campaign, or found a club to do so. */
  checkCreatePost(): Promise<ViewState<CreatePostPreCheckResponse>>;

  /** The status of the current club, cached until the club changes. Rejects when the call fails. */
  getClubSubscriptionStatus(): Promise<GetStatusResponse>;
  /** Bypasses the cache, for instance after a purchase. */
  refreshClubSubscriptionStatus(): Promise<GetStatusResponse>;
  hasActiveProfessionalSubscription(): Promise<boolean>;
}

export const UserStateService = serviceKey<UserStateService>('UserStateService');
