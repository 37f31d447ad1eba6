import { create, equals, type MessageInitShape, toBinary } from '@bufbuild/protobuf';
import { timestampFromDate, timestampNow } from '@bufbuild/protobuf/wkt';
import type { KeyValueBox } from '#/data/stores/keyValueCache';
import { formatLogDate, openFileLogger } from '#/platform/files/fileLogger';
import { LiveLink } from '#/platform/live/LiveLink';
import { toWgs84Message } from '#/platform/location/datum';
import { EventBroadcaster } from '#/platform/location/eventBroadcaster';
import { locationTracker } from '#/platform/location/locationTracker';
import { isEmptyTrackPoint, type TrackPoint } from '#/platform/location/trackPoint';
import { decodeMessage } from '#/proto/decodeMessage';
import type { EventNearbyAttachablePoints_Point, EventOpenChest } from '#/proto/gen/pet_pb';
import { type TeamEvent, TeamEventSchema } from '#/proto/gen/team_pb';
import {
  type Event,
  type EventNearbyUserUpdated,
  EventNearbyUserUpdatedSchema,
  type EventRouteUpdated,
  EventSchema,
  type EventTeamMemberActivitySummaryUpdated,
  type Record as PositionRecord,
  RecordSchema,
  type Type,
} from '#/proto/gen/together_pb';
import { ValueNotifier, type ValueReader } from '#/services/notifier';
import type { WorkoutWatch } from '#/together/recording/shared/workoutWatch';

/** The team and the member that an event is about. */
interface TeamChange {
  readonly teamId: string;
  readonly userId: string;
}

export interface TeamRouteChange extends TeamChange {
  readonly event: EventRouteUpdated;
}

interface TeamMembersChanged extends TeamChange {
  /** Tells whether the member has joined or left. */
  readonly type: Type;
}

interface TeamMemberSummaryChange extends TeamChange {
  readonly summary: EventTeamMemberActivitySummaryUpdated;
}

interface TeamMemberLocationChange extends TeamChange {
  /** Undefined when the member stops sharing their position. */
  readonly record: PositionRecord | undefined;
}

interface LiveSessionOptions {
  url: string;
  userId: string;
  token: string;
  /** Stores the user's choice to share their position. */
  box: Pick<KeyValueBox, 'readKeyValueBool' | 'putKeyValue'>;
}

const sharingKey = 'share_location';
/** After this time without a connection, the positions of strangers are too old to show. */
const maxStrangersAgeMs = 60_000;
/** Resting people have no new position. Without news, others would think that their phone is out of coverage. */
const maxSilenceMs = 30_000;
/** In metres. A less accurate fix doesn't show whether the person is still there, for example in a tunnel. */
const maxRestAccuracy = 100;

/**
 * The live connection (MQTT) of one user: sends their position and receives events for the map. It reconnects by
 * itself, so callers needn't wait for it. Each notifier holds the latest event of its kind.
 */
export class TogetherLiveSession {
  /** Undefined without a workout. */
  readonly nearbyUsers = new ValueNotifier<EventNearbyUserUpdated | undefined>(undefined);
  readonly teamRoute = new ValueNotifier<TeamRouteChange | undefined>(undefined);
  readonly teamMembers = new ValueNotifier<TeamMembersChanged | undefined>(undefined);
  readonly teamLocation = new ValueNotifier<TeamMemberLocationChange | undefined>(undefined);
  readonly teamSummary = new ValueNotifier<TeamMemberSummaryChange | undefined>(undefined);
  /** Pets and chests near the user. */
  readonly attachablePoints = new EventBroadcaster<EventNearbyAttachablePoints_Point>();
  /** Chests that have opened. Their content is already in the backpack. */
  readonly openedChests = new EventBroadcaster<EventOpenChest>();
  /** `Team.mqttSubscriptionTopic` of the current team, set by `RouteTeamController`. Empty without a team. */
  readonly teamTopic = new ValueNotifier('');

  private readonly connected = new ValueNotifier(false);
  private readonly sharing = new ValueNotifier(true);
  private lastChoice: Promise<unknown> = Promise.resolve();
  private readonly link: LiveLink;
  private readonly logger = openFileLogger(`logging/mqtt/${formatLogDate(new Date())}`);
  private readonly stops: (() => void)[];
  private hasLeft = false;
  /** The time of the last sent position. */
  private publishedTime = 0;
  private forgetting: ReturnType<typeof setTimeout> | undefined;

  constructor(
    /** The source of the positions to send. */
    readonly workout: WorkoutWatch,
    private readonly options: LiveSessionOptions,
  ) {
    const { url, userId, token } = options;
    this.link = new LiveLink({
      url,
      clientId: `client-id-${userId}`,
      userName: userId,
      password: token,
      receive: (topic, payload) => this.receive(topic, payload),
      connectionChanged: (isConnected) => {
        this.connected.setValue(isConnected);
        clearTimeout(this.forgetting);
        if (isConnected) this.publishPosition();
        else this.forgetting = setTimeout(() => this.forgetStrangers(), maxStrangersAgeMs);
      },
      writeLog: (line) => this.logger.write(line),
    });
    this.stops = [
      workout.position.subscribe(() => this.sharing.getValue() && this.publishPosition()),
      locationTracker.points.listen((point) => this.tellRest(point)),
      workout.status.subscribe(() => this.followStatus()),
      this.teamTopic.subscribe(() => this.updateTopics()),
      this.sharing.subscribe(() => this.publishPosition()),
    ];
    this.followStatus();
  }

  /** Events may be lost while it is false: when it becomes true, reload data that must be right. */
  get isConnected(): ValueReader<boolean> {
    return this.connected;
  }

  /** True while others can see the user's position. */
  get isSharing(): ValueReader<boolean> {
    return this.sharing;
  }

  setSharing(isSharing: boolean): void {
    this.sharing.setValue(isSharing);
    this.lastChoice = this.options.box.putKeyValue(sharingKey, isSharing);
  }

  /** Call when the map appears. Connects again if another phone or tab has taken over the connection. */
  async open(): Promise<void> {
    const choice = this.lastChoice;
    await choice;
    if (this.hasLeft) return;
    // Another tab may have changed the setting. Read it before any position is sent.
    const isSharing = await this.options.box.readKeyValueBool(sharingKey);
    if (this.hasLeft) return;
    if (choice === this.lastChoice) this.sharing.setValue(isSharing ?? true);
    this.link.start();
  }

  leave(): void {
    this.hasLeft = true;
    for (const stop of this.stops) stop();
    this.link.end();
  }

  private followStatus(): void {
    this.updateTopics();
    if (this.workout.status.getValue() === 'none') this.forgetStrangers();
  }

  private forgetStrangers(): void {
    this.nearbyUsers.setValue(undefined);
  }

  /** Subscribes to nearby people and finds only during a workout, and to the team whenever there is one. */
  private updateTopics(): void {
    const { userId } = this.options;
    const activity = this.workout.currentActivity.getValue();
    const isRecording = this.workout.status.getValue() !== 'none' && activity;
    const ownTopics = isRecording
      ? [
          `downlink/together/activity/${activity.id}/events`,
          `downlink/together/user/${userId}/nearby`,
        ]
      : [];
    const teamTopic = this.teamTopic.getValue();
    this.link.setTopics(teamTopic ? [...ownTopics, teamTopic] : ownTopics);
  }

  /** A record without a position removes the user from other people's maps. */
  private publishPosition(point = this.workout.position.getValue()): void {
    if (!this.sharing.getValue()) this.publish({ timestamp: timestampNow() });
    else if (!isEmptyTrackPoint(point)) this.publishLocationRecord(point);
  }

  private tellRest({ speed, time, accuracy }: TrackPoint): void {
    const isSilent = time.getTime() - this.publishedTime > maxSilenceMs;
    const isResting = speed <= 0 && accuracy <= maxRestAccuracy;
    if (!isSilent || !isResting || !this.sharing.getValue()) return;
    this.publishPosition({ ...this.workout.position.getValue(), speed, time });
  }

  private publishLocationRecord(point: TrackPoint): void {
    this.publishedTime = point.time.getTime();
    this.logger.write(`uploadFeed: ${JSON.stringify(point)}`);
    this.publish({
      timestamp: timestampFromDate(point.time),
      locationWgs84: toWgs84Message(point),
      elevationMeter: point.elevationMeter,
      speedMetersPerSecond: point.speed,
      heartRateBpm: 0,
    });
  }

  private publish(record: MessageInitShape<typeof RecordSchema>): void {
    const payload = toBinary(RecordSchema, create(RecordSchema, record));
    this.link.publish(`uplink/common/user/${this.options.userId}/location/update`, payload);
  }

  private receive(topic: string, payload: Uint8Array): void {
    try {
      if (topic === this.teamTopic.getValue()) {
        this.handleTeamEvent(decodeMessage(TeamEventSchema, payload));
      } else {
        this.handleActivityEvent(decodeMessage(EventSchema, payload));
      }
    } catch (error) {
      this.logger.write(`message of ${topic} not understood: ${error}`);
    }
  }

  private handleActivityEvent({ choice }: Event): void {
    switch (choice.case) {
      case 'nearbyUserUpdated': {
        this.logger.write(`NearBy User Update: ${choice.value.nearbyUsers.length}`);
        const known = this.nearbyUsers.getValue();
        if (known && equals(EventNearbyUserUpdatedSchema, known, choice.value)) return;
        this.nearbyUsers.setValue(choice.value);
        return;
      }
      case 'attachablePoints':
        this.logger.write('attachablePoints event');
        for (const point of choice.value.points) this.attachablePoints.emit(point);
        return;
      case 'openChest':
        this.logger.write('openChest event');
        this.openedChests.emit(choice.value);
        return;
      case 'routeUpdated':
      case 'teamMemberUpdated':
      case 'teamMemberActivitySummaryUpdated':
        this.logger.write('event can not handle');
        return;
      default:
        this.logger.write(`${choice.case ?? 'notset'} event`);
    }
  }

  private handleTeamEvent({ teamId, userId, event }: TeamEvent): void {
    const { choice } = event ?? {};
    this.logger.write(`${choice?.case ?? 'notset'} event`);
    switch (choice?.case) {
      case 'locationUpdated':
        this.logger.write(`Location Update: ${userId}`);
        this.teamLocation.setValue({ teamId, userId, record: choice.value.record });
        return;
      case 'routeUpdated':
        this.logger.write(`Team Route Update: ${userId}`);
        this.teamRoute.setValue({ teamId, userId, event: choice.value });
        return;
      case 'teamMemberUpdated':
        this.logger.write(`Team Member Update: ${userId}`);
        this.teamMembers.setValue({ teamId, userId, type: choice.value.type });
        return;
      case 'teamMemberActivitySummaryUpdated':
        this.logger.write(`Team User Update: ${userId}`);
        this.teamSummary.setValue({ teamId, userId, summary: choice.value });
        return;
      default:
        this.logger.write('not team event');
    }
  }
}
