import type { ViewState } from '#/data/viewState';
import type { GetClubInfoResponse } from '#/proto/gen/peltra/club_pb';
import type { StuffClub } from '#/proto/gen/peltra/club_stuff_pb';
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
  readonly managedClubs: StuffClub[] | undefined;
  /** Unread messages of all clubs the person manages. */
  readonly clubMessageCount: ValueNotifier<number>;

  loadUserStateForUser(userId: string): Promise<void>;
  /** Success without data when the person manages no club. */
  loadManagedClubAndSetHeader(options?: {
    refresh?: boolean;
  }): Promise<ViewState<ManagedClub | undefined>>;
  reset(): void;
}

export const UserStateService = serviceKey<UserStateService>('UserStateService');
