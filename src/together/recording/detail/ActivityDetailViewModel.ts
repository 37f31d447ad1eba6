/*
 * Loads a finished workout, preferring the copy on this phone to the one in the backend. A local
 * copy appears at once without pets, and addBackendFacts fills them in afterwards, either right
 * after loading or when a change of this workout is announced. The field `pets` doubles as the
 * sign that these facts are present, so a local result has to leave it undefined.
 */
import { clone } from '@bufbuild/protobuf';
import { peltraClient, togetherClient } from '#/data/clients';
import type { Coordinates } from '#/platform/location/geoPoint';
import type { UserBaseProfile } from '#/proto/gen/peltra/person_pb';
import type { PetActivitySummary } from '#/proto/gen/pet_pb';
import { type Activity, ActivitySchema, ActivityView } from '#/proto/gen/together_pb';
import { followChanges } from '#/services/changes';
import { getService } from '#/services/locator';
import { UserProfileStore } from '#/services/userProfileStore';
import { PagedListViewModel } from '#/widgets/viewModel/PagedListViewModel';
import type { PlayDetailRouteArgs } from '../routes';
import { ActivityRepository } from '../store/ActivityRepository';
import { buildLocalActivityMessage, protoEventToRecordingEvent } from '../store/activityMessages';
import type { RecordingEvent } from '../store/localActivity';
import { readWay } from '../store/readWay';
import { listMetPets, type MetPet } from '../track/listMetPets';
import { prepareTrack } from '../track/prepareTrack';

export interface FinishedWorkout {
  activity: Activity;
  /** Undefined before the workout is uploaded. */
  pets: PetActivitySummary | undefined;
  /**
   * Empty for a local workout until the backend's facts arrive.
   */
  metPets: MetPet[];
  /** The sections of the track, divided by pauses. */
  way: Coordinates[][];
  walker: UserBaseProfile | undefined;
}

/** A workout of six hours is large. */
const loadTimeoutMs = 60_000;

/** Loads a workout from this phone, or from the backend. */
export class ActivityDetailViewModel extends PagedListViewModel<FinishedWorkout> {
  constructor(private readonly args: PlayDetailRouteArgs) {
    super();
    // The upload may finish while the page is open; the facts are then fetched without loading the
    // workout again.
    const followUpload = followChanges(({ subject, id }) => {
      if (subject === 'workout' && id === args.activityId) void this.addBackendFacts();
    });
    this.track(followUpload);
  }

  /**
   * The order matters: addBackendFacts does nothing unless a workout has been loaded successfully.
   */
  protected override async startLoad(load: () => Promise<FinishedWorkout>): Promise<void> {
    await super.startLoad(load);
    await this.addBackendFacts();
  }

  protected async load(): Promise<FinishedWorkout> {
    const { activityId, userId } = this.args;
    const self = getService(UserProfileStore).getCurrentUserProfile();
    // Without a profile there is no local store to search, and the backend is asked directly.
    const own = self && (await findOwnWorkout(self.id, activityId));
    if (own) return { ...own, pets: undefined, metPets: [], walker: self };

    const request = { activityId, view: ActivityView.FULL };
    // Both requests run side by side. A missing profile can't fail the load, because fetchWalker
    // turns its failure into undefined, and one's own workout needs no second request.
    const [{ activity, petSummary }, walker] = await Promise.all([
      togetherClient().callGetActivity(request, { timeoutMs: loadTimeoutMs }),
      userId === self?.id ? self : fetchWalker(userId),
    ]);
    if (!activity) throw new Error(`no workout ${activityId}`);
    // Events without a counterpart in the recording become an empty list here, and so drop out.
    const events = activity.events.flatMap((event) => protoEventToRecordingEvent(event) ?? []);
    const way = prepareWay(events);
    const metPets = listMetPets(activity.events, petSummary, way);
    return { activity, pets: petSummary, metPets, way, walker };
  }

  /** Adds pets and totals to a local workout: only the backend knows them. */
  private async addBackendFacts(): Promise<void> {
    const { viewState } = this;
    const self = getService(UserProfileStore).getCurrentUserProfile();
    // Stops when nothing is loaded or the pets are already known, so repeated announcements cost
    // no further request.
    if (viewState.state !== 'success' || viewState.data.pets || !self) return;
    try {
      const record = await new ActivityRepository(self.id).findLocalActivity(this.args.activityId);
      // Without a backend id the workout isn't uploaded yet; a later change can bring the facts.
      if (!record?.backendId) return;
      // The basic view is enough, as the way is already at hand from the local copy.
      const request = { activityId: record.backendId, view: ActivityView.BASIC };
      const known = await togetherClient().callGetActivity(request);
      const pets = known.petSummary;
      const metPets = listMetPets([], pets, viewState.data.way);
      // The page still holds the loaded message, so the total goes into a copy and reaches the
      // page only with the new state.
      const activity = clone(ActivitySchema, viewState.data.activity);
      if (activity.summary) {
        activity.summary.accumulatedTotalDistanceMeters =
          known.activity?.summary?.accumulatedTotalDistanceMeters ?? 0;
      }
      this.setViewStateSuccess({ ...viewState.data, activity, pets, metPets });
    } catch (error) {
      // The workout stays on the page as it was. Its pets remain undefined, so the next
      // announcement tries again.
      console.debug('facts of the workout not known:', error);
    }
  }
}

/**
 * Undefined both when the phone has no such workout and when its store can't be read, so that load
 * falls back to the backend.
 */
async function findOwnWorkout(userId: string, id: string) {
  try {
    const repository = new ActivityRepository(userId);
    const record = await repository.findLocalActivity(id);
    if (!record) return undefined;
    const way = prepareWay(await repository.listEvents(id));
    return { activity: buildLocalActivityMessage(record), way };
  } catch (error) {
    console.debug('workouts of this phone not readable:', error);
    return undefined;
  }
}

/** Undefined after a failure: the page works without the profile. */
async function fetchWalker(id: string | undefined): Promise<UserBaseProfile | undefined> {
  if (!id) return undefined;
  const answer = await peltraClient()
    .callGetProfileV2({ id })
    .catch(() => undefined);
  return answer?.base;
}

/**
 * Sections are counted after prepareTrack, and those with fewer than two points are dropped, since
 * they make no line. Prepared sections of 5, 1 and 3 points leave two.
 */
const prepareWay = (events: readonly RecordingEvent[]): Coordinates[][] =>
  readWay(events)
    .map(prepareTrack)
    .filter(({ length }) => length > 1);
