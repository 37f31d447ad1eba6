/*
 * Loads the clubs a person works for and the details of each, from the cache or the backend, and
 * remembers which club is the current one. Both loads go through `runCachedRequest`, which gets a
 * fetcher, a reader and a writer; `refresh` only changes the policy. Requests are retried inside a
 * throttle, and results travel as view states. `loadManagedClubInfoLocked` combines the steps:
 * load the list, choose a club, store the choice, then load its details.
 */
import { create } from '@bufbuild/protobuf';
import { runCachedRequest } from '#/data/cachedRequest';
import { peltraClient } from '#/data/clients';
import { Lock } from '#/data/lock';
import { RequestThrottle } from '#/data/requestThrottle';
import { awaitWithRetryPolicy } from '#/data/retry';
import type { KeyValueBox } from '#/data/stores/keyValueCache';
import {
  newEmptyViewState,
  newSuccessViewState,
  type ViewState,
  wrapAsViewState,
} from '#/data/viewState';
import { messageFromProtoJson, messageToProtoJson } from '#/proto/fieldNumberJson';
import { ClubStuffRole } from '#/proto/gen/club_stuff_role_pb';
import {
  GetClubInfoRequestSchema,
  type GetClubInfoResponse,
  GetClubInfoResponseSchema,
} from '#/proto/gen/peltra/club_pb';
import {
  ListStuffClubsRequestSchema,
  type StuffClub,
  StuffClubSchema,
} from '#/proto/gen/peltra/club_stuff_pb';
import type { ManagedClub } from '#/services/userState';

const managedClubsKey = 'managed_clubs';
/**
 * `UserState` reads this key by its literal text at login, so both places must change together.
 */
const currentManagedClubKey = 'current_managed_club';
const clubInfoKey = (clubId: string) => `club_info_of:${clubId}`;

const retryConfig = { strategy: 'numberOfRetries', intervalMs: 200 } as const;

/**
 * The clubs that one person works for. Made anew at every login, so that an answer that comes late
 * is stored for the person who asked, or not at all.
 */
export class ClubRepository {
  private readonly lock = new Lock();
  private readonly managedClubsThrottle = new RequestThrottle();
  private readonly clubInfoThrottle = new RequestThrottle();

  /**
   * The cache keys contain no user id, so `cache` must belong to the person with `userId`. In a
   * shared box, one person would read the clubs of another.
   */
  constructor(
    private readonly userId: string,
    private readonly cache: KeyValueBox,
  ) {}

  async storeCurrentManagedClub(clubId: string): Promise<void> {
    await this.cache.putKeyValue(currentManagedClubKey, clubId);
  }

  loadManagedClubs({ refresh = false } = {}): Promise<ViewState<StuffClub[]>> {
    return runCachedRequest({
      policy: refresh ? 'networkFirst' : 'cacheFirst',
      fetcher: async () => {
        const answer = await this.managedClubsThrottle.runThrottled(() =>
          wrapAsViewState(awaitWithRetryPolicy(() => this.fetchManagedClubs(), retryConfig)),
        );
        // The throttle may give no answer. That becomes an empty state here, so callers always get
        // a view state.
        return answer ?? newEmptyViewState();
      },
      reader: () => this.readManagedClubs(),
      writer: async ({ data }) => {
        // A state without data must not replace the list that is stored.
        if (!data) return;
        const texts = data.map((club) => messageToProtoJson(StuffClubSchema, club));
        await this.cache.putKeyValue(managedClubsKey, texts);
      },
    });
  }

  loadClubInfo(clubId: string, { refresh = false } = {}): Promise<ViewState<GetClubInfoResponse>> {
    return runCachedRequest({
      policy: refresh ? 'networkFirst' : 'cacheFirst',
      fetcher: async () => {
        // The club id goes to the throttle as well, since requests for different clubs aren't
        // interchangeable. The list above needs no such key.
        const answer = await this.clubInfoThrottle.runThrottled(
          () =>
            wrapAsViewState(
              awaitWithRetryPolicy(
                () => peltraClient().callGetClubInfo(create(GetClubInfoRequestSchema, { clubId })),
                retryConfig,
              ),
            ),
          clubId,
        );
        return answer ?? newEmptyViewState();
      },
      reader: async () => {
        const text = await this.cache.readKeyValueString(clubInfoKey(clubId));
        // Missing text, empty text and text that can't be parsed all end as an empty state.
        const info = text && messageFromProtoJson(GetClubInfoResponseSchema, text);
        return info ? newSuccessViewState(info) : newEmptyViewState();
      },
      writer: async ({ data }) => {
        if (!data) return;
        const text = messageToProtoJson(GetClubInfoResponseSchema, data);
        await this.cache.putKeyValue(clubInfoKey(clubId), text);
      },
    });
  }

  /** One load at a time: the next one finds what this one stored. */
  loadManagedClubInfoLocked({ refresh = false } = {}): Promise<ViewState<ManagedClub | undefined>> {
    // Choosing reads the stored id and the next step writes it, so two runs at once could
    // overwrite each other's choice.
    return this.lock.run(async () => {
      const { data: clubs = [] } = await this.loadManagedClubs({ refresh });
      const club = await this.chooseCurrentClub(clubs);
      await this.storeCurrentManagedClub(club?.clubId ?? '');
      if (!club) return newSuccessViewState(undefined);

      const { data: info } = await this.loadClubInfo(club.clubId, { refresh });
      // This is a success even if the details didn't load: callers must expect `info` to be
      // undefined.
      return newSuccessViewState({ club, info });
    });
  }

  /**
   * The stored choice wins while the club is still in the list, then a club where the person is
   * the boss, then the first. With a stored c9 and the list c1 (not boss), c2 (boss), the result
   * is c2. An empty list gives undefined.
   */
  private async chooseCurrentClub(clubs: StuffClub[]): Promise<StuffClub | undefined> {
    const storedId = await this.cache.readKeyValueString(currentManagedClubKey);
    return (
      clubs.find((club) => club.clubId === storedId) ??
      clubs.find((club) => club.role === ClubStuffRole.BOSS) ??
      clubs[0]
    );
  }

  private async fetchManagedClubs(): Promise<StuffClub[]> {
    const request = create(ListStuffClubsRequestSchema, { stuffId: this.userId });
    const { stuffClubs } = await peltraClient().callListStuffClubs(request);
    return stuffClubs;
  }

  private async readManagedClubs(): Promise<ViewState<StuffClub[]>> {
    const texts = (await this.cache.readKeyValueStringList(managedClubsKey)) ?? [];
    // Entries that can't be parsed are dropped one by one, so one bad text doesn't cost the whole
    // list. If none remain, the state is empty, the same as when nothing was stored.
    const clubs = texts.flatMap((text) => messageFromProtoJson(StuffClubSchema, text) ?? []);
    return clubs.length ? newSuccessViewState(clubs) : newEmptyViewState();
  }
}
