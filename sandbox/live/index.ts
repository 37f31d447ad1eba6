/*
 * Accepts MQTT connections over WebSockets, ties each signed-in phone to a person, and moves data
 * both ways between phones and the world. Positions come in through `takePosition` and `place`; a
 * change of position then goes to the team at once and to people nearby at most once per interval.
 * Subscriptions double as the signal that a workout begins or ends. Events raised elsewhere reach
 * the links through `forwardEvents`. `guests` holds the current phone of each person, while
 * `links` also holds connections that haven't signed in or were replaced, so that they can be cut
 * too.
 */
import type { IncomingMessage } from 'node:http';
import type { Duplex } from 'node:stream';
import { fromBinary, type MessageInitShape } from '@bufbuild/protobuf';
import { timestampMs } from '@bufbuild/protobuf/wkt';
import { WebSocketServer } from 'ws';
import { gcj02ToWgs84 } from '#/platform/location/datum';
import { RecordSchema } from '#/proto/gen/together_pb';
import { describePosition } from '../map/ground.ts';
import { toPosition } from '../methods/routes.ts';
import type { Misbehaviour } from '../misbehaviour.ts';
import { originOf } from '../reply.ts';
import { refuseImpossibleNumbers } from '../rules/numbers.ts';
import { positionsOf, type Whereabouts } from '../rules/positions.ts';
import { findTeamOf, topicOfTeam } from '../rules/teams.ts';
import type { WorldDatabase } from '../world/index.ts';
import { toTimestamp } from '../world/time.ts';
import { BrokerLink, type Greeting, reason } from './BrokerLink.ts';
import { forwardEvents, nearbyTopicOf, tellPerson, tellTeam } from './events.ts';
import { type Finder, tellFinds } from './finds.ts';
import type { Walkers } from './Walkers.ts';

/** The name of the live links in `misbehave`. */
const method = 'mqtt';
const path = '/mqtt/zadad';

/** Throttles updates about people nearby. */
const nearbyIntervalMs = 1000;

/**
 * Positions that arrive within this time of a first one replace it, so a burst is placed once.
 */
const positionIntervalMs = 20;

/**
 * The captured id can't contain `/`, `+` or `#`, so a pattern never passes as a workout topic.
 */
const activityTopic = /^downlink\/together\/activity\/([\w-]{8,64})\/events$/;

interface Guest extends Finder {
  link: BrokerLink;
  token: string;
  /** The newest position that other people haven't received yet. */
  newestPosition?: Uint8Array | undefined;
}

/** The MQTT broker. It receives the positions of phones and sends them live events. */
export class LiveService {
  private readonly server = new WebSocketServer({
    noServer: true,
    maxPayload: 10_000,
    handleProtocols: (protocols) => protocols.has('mqtt') && 'mqtt',
  });
  private readonly links = new Set<BrokerLink>();
  /** By person. A second phone of the same person replaces the first one. */
  private readonly guests = new Map<string, Guest>();
  /** The session that sent each person's position. */
  private readonly placed = new Map<string, string>();
  private readonly stops: (() => void)[];
  private nearbyTimer: NodeJS.Timeout | undefined;

  constructor(
    private readonly database: WorldDatabase,
    private readonly misbehaviour: Misbehaviour,
    /** Undefined when the sandbox isn't lively. */
    private readonly walkers?: Walkers,
    private readonly hasFinds = false,
  ) {
    this.stops = [
      forwardEvents(database, (topic, payload) => {
        // Each link is offered each event, whatever its topic; nothing is filtered here.
        for (const { link } of this.guests.values()) link.tell(topic, payload);
      }),
      this.positions.follow((personId) => {
        this.tellTeamOf(personId);
        // While a timer runs, further moves start no second one, so a burst leads to a single
        // round.
        this.nearbyTimer ??= setTimeout(() => this.tellWhoIsNear(), nearbyIntervalMs);
      }),
    ];
  }

  connect(request: IncomingMessage, socket: Duplex, head: Buffer): void {
    // The comparison is exact, so the path with a query string behind it is turned away as well.
    if (request.url !== path || this.misbehaviour.find(method).unreachable) {
      socket.destroy();
      return;
    }
    this.server.handleUpgrade(request, socket, head, (webSocket) => {
      // Stays undefined until `greet` accepts the phone. The callbacks below share it.
      let guest: Guest | undefined;
      const link = new BrokerLink(webSocket, {
        greet: (greeting) => {
          const { personId = '', refusal } = this.recognise(greeting);
          if (refusal) return refusal;
          const toAddress = (path: string) => path && `${originOf(request)}${path}`;
          guest = { link, personId, token: greeting.password, knownFinds: new Map(), toAddress };
          this.guests.get(personId)?.link.dismiss(reason.takenOver);
          // The new guest takes the entry of the old one, which tells the old link's close handler
          // that it has been replaced.
          this.guests.set(personId, guest);
          // The phone subscribes to its workout again after it has connected.
          this.positions.endWorkout(personId);
          this.walkers?.accompany([...this.guests.keys()]);
          return 0;
        },
        isAuthorized: () => this.isSignedIn(guest),
        isSilent: () => this.misbehaviour.find(method).isSilent === true,
        mayHear: (topic) => guest !== undefined && this.mayHear(guest.personId, topic),
        topicsChanged: () => guest && this.followWorkout(guest),
        mayWrite: (topic) => topic === `uplink/common/user/${guest?.personId}/location/update`,
        take: (_, payload) => guest && this.takePosition(guest, payload),
      });
      this.links.add(link);
      webSocket.once('close', () => {
        this.links.delete(link);
        // A replaced phone may close after its successor has signed in. Without this check it
        // would remove the successor and end their workout.
        if (!guest || this.guests.get(guest.personId) !== guest) return;
        this.guests.delete(guest.personId);
        this.positions.endWorkout(guest.personId);
        this.walkers?.accompany([...this.guests.keys()]);
      });
    });
  }

  /** Disconnects people who have logged out, and removes them from the map. */
  disconnectLoggedOut(): void {
    for (const guest of this.guests.values()) if (!this.isSignedIn(guest)) guest.link.cut();
    // `placed` outlives the link: closing a connection leaves the position on the map. People who
    // are offline are therefore found here and not among the guests. A Map may lose the current
    // entry while it is iterated.
    for (const [personId, token] of this.placed) {
      if (this.isSignedIn({ personId, token })) continue;
      this.placed.delete(personId);
      this.positions.forget(personId);
    }
  }

  /** Call when `misbehave` has changed. */
  applyMisbehaviour(): void {
    // New connections are refused in `connect`; this ends those that are already open.
    if (this.misbehaviour.find(method).unreachable) for (const link of this.links) link.cut();
  }

  /** The HTTP server can't stop while WebSockets are open. */
  stop(): void {
    clearTimeout(this.nearbyTimer);
    this.walkers?.stop();
    for (const stop of this.stops) stop();
    for (const link of this.links) link.cut();
    this.server.close();
  }

  private get positions() {
    return positionsOf(this.database);
  }

  /**
   * The token is checked before the client id, so a phone that has both wrong hears of the
   * password only.
   */
  private recognise({ clientId, userName, password }: Greeting) {
    const isKnown = this.isSignedIn({ personId: userName, token: password });
    if (!isKnown) return { refusal: reason.badPassword };
    if (clientId !== `client-id-${userName}`) return { refusal: reason.badClientId };
    return { personId: userName };
  }

  /**
   * A session must exist and belong to this very person, so a valid token of somebody else fails.
   * The lookup is made on each call, so a log-out counts from the next check on.
   */
  private isSignedIn(guest: Pick<Guest, 'personId' | 'token'> | undefined): boolean {
    return (
      guest !== undefined && this.database.sessions.get(guest.token)?.personId === guest.personId
    );
  }

  /** Phones may only subscribe to single topics, not to patterns. */
  private mayHear(personId: string, topic: string): boolean {
    if (topic === nearbyTopicOf(personId)) return true;
    const workoutId = activityTopic.exec(topic)?.[1];
    // A workout topic is decided here and never reaches the team check.
    if (workoutId) return !this.isWorkoutOfAnother(personId, workoutId);
    const team = findTeamOf(this.database, personId);
    return team !== undefined && topic === topicOfTeam(team);
  }

  /** The phone chooses the workout's id. The server learns of it only when the workout is over. */
  private isWorkoutOfAnother(personId: string, workoutId: string): boolean {
    const isRunning = [...this.guests.keys()].some(
      (id) => id !== personId && this.positions.findWorkout(id) === workoutId,
    );
    // A finished workout can be known by its own id or by the one the phone chose, so both are
    // compared. An id that nobody runs and no workout has is free to use.
    const known = this.database.workouts.find(
      ({ id, recording }) => id === workoutId || recording?.localId === workoutId,
    );
    return isRunning || (known !== undefined && known.personId !== personId);
  }

  /** A phone that subscribes to a workout's topic is in that workout. */
  private followWorkout(guest: Guest): void {
    const { link, personId } = guest;
    const ids = [...link.topics].flatMap((topic) => activityTopic.exec(topic)?.[1] ?? []);
    // If the phone has several workout topics, the last one in the order of `topics` counts.
    const workoutId = ids.at(-1);
    if (workoutId) this.positions.beginWorkout(personId, workoutId);
    else {
      this.positions.endWorkout(personId);
      // The phone knows of no finds in a new workout.
      guest.knownFinds.clear();
    }
    if (this.hasFinds) tellFinds(this.database, guest);
  }

  /** Throttled: each position is sent to the whole team, so only the newest one counts. */
  private takePosition(guest: Guest, payload: Uint8Array): void {
    // The first position starts the timer and later ones only replace the payload. With positions
    // at 0, 5 and 15 ms, the one from 15 ms is placed at about 20 ms.
    const isPlacing = guest.newestPosition !== undefined;
    guest.newestPosition = payload;
    if (isPlacing) return;
    setTimeout(() => {
      const { newestPosition = payload } = guest;
      guest.newestPosition = undefined;
      // The person may have logged out while the timer ran, and must not return to the map then.
      if (this.isSignedIn(guest)) this.place(guest, newestPosition);
    }, positionIntervalMs);
  }

  private place(guest: Guest, payload: Uint8Array): void {
    const { personId, token } = guest;
    const whereabouts = readRecord(payload);
    // Remembered even when the payload hides the person. `disconnectLoggedOut` relies on this
    // entry to find positions whose session has ended.
    this.placed.set(personId, token);
    if (whereabouts) this.positions.place(personId, whereabouts);
    else this.positions.forget(personId);
    if (this.hasFinds) tellFinds(this.database, guest);
  }

  /**
   * For a person without a position the event still goes out, but with no record, which tells the
   * team that they are hidden.
   */
  private tellTeamOf(personId: string): void {
    const team = findTeamOf(this.database, personId);
    if (!team) return;
    const record = describeRecord(this.positions.find(personId));
    tellTeam(this.database, team, personId, { case: 'locationUpdated', value: { record } });
  }

  private tellWhoIsNear(): void {
    // Cleared before the round, so that the next move can start a new timer. If it stayed set,
    // `??=` would never start one again.
    this.nearbyTimer = undefined;
    for (const { personId, toAddress } of this.guests.values()) {
      if (!this.positions.findWorkout(personId)) continue;
      const nearbyUsers = this.positions.listPeopleNear(personId).flatMap((other) => {
        const person = this.database.people.get(other.personId);
        // People nearby without an entry in the database are left out of the list.
        if (!person) return [];
        const { id, nickname, avatar, sign, gender } = person;
        // Both enums have the same numbers.
        const looks = { avatarUrl: toAddress(avatar), signature: sign, gender: gender as number };
        return { profile: { id, nickname, ...looks }, record: describeRecord(other) };
      });
      // An empty list is sent too; otherwise the phone would keep showing the last person who
      // left.
      tellPerson(this.database, personId, { case: 'nearbyUserUpdated', value: { nearbyUsers } });
    }
  }
}

/** Undefined for invalid data, and for a record without coordinates, which hides the person. */
function readRecord(payload: Uint8Array): Whereabouts | undefined {
  // Malformed bytes make `fromBinary` throw. The caller then treats them like a record that hides
  // the person, and the link stays open.
  try {
    const record = fromBinary(RecordSchema, payload);
    refuseImpossibleNumbers(record);
    const at = toPosition(record.locationWgs84);
    if (!at) return undefined;
    const now = Date.now();
    return {
      at,
      // The phone's clock may be ahead.
      time: Math.min(now, record.timestamp ? timestampMs(record.timestamp) : now),
      elevationMeter: record.elevationMeter,
      speed: record.speedMetersPerSecond,
    };
  } catch {
    return undefined;
  }
}

function describeRecord(
  whereabouts: Whereabouts | undefined,
): MessageInitShape<typeof RecordSchema> | undefined {
  if (!whereabouts) return undefined;
  // The map's description is in GCJ-02 but the record's field is in WGS-84, so the coordinates
  // must be converted.
  const { latitude, longitude } = gcj02ToWgs84(describePosition(whereabouts.at));
  return {
    timestamp: toTimestamp(whereabouts.time),
    locationWgs84: { latitude, longitude },
    elevationMeter: whereabouts.elevationMeter,
    speedMetersPerSecond: whereabouts.speed,
  };
}
