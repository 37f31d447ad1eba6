import { EventBroadcaster } from '#/platform/location/eventBroadcaster';
import type { EventNearbyAttachablePoints_Point } from '#/proto/gen/pet_pb';
import type {
  EventNearbyUserUpdated,
  EventRouteUpdated,
  EventTeamMemberActivitySummaryUpdated,
  Record as PositionRecord,
} from '#/proto/gen/together_pb';
import { ValueNotifier, type ValueReader } from '#/services/notifier';
import type { WorkoutWatch } from '#/together/recording/shared/workoutWatch';

/** Who in which team an event is about. */
interface TeamChange {
  readonly teamId: string;
  readonly userId: string;
}

export interface TeamRouteChange extends TeamChange {
  readonly event: EventRouteUpdated;
}

/** Somebody has joined or left. */
export type TeamMembersChanged = TeamChange;

export interface TeamMemberSummaryChange extends TeamChange {
  readonly summary: EventTeamMemberActivitySummaryUpdated;
}

export interface TeamMemberLocationChange extends TeamChange {
  /** Without a position the member no longer tells where they are. */
  readonly record: PositionRecord | undefined;
}

/**
 * Tells the backend where the person is, and hears what happens around them. It returns by itself
 * whenever the network does; nobody needs to wait for it. Each value is the last event of its kind.
 */
export class TogetherLiveSession {
  readonly nearbyUsers = new ValueNotifier<EventNearbyUserUpdated | undefined>(undefined);
  readonly teamRoute = new ValueNotifier<TeamRouteChange | undefined>(undefined);
  readonly teamMembers = new ValueNotifier<TeamMembersChanged | undefined>(undefined);
  readonly teamLocation = new ValueNotifier<TeamMemberLocationChange | undefined>(undefined);
  readonly teamSummary = new ValueNotifier<TeamMemberSummaryChange | undefined>(undefined);
  /** Pets and chests that the person has come near to. */
  readonly attachablePoints = new EventBroadcaster<EventNearbyAttachablePoints_Point>();
  /** `Team.mqttSubscriptionTopic` of the current team, set by whoever knows it; empty without a team. */
  readonly teamTopic = new ValueNotifier('');

  private readonly connected = new ValueNotifier(false);
  private readonly sharing = new ValueNotifier(true);

  /** Whose positions go out. */
  constructor(readonly workout: WorkoutWatch) {}

  /** Events were missed before each time that it turns true: then ask for what must be right. */
  get isConnected(): ValueReader<boolean> {
    return this.connected;
  }

  /** Others see where the person is. */
  get isSharing(): ValueReader<boolean> {
    return this.sharing;
  }

  setSharing(isSharing: boolean): void {
    this.sharing.setValue(isSharing);
  }
}
