import { teamClient } from '#/data/clients';
import { LoadOrder } from '#/data/LoadOrder';
import { wrapAsViewState } from '#/data/viewState';
import { wgs84ToGcj02 } from '#/platform/location/datum';
import { distanceKm } from '#/platform/location/distance';
import type { Coordinates } from '#/platform/location/geoPoint';
import type { Member } from '#/proto/gen/team_pb';
import { Type } from '#/proto/gen/together_pb';
import type { BasicProfile } from '#/proto/gen/user_pb';
import type { TogetherLiveSession } from '#/together/live/shared/TogetherLiveSession';
import { keepTrying } from './keepTrying';

const membersAtOnce = 20;
const pauseMs = 2000;

export interface Teammate {
  profile: BasicProfile;
  position: Coordinates;
  /** Undefined until the person moves. */
  speed: number | undefined;
  /** Whole minutes since the last news of the person. */
  quietMinutes: number;
}

interface Whereabouts {
  /** Undefined if the person doesn't share it. */
  position: Coordinates | undefined;
  speed: number | undefined;
  heardAt: number;
  /** The time of the last event, or of the last list with a new position. */
  movedAt: number;
}

/** The other members of one team, with their positions. */
export class Teammates {
  private readonly profiles = new Map<string, BasicProfile>();
  private readonly whereabouts = new Map<string, Whereabouts>();
  private readonly loads = new LoadOrder();
  private timer: ReturnType<typeof setTimeout> | undefined;
  private askedAt = Number.NEGATIVE_INFINITY;
  private readonly stops: (() => void)[];

  constructor(
    readonly teamId: string,
    private readonly ownId: string,
    private readonly live: TogetherLiveSession,
    private readonly onChange: () => void,
  ) {
    this.stops = [
      live.teamLocation.subscribe(() => this.followMember()),
      live.teamMembers.subscribe(() => this.followMembership()),
    ];
  }

  dispose(): void {
    for (const stop of this.stops) stop();
    clearTimeout(this.timer);
    this.loads.dispose();
  }

  /** Those who share their position. */
  get visible(): Teammate[] {
    const now = performance.now();
    return [...this.whereabouts].flatMap(([id, { position, speed, movedAt }]) => {
      const profile = this.profiles.get(id);
      const quietMinutes = Math.floor((now - movedAt) / 60_000);
      return profile && position ? { profile, position, speed, quietMinutes } : [];
    });
  }

  /** Throttled: many events cause one request, but the last event is never ignored. */
  refresh(): void {
    if (this.timer !== undefined) return;
    const pause = this.askedAt + pauseMs - performance.now();
    this.timer = setTimeout(
      () => {
        this.timer = undefined;
        this.askedAt = performance.now();
        void this.load();
      },
      Math.max(0, pause),
    );
  }

  private followMember(): void {
    const { teamId, userId, record } = this.live.teamLocation.getValue() ?? {};
    if (!userId || userId === this.ownId || teamId !== this.teamId) return;
    const place = record?.locationWgs84;
    this.whereabouts.set(userId, {
      position: place && wgs84ToGcj02(place),
      speed: record?.speedMetersPerSecond,
      heardAt: performance.now(),
      movedAt: performance.now(),
    });
    if (!this.profiles.has(userId)) this.refresh();
    this.onChange();
  }

  /** Somebody who has left disappears at once, also if the new list comes late or not at all. */
  private followMembership(): void {
    const { userId = '', type } = this.live.teamMembers.getValue() ?? {};
    if (type !== Type.JOIN) this.profiles.delete(userId);
    this.onChange();
    // Drop a list that was requested before the change. The controller asks for a new one.
    this.loads.begin();
  }

  private async load(): Promise<void> {
    const isNewest = this.loads.begin();
    const askedAt = performance.now();
    const request = keepTrying(() => fetchMembers(this.teamId), isNewest);
    const { data: members } = await wrapAsViewState(request);
    if (!members || !isNewest()) return;
    this.profiles.clear();
    for (const { userProfile, currentLocationGcj02: position } of members) {
      if (!userProfile || userProfile.id === this.ownId) continue;
      const { id } = userProfile;
      this.profiles.set(id, userProfile);
      const known = this.whereabouts.get(id);
      // An event that arrived after the request is newer than the list.
      if (known && known.heardAt > askedAt) continue;
      const isNews = !known || hasMoved(known.position, position);
      this.whereabouts.set(id, {
        position,
        speed: isNews ? undefined : known.speed,
        heardAt: askedAt,
        movedAt: isNews ? askedAt : known.movedAt,
      });
    }
    this.onChange();
  }
}

/** Events and lists round the same position differently. */
const samePlaceKm = 0.005;

const hasMoved = (from: Coordinates | undefined, to: Coordinates | undefined): boolean =>
  from && to ? distanceKm(from, to) > samePlaceKm : from !== to;

async function fetchMembers(teamId: string): Promise<Member[]> {
  const members: Member[] = [];
  let cursor = '';
  do {
    const pagination = { cursor, limit: membersAtOnce };
    const answer = await teamClient().callListMembers({ teamId, pagination });
    members.push(...answer.members);
    cursor = answer.nextCursor;
  } while (cursor);
  return members;
}
