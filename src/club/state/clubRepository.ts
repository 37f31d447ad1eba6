import { type CachePolicy, runCachedRequest } from '#/data/cachedRequest';
import { peltraClient } from '#/data/clients';
import { ErrorCode } from '#/data/errors';
import { Lock } from '#/data/lock';
import { RequestThrottle } from '#/data/requestThrottle';
import { awaitWithRetryPolicy } from '#/data/retry';
import { storedMessage } from '#/data/storedMessage';
import type { KeyValueBox } from '#/data/stores/keyValueCache';
import {
  mapViewStateData,
  newEmptyViewState,
  newFailedViewState,
  newSuccessViewState,
  type ViewState,
  wrapAsViewState,
} from '#/data/viewState';
import { messageFromProtoJson, messageToProtoJson } from '#/proto/fieldNumberJson';
import { ClubStuffRole } from '#/proto/gen/club_stuff_role_pb';
import {
  type CreatePostPreCheckResponse,
  CreatePostPreCheckResponseSchema,
} from '#/proto/gen/peltra/campaign_editing_pb';
import { type GetClubInfoResponse, GetClubInfoResponseSchema } from '#/proto/gen/peltra/club_pb';
import { type StuffClub, StuffClubSchema } from '#/proto/gen/peltra/club_stuff_pb';
import type { ManagedClub } from '#/services/userState';
import { readCurrentManagedClub, storeCurrentManagedClub } from './currentClubChoice';

const managedClubsKey = 'managed_clubs';

const retryConfig = { strategy: 'numberOfRetries', intervalMs: 200 } as const;

interface LoadOptions {
  refresh?: boolean;
}

/**
 * The clubs that a user works for, and the current one of them. Create a new one at every login, so that a late answer
 * is stored for the user who asked, or not at all.
 */
export class ClubRepository {
  /** The newest list. A stored one that is read meanwhile must not replace it. */
  private fetchedClubs: StuffClub[] | undefined;
  private clubs: StuffClub[] | undefined;
  private newClub: StuffClub | undefined;
  private currentClub: StuffClub | undefined;
  /** Shared by concurrent callers. With a lock alone, each of them would wait for its own timeout. */
  private runningLoad: Promise<ViewState<StuffClub[]>> | undefined;

  // Loads of the same kind run one after the other, so that the next one finds the stored result. The choice has its
  // own lock: a switch must not wait for the network.
  private readonly clubsLock = new Lock();
  private readonly infoLock = new Lock();
  private readonly checkLock = new Lock();
  private readonly choiceLock = new Lock();
  private readonly clubsThrottle = new RequestThrottle();
  private readonly infoThrottle = new RequestThrottle();

  /** `onChoice` is called after every new list and every switch, when they are stored. */
  constructor(
    private readonly userId: string,
    private readonly cache: KeyValueBox,
    private readonly sessionEnd: AbortSignal,
    private readonly onChoice: (clubs: StuffClub[], current: StuffClub | undefined) => void,
  ) {}

  loadManagedClubs({ refresh = false }: LoadOptions = {}): Promise<ViewState<StuffClub[]>> {
    if (refresh) return this.askForClubs('networkFirst');
    this.runningLoad ??= this.askForClubs('cacheFirst').finally(() => {
      this.runningLoad = undefined;
    });
    return this.runningLoad;
  }

  /** Ignores the throttle: the last list may lack a new club or role. */
  reloadManagedClubs(): Promise<ViewState<StuffClub[]>> {
    this.clubsThrottle.resetThrottleBusy();
    return this.loadManagedClubs({ refresh: true });
  }

  private async askForClubs(policy: CachePolicy): Promise<ViewState<StuffClub[]>> {
    const clubs = await this.clubsLock.run(() =>
      runCachedRequest({
        policy,
        fetcher: () => this.fetchManagedClubs(),
        reader: () => this.readManagedClubs(),
        // Also runs for a list that arrives after a stored one: the user's roles may have changed.
        writer: async ({ data }) => {
          if (!data) return;
          await this.keepClubs(data);
          await this.chooseCurrentClub(data);
        },
      }),
    );
    if (clubs.state !== 'success') return clubs;
    return newSuccessViewState(await this.chooseCurrentClub(clubs.data));
  }

  async loadManagedClubInfo(options?: LoadOptions): Promise<ViewState<ManagedClub | undefined>> {
    const clubs = await this.loadManagedClubs(options);
    if (!this.clubs) return mapViewStateData(() => undefined, clubs);
    const club = this.currentClub;
    if (!club) return newSuccessViewState(undefined);
    const { data: info } = await this.loadClubInfo(club.clubId, options);
    return newSuccessViewState({ club, info });
  }

  /** Ignores the throttle, since the clubs have changed. */
  reloadAfterChange(): Promise<ViewState<ManagedClub | undefined>> {
    this.clubsThrottle.resetThrottleBusy();
    this.infoThrottle.resetThrottleBusy();
    return this.loadManagedClubInfo({ refresh: true });
  }

  switchCurrentClub(clubId: string): Promise<ViewState<StuffClub>> {
    return this.choiceLock.run(async () => {
      const { clubs = [] } = this;
      const club = clubs.find((candidate) => candidate.clubId === clubId);
      if (!club) {
        return newFailedViewState({ code: ErrorCode.unsupported, message: '没有找到该俱乐部' });
      }
      await this.keepChoice(clubs, club);
      return newSuccessViewState(club);
    });
  }

  actForNewClub(club: StuffClub): Promise<ViewState<StuffClub>> {
    this.newClub = club;
    return this.choiceLock.run(async () => {
      const others = (this.clubs ?? []).filter(({ clubId }) => clubId !== club.clubId);
      const clubs = [...others, club];
      await this.keepClubs(clubs);
      await this.keepChoice(clubs, club);
      return newSuccessViewState(club);
    });
  }

  checkCreatePost(): Promise<ViewState<CreatePostPreCheckResponse>> {
    return this.checkLock.run(() =>
      runCachedRequest({
        policy: 'networkFirst',
        fetcher: () => wrapAsViewState(peltraClient().callCreatePostPreCheck()),
        ...storedMessage(CreatePostPreCheckResponseSchema, this.cache, 'check_create_campaign'),
      }),
    );
  }

  private loadClubInfo(
    clubId: string,
    { refresh = false }: LoadOptions = {},
  ): Promise<ViewState<GetClubInfoResponse>> {
    return this.infoLock.run(() =>
      runCachedRequest({
        policy: refresh ? 'networkFirst' : 'cacheFirst',
        fetcher: () => this.fetchClubInfo(clubId),
        ...storedMessage(GetClubInfoResponseSchema, this.cache, `club_info_of:${clubId}`),
      }),
    );
  }

  private async keepClubs(clubs: StuffClub[]): Promise<void> {
    this.fetchedClubs = clubs;
    const texts = clubs.map((club) => messageToProtoJson(StuffClubSchema, club));
    await this.cache.putKeyValue(managedClubsKey, texts);
  }

  /** Keeps the stored choice if that club is still in the list. */
  private chooseCurrentClub(loadedClubs: StuffClub[]): Promise<StuffClub[]> {
    return this.choiceLock.run(async () => {
      const clubs = this.fetchedClubs ?? loadedClubs;
      const storedId = await readCurrentManagedClub(this.cache);
      const club =
        clubs.find(({ clubId }) => clubId === storedId) ??
        clubs.find(({ role }) => role === ClubStuffRole.BOSS) ??
        clubs[0];
      // No clubs and no stored choice: don't reset it. A new club may be current before the backend lists it.
      if (club || storedId) await this.keepChoice(clubs, club);
      else this.clubs = clubs;
      return clubs;
    });
  }

  /** Store it first. If that fails, the calls and the store still name the same club. */
  private async keepChoice(clubs: StuffClub[], club: StuffClub | undefined): Promise<void> {
    await storeCurrentManagedClub(this.cache, club?.clubId ?? '');
    this.clubs = clubs;
    this.currentClub = club;
    this.onChoice(clubs, club);
  }

  private fetchManagedClubs(): Promise<ViewState<StuffClub[]>> {
    const request = { stuffId: this.userId };
    const client = peltraClient();
    const ask = async (): Promise<StuffClub[]> => {
      const { newClub } = this;
      const { stuffClubs } = await client.callListStuffClubs(request);
      // A list from before the founding lacks the new club.
      return newClub === this.newClub ? stuffClubs : ask();
    };
    return this.fetchThrottled(this.clubsThrottle, ask);
  }

  private async readManagedClubs(): Promise<ViewState<StuffClub[]>> {
    const texts = (await this.cache.readKeyValueStringList(managedClubsKey)) ?? [];
    const clubs = texts.flatMap((text) => messageFromProtoJson(StuffClubSchema, text) ?? []);
    return clubs.length ? newSuccessViewState(clubs) : newEmptyViewState();
  }

  private fetchClubInfo(clubId: string): Promise<ViewState<GetClubInfoResponse>> {
    const request = { clubId };
    const client = peltraClient();
    return this.fetchThrottled(this.infoThrottle, () => client.callGetClubInfo(request), clubId);
  }

  private async fetchThrottled<T>(
    throttle: RequestThrottle,
    call: () => Promise<T>,
    key?: string,
  ): Promise<ViewState<T>> {
    const answer = await throttle.runThrottled(
      () => wrapAsViewState(awaitWithRetryPolicy(call, retryConfig, this.sessionEnd)),
      key,
    );
    // Otherwise a retry right after a failure would be throttled and return an empty list.
    if (answer?.state === 'failed') throttle.resetThrottleBusy();
    return answer ?? newEmptyViewState();
  }
}
