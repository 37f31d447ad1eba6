import { peltraClient, togetherClient } from '#/data/clients';
import type { Coordinates } from '#/platform/location/geoPoint';
import type { UserBaseProfile } from '#/proto/gen/peltra/person_pb';
import type { PetActivitySummary } from '#/proto/gen/pet_pb';
import { type Activity, ActivityView } from '#/proto/gen/together_pb';
import { getService } from '#/services/locator';
import { UserProfileStore } from '#/services/userProfileStore';
import { PagedListViewModel } from '#/widgets/viewModel/PagedListViewModel';
import type { PlayDetailRouteArgs } from '../routes';
import { ActivityRepository } from '../store/ActivityRepository';
import { buildLocalActivityMessage, protoEventToRecordingEvent } from '../store/activityMessages';
import type { RecordingEvent } from '../store/localActivity';
import { readWay } from '../store/readWay';
import { prepareTrack } from '../track/prepareTrack';

export interface FinishedWorkout {
  activity: Activity;
  pets: PetActivitySummary | undefined;
  /** In stretches, with the pauses between them. */
  way: Coordinates[][];
  walker: UserBaseProfile | undefined;
}

/** Six hours come with all their positions. */
const loadTimeoutMs = 60_000;

/** A workout is on the phone that has recorded it, also before the backend knows it. */
export class ActivityDetailViewModel extends PagedListViewModel<FinishedWorkout> {
  constructor(private readonly args: PlayDetailRouteArgs) {
    super();
  }

  protected async load(): Promise<FinishedWorkout> {
    const { activityId, userId } = this.args;
    const self = getService(UserProfileStore).getCurrentUserProfile();
    const own = self && (await findOwnWorkout(self.id, activityId));
    if (own) return { ...own, pets: undefined, walker: self };

    const request = { activityId, view: ActivityView.FULL };
    const [{ activity, petSummary }, walker] = await Promise.all([
      togetherClient().callGetActivity(request, { timeoutMs: loadTimeoutMs }),
      userId === self?.id ? self : fetchWalker(userId),
    ]);
    if (!activity) throw new Error(`no workout ${activityId}`);
    const events = activity.events.flatMap((event) => protoEventToRecordingEvent(event) ?? []);
    return { activity, pets: petSummary, way: prepareWay(events), walker };
  }
}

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

/** The figures are worth showing without a face, too. */
async function fetchWalker(id: string | undefined): Promise<UserBaseProfile | undefined> {
  if (!id) return undefined;
  const answer = await peltraClient()
    .callGetProfileV2({ id })
    .catch(() => undefined);
  return answer?.base;
}

const prepareWay = (events: readonly RecordingEvent[]): Coordinates[][] =>
  readWay(events)
    .map(prepareTrack)
    .filter(({ length }) => length > 1);
