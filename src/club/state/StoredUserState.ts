/*
 * Holds the clubs, the current club and the club messages of the signed-in user in notifiers.
 * loadUserStateForUser must run first: it clears the old state and stores a new Person, and
 * without one askClubs gives an empty state. Club calls pass through askClubs to one
 * ClubRepository per Person, which reports each new list or choice back to followChoice. Messages
 * take another path: a stream whose answers count only while its abort signal is unused. The
 * identity of the Person object, not its id, decides whether a late answer may still change the
 * notifiers.
 */
import { requestContext, setCurrentClubHeader } from '#/data/requestContext';
import { type KeyValueBox, userKeyValueCache } from '#/data/stores/keyValueCache';
import { areValuesEqual } from '#/data/valueEquality';
import {
  failedViewStateFromError,
  newEmptyViewState,
  newLoadingViewState,
  type ViewState,
} from '#/data/viewState';
import type { ListClubMessageSummaryResponse } from '#/proto/gen/peltra/club_pb';
import type { StuffClub } from '#/proto/gen/peltra/club_stuff_pb';
import type { GetStatusResponse } from '#/proto/gen/subscription_pb';
import { followChanges } from '#/services/changes';
import { ValueNotifier } from '#/services/notifier';
import type { UserStateService } from '#/services/userState';
import type { ClubRepository } from './clubRepository';
import { readCurrentManagedClub } from './currentClubChoice';

interface Person {
  id: string;
  cache: KeyValueBox;
  sessionEnd: AbortSignal;
  /**
   * Created by the first askClubs call and then reused, so that all calls of one login share its
   * locks, throttles and running load.
   */
  clubs?: ClubRepository;
}

/** Drops every answer that arrives after the user who asked has logged out. */
export class StoredUserState implements UserStateService {
  readonly managedClubs = new ValueNotifier<readonly StuffClub[]>([]);
  readonly currentClub = new ValueNotifier<StuffClub | undefined>(undefined);
  readonly clubMessages = new ValueNotifier<ViewState<ListClubMessageSummaryResponse>>(
    newLoadingViewState(),
  );
  readonly clubMessageCount = new ValueNotifier(0);
  private person: Person | undefined;
  /**
   * One controller for each refresh. Once it is aborted, the answers of that refresh are no longer
   * shown.
   */
  private messagesRefresh = new AbortController();
  /**
   * Written only by the currentClubId setter, which also drops the subscription of the club
   * before.
   */
  private clubId = '';
  /**
   * Keeps the promise rather than the answer, so that callers who come during a request share it.
   */
  private subscription: Promise<GetStatusResponse> | undefined;

  constructor() {
    followChanges(({ subject, id }) => {
      // The change may be a purchase of the professional edition.
      if (subject === 'club' && id === this.clubId) this.subscription = undefined;
      const isManaged = this.managedClubs.getValue().some(({ clubId }) => clubId === id);
      // The result can be dropped, because askClubs turns errors into a failed state and new clubs
      // arrive through followChoice.
      if (subject === 'club' && isManaged) void this.askClubs((clubs) => clubs.reloadAfterChange());
    });
  }

  get currentClubId(): string {
    return this.clubId;
  }

  set currentClubId(clubId: string) {
    // Setting the same id again keeps the known subscription; only a real change asks anew.
    if (clubId !== this.clubId) this.subscription = undefined;
    this.clubId = clubId;
  }

  /** Resolves when the stored current club is known. Data from the backend arrives later. */
  async loadUserStateForUser(userId: string): Promise<void> {
    this.reset();
    const { sessionEnd } = requestContext;
    const person: Person = { id: userId, cache: userKeyValueCache.box, sessionEnd };
    // Must be set before the loads below, since both return at once when there is no person.
    this.person = person;
    const storedClubId = await readCurrentManagedClub(person.cache);
    if (storedClubId) setCurrentClubHeader(this, storedClubId);
    void this.loadManagedClubAndSetHeader();
    void this.refreshClubMessages();
  }

  reset(): void {
    this.person = undefined;
    this.messagesRefresh.abort();
    this.subscription = undefined;
    this.managedClubs.setValue([]);
    this.currentClub.setValue(undefined);
    this.clubMessages.setValue(newLoadingViewState());
    this.clubMessageCount.setValue(0);
    setCurrentClubHeader(this, undefined, { force: true });
  }

  loadManagedClubAndSetHeader(options?: { refresh?: boolean }) {
    return this.askClubs((clubs) => clubs.loadManagedClubInfo(options));
  }

  refreshStaffClubs({ refresh = false } = {}) {
    return this.askClubs((clubs) =>
      refresh ? clubs.reloadManagedClubs() : clubs.loadManagedClubs(),
    );
  }

  /**
   * Asks the backend past the throttle. The repository calls followChoice before its reload
   * resolves, so the list read here is already the new one. If the reload fails, the last known
   * list decides; after a logout that list is empty and the answer is false.
   */
  async checkManages(clubId: string): Promise<boolean> {
    await this.askClubs((clubs) => clubs.reloadManagedClubs());
    return this.managedClubs.getValue().some((club) => club.clubId === clubId);
  }

  switchCurrentClub(clubId: string) {
    return this.askClubs((clubs) => clubs.switchCurrentClub(clubId));
  }

  actForNewClub(club: StuffClub) {
    return this.askClubs((clubs) => clubs.actForNewClub(club));
  }

  /**
   * An arrow function in a field, so that it keeps its `this` when passed on as a callback.
   */
  readonly refreshClubMessages = async (): Promise<void> => {
    const { person } = this;
    if (!person) return;
    // Only the newest refresh may write. Without this, a slow older stream could overwrite newer
    // messages.
    this.messagesRefresh.abort();
    this.messagesRefresh = new AbortController();
    const { signal } = this.messagesRefresh;
    const show = (messages: ViewState<ListClubMessageSummaryResponse>) => {
      if (!signal.aborted) this.showClubMessages(messages);
    };
    // The import is inside, so that its failure reaches `fail` like that of a request.
    const follow = async (onFailedTry: (error: unknown) => void) => {
      const { streamClubMessageSummaries } = await import('./clubMessageSummaries');
      const stream = streamClubMessageSummaries(person.cache, signal, onFailedTry);
      for await (const messages of stream) show(messages);
    };
    // Settles at the first failed try or at the end of the stream, whichever comes first, and
    // never rejects. The stream goes on after a failed try, so a later success is still shown
    // although the caller has stopped waiting.
    await new Promise<void>((settle) => {
      const fail = (error: unknown) => {
        show(failedViewStateFromError(error));
        settle();
      };
      follow(fail).then(settle, fail);
    });
  };

  checkCreatePost() {
    return this.askClubs((clubs) => clubs.checkCreatePost());
  }

  async getClubSubscriptionStatus(): Promise<GetStatusResponse> {
    // Right after the first login, the current club isn't known yet.
    if (!this.subscription && !this.clubId) await this.refreshStaffClubs();
    return this.subscription ?? this.refreshClubSubscriptionStatus();
  }

  refreshClubSubscriptionStatus(): Promise<GetStatusResponse> {
    const status = import('../shared/professionalEdition').then((edition) =>
      edition.fetchSubscriptionStatus(),
    );
    this.subscription = status;
    status.catch(() => {
      // A failure is forgotten, so that the next caller asks again. The comparison protects a
      // newer request that has taken its place meanwhile. The caller still gets the rejection
      // through `status`.
      if (this.subscription === status) this.subscription = undefined;
    });
    return status;
  }

  async hasActiveProfessionalSubscription(): Promise<boolean> {
    const status = await this.getClubSubscriptionStatus();
    const { isProfessionalAt } = await import('../shared/professionalEdition');
    return isProfessionalAt(status, Date.now());
  }

  /** Imports the repository on demand, to keep it out of the log-in page. */
  private async askClubs<T>(
    ask: (clubs: ClubRepository) => Promise<ViewState<T>>,
  ): Promise<ViewState<T>> {
    // Taken before the import is awaited. If the user changes meanwhile, the repository still
    // belongs to the one who asked, and its callback is ignored.
    const { person } = this;
    if (!person) return newEmptyViewState();
    try {
      const { ClubRepository } = await import('./clubRepository');
      const { id, cache, sessionEnd } = person;
      person.clubs ??= new ClubRepository(id, cache, sessionEnd, (clubs, current) => {
        if (person === this.person) this.followChoice(clubs, current);
      });
      // The `await` is needed here: without it, a rejection would bypass the catch block.
      return await ask(person.clubs);
    } catch (error) {
      return failedViewStateFromError(error);
    }
  }

  private followChoice(clubs: StuffClub[], current: StuffClub | undefined): void {
    setCurrentClubHeader(this, current?.clubId, { force: true });
    // Compares by value, because a reload brings new objects even when nothing has changed, and
    // listeners need not hear of that.
    if (!areValuesEqual(clubs, this.managedClubs.getValue())) this.managedClubs.setValue(clubs);
    if (!areValuesEqual(current, this.currentClub.getValue())) this.currentClub.setValue(current);
  }

  private showClubMessages(messages: ViewState<ListClubMessageSummaryResponse>): void {
    // Messages once shown are not replaced by a loading or failed state. reset() sets the loading
    // state directly, so the next user starts afresh.
    if (messages.state !== 'success' && this.clubMessages.getValue().state === 'success') return;
    this.clubMessages.setValue(messages);
    const items = messages.data?.items ?? [];
    // Clubs with 2 and 3 messages give 5; a state without data gives 0.
    this.clubMessageCount.setValue(items.reduce((sum, { messageCount }) => sum + messageCount, 0));
  }
}
