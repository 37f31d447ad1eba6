import { setCurrentClubHeader } from '#/data/requestContext';
import { type KeyValueBox, userKeyValueCache } from '#/data/stores/keyValueCache';
import { failedViewStateFromError, newEmptyViewState, type ViewState } from '#/data/viewState';
import type { StuffClub } from '#/proto/gen/peltra/club_stuff_pb';
import { ValueNotifier } from '#/services/notifier';
import type { ManagedClub, UserStateService } from '#/services/userState';
import type { ClubRepository } from './clubRepository';

interface Person {
  id: string;
  cache: KeyValueBox;
  clubs?: ClubRepository;
}

/**
 * Every answer is checked for the person who was signed in when it was asked for: one that comes
 * after a logout or another login is dropped.
 */
export class UserState implements UserStateService {
  currentClubId = '';
  managedClubs: StuffClub[] | undefined;
  readonly clubMessageCount = new ValueNotifier(0);
  private person: Person | undefined;

  /** Settles once the stores have told the current club; what the backend knows comes in behind. */
  async loadUserStateForUser(userId: string): Promise<void> {
    this.reset();
    const person: Person = { id: userId, cache: userKeyValueCache.box };
    this.person = person;
    const storedClubId = await person.cache.readKeyValueString('current_managed_club');
    if (storedClubId) setCurrentClubHeader(this, storedClubId);
    Promise.all([this.loadClubs(person, storedClubId), this.countClubMessages(person)]).catch(
      (error) => console.debug('user state not loaded', error),
    );
  }

  async loadManagedClubAndSetHeader({
    refresh = false,
  } = {}): Promise<ViewState<ManagedClub | undefined>> {
    const { person } = this;
    if (!person) return newEmptyViewState();
    try {
      const clubs = await openClubRepository(person);
      const managed = await clubs.loadManagedClubInfoLocked({ refresh });
      if (person === this.person) setCurrentClubHeader(this, managed.data?.club.clubId);
      return managed;
    } catch (error) {
      return failedViewStateFromError(error);
    }
  }

  reset(): void {
    this.person = undefined;
    this.managedClubs = undefined;
    this.clubMessageCount.setValue(0);
    setCurrentClubHeader(this, undefined, { force: true });
  }

  private async loadClubs(person: Person, storedClubId: string): Promise<void> {
    const { state, data } = await this.loadManagedClubAndSetHeader();
    if (person !== this.person) return;
    // The person may have lost the club that the stores named, or have switched meanwhile.
    const clubId = data?.club.clubId ?? '';
    if (state === 'success' && this.currentClubId === storedClubId && clubId !== storedClubId) {
      setCurrentClubHeader(this, clubId, { force: true });
    }

    const clubs = await openClubRepository(person);
    const managedClubs = await clubs.loadManagedClubs();
    if (person === this.person) this.managedClubs = managedClubs.data;
  }

  private async countClubMessages(person: Person): Promise<void> {
    const { streamClubMessageSummaries, sumMessageCounts } = await import('./clubMessageSummaries');
    for await (const summaries of streamClubMessageSummaries(person.cache)) {
      if (person !== this.person) return;
      if (summaries.state === 'success') {
        this.clubMessageCount.setValue(sumMessageCounts(summaries.data));
      }
    }
  }
}

/** Loaded after login: the log-in page does without it. */
async function openClubRepository(person: Person): Promise<ClubRepository> {
  const { ClubRepository } = await import('./clubRepository');
  person.clubs ??= new ClubRepository(person.id, person.cache);
  return person.clubs;
}
