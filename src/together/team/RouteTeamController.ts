import { peltraClient, routeClient, teamClient } from '#/data/clients';
import { LoadOrder } from '#/data/LoadOrder';
import { awaitWithRetryPolicy } from '#/data/retry';
import { userKeyValueCache } from '#/data/stores/keyValueCache';
import { wrapAsViewState } from '#/data/viewState';
import { waitForRest } from '#/navigation/rest';
import { wgs84ToGcj02 } from '#/platform/location/datum';
import { distanceKm } from '#/platform/location/distance';
import type { Coordinates } from '#/platform/location/geoPoint';
import type { Member, Team } from '#/proto/gen/team_pb';
import { Type } from '#/proto/gen/together_pb';
import type { BasicProfile } from '#/proto/gen/user_pb';
import type {
  TeamRouteChange,
  TogetherLiveSession,
} from '#/together/live/shared/TogetherLiveSession';
import { keepRouteMaps } from '#/together/location/shared/offlineMaps/keepRouteMaps';
import { fetchRouteFinds, fetchRouteOnMap } from '#/together/route/shared/fetchRouteOnMap';
import { usedRoute } from '#/together/route/shared/routeChoice';
import { showConfirmDialog } from '#/widgets/dialog/confirmDialog';
import { showLoadFailure } from '#/widgets/toast/toasts';
import { BaseViewModel } from '#/widgets/viewModel/BaseViewModel';
import { currentTeam } from './shared/currentTeam';
import { loadSummaryInterval } from './summaryInterval';

const membersAtOnce = 20;
const membersPauseMs = 2000;
/** A key in the user's box. Its value names the team and the last route that was taken over from it. */
const shownRouteKey = 'shown_team_route';

interface Teammate {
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

/**
 * The user's team: its members with their positions, and its route. Reports the user's workout to the team. Only the
 * backend knows who is in a team, so ask it again whenever an event may have been missed.
 */
export class RouteTeamController extends BaseViewModel {
  private readonly box = userKeyValueCache.box;
  private readonly profiles = new Map<string, BasicProfile>();
  private readonly whereabouts = new Map<string, Whereabouts>();
  private readonly teamLoads = this.track(new LoadOrder());
  private readonly memberLoads = this.track(new LoadOrder());
  private readonly reports = this.track(new LoadOrder());
  private isReporting = false;
  private reportTimer: ReturnType<typeof setTimeout> | undefined;
  private membersTimer: ReturnType<typeof setTimeout> | undefined;
  private membersAskedAt = Number.NEGATIVE_INFINITY;
  private isTelling = false;
  private teamId: string | undefined;
  /** The route that is being taken over, as its value under `shownRouteKey`. */
  private comingRoute: string | undefined;

  constructor(
    private readonly live: TogetherLiveSession,
    private readonly ownId: string,
  ) {
    super();
  }

  override onStart(): void {
    const { live } = this;
    this.track(
      live.isConnected.subscribe(() => live.isConnected.getValue() && this.loadCurrentTeam()),
    );
    this.track(live.teamLocation.subscribe(() => this.followMember()));
    this.track(live.teamMembers.subscribe(() => this.followMembership()));
    this.track(live.teamRoute.subscribe(() => void this.tellRouteSwitches()));
    this.track(live.workout.status.subscribe(() => this.followWorkout()));
    this.track(currentTeam.subscribe(() => this.followTeam()));
    this.track(() => {
      clearTimeout(this.membersTimer);
      this.comingRoute = undefined;
      currentTeam.setValue(undefined);
    });
  }

  /** The members who share their position. */
  get mates(): Teammate[] {
    const now = performance.now();
    return [...this.whereabouts].flatMap(([id, { position, speed, movedAt }]) => {
      const profile = this.profiles.get(id);
      const quietMinutes = Math.floor((now - movedAt) / 60_000);
      return profile && position ? { profile, position, speed, quietMinutes } : [];
    });
  }

  readonly loadCurrentTeam = async (): Promise<void> => {
    const isNewest = this.teamLoads.begin();
    const { data } = await wrapAsViewState(teamClient().callGetCurrentTeam({}));
    if (!data || !isNewest()) return;
    const { currentTeam: team } = data;
    currentTeam.setValue(team?.id ? team : undefined);
    if (!team?.id) return;
    this.askForMembers();
    await this.showTeamRoute(team);
  };

  private followTeam(): void {
    // Drop an older answer: from before the first invitation, it says that there is no team.
    this.teamLoads.begin();
    const team = currentTeam.getValue();
    const { id, mqttSubscriptionTopic = '' } = team ?? {};
    if (id !== this.teamId) {
      this.teamId = id;
      this.profiles.clear();
      this.whereabouts.clear();
      this.notify();
    }
    this.live.teamTopic.setValue(mqttSubscriptionTopic);
    this.followWorkout();
    // The user may have made the team for this route. It counts as taken over, or it would replace a later choice.
    if (team && team.currentRouteId === usedRoute.getValue()?.id) void this.showTeamRoute(team);
  }

  /** Takes over each route of the team only once, since the user may have chosen another one afterwards. */
  private async showTeamRoute({ id, currentRouteId }: Team): Promise<void> {
    const key = `${id}/${currentRouteId}`;
    // The user may still be answering the question about its maps.
    if (key === this.comingRoute) return;
    this.comingRoute = key;
    const isNewest = () => this.comingRoute === key;
    const shown = await this.box.readKeyValueString(shownRouteKey);
    if (shown !== key && isNewest() && (await takeOver(currentRouteId, isNewest))) {
      await this.box.putKeyValue(shownRouteKey, key);
    }
    if (isNewest()) this.comingRoute = undefined;
  }

  /** Somebody who has left disappears at once, also if the new list comes late or not at all. */
  private followMembership(): void {
    const { userId = '', type } = this.live.teamMembers.getValue() ?? {};
    if (type !== Type.JOIN) this.profiles.delete(userId);
    this.notify();
    // Drop a list that was requested before the change.
    this.memberLoads.begin();
    void this.loadCurrentTeam();
  }

  private followMember(): void {
    const { teamId, userId, record } = this.live.teamLocation.getValue() ?? {};
    if (!userId || userId === this.ownId || teamId !== currentTeam.getValue()?.id) return;
    const place = record?.locationWgs84;
    this.whereabouts.set(userId, {
      position: place && wgs84ToGcj02(place),
      speed: record?.speedMetersPerSecond,
      heardAt: performance.now(),
      movedAt: performance.now(),
    });
    if (!this.profiles.has(userId)) this.askForMembers();
    this.notify();
  }

  /** Throttled: many events cause one request, but the last event is never ignored. */
  private askForMembers(): void {
    if (this.membersTimer !== undefined) return;
    const pause = this.membersAskedAt + membersPauseMs - performance.now();
    this.membersTimer = setTimeout(
      () => {
        this.membersTimer = undefined;
        this.membersAskedAt = performance.now();
        void this.loadMembers();
      },
      Math.max(0, pause),
    );
  }

  private async loadMembers(): Promise<void> {
    const team = currentTeam.getValue();
    if (!team) return;
    const isNewest = this.memberLoads.begin();
    const askedAt = performance.now();
    const { data: members } = await wrapAsViewState(fetchMembers(team.id));
    if (!members || !isNewest() || currentTeam.getValue()?.id !== team.id) return;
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
    this.notify();
  }

  /** Shows one dialog at a time, and skips changes that are outdated by then. */
  private async tellRouteSwitches(): Promise<void> {
    if (this.isTelling) return;
    this.isTelling = true;
    let told: TeamRouteChange | undefined;
    let news = this.findRouteSwitch();
    while (news && news !== told) {
      await this.tellRouteSwitch(news);
      told = news;
      news = this.findRouteSwitch();
    }
    this.isTelling = false;
  }

  /** Returns the latest change, unless the map shows that route already. */
  private findRouteSwitch(): TeamRouteChange | undefined {
    const change = this.live.teamRoute.getValue();
    const routeId = change?.event.routeId;
    if (!routeId || change.teamId !== currentTeam.getValue()?.id) return undefined;
    return routeId === usedRoute.getValue()?.id ? undefined : change;
  }

  private async tellRouteSwitch({ userId, event }: TeamRouteChange): Promise<void> {
    const [{ data: answer }, { data: profile }] = await Promise.all([
      wrapAsViewState(routeClient().callGetRoute({ id: event.routeId })),
      wrapAsViewState(fetchUserProfileV2(userId)),
    ]);
    if (this.isDisposed) return;
    if (answer?.route && profile?.base) {
      const title = `${profile.base.nickname || '队友'}已将共享切换为`;
      await showConfirmDialog(title, { message: `[${answer.route.title}]`, cancelText: '' });
    }
    if (this.isDisposed) return;
    await this.box.removeKeyValue(shownRouteKey);
    await this.loadCurrentTeam();
  }

  /** Reports the workout from the start, or from the moment when the user joins a team. */
  private followWorkout(): void {
    const isOngoing = this.live.workout.status.getValue() === 'ongoing';
    const isReporting = isOngoing && currentTeam.getValue() !== undefined;
    if (isReporting === this.isReporting) return;
    this.isReporting = isReporting;
    const isCurrent = this.reports.begin();
    clearTimeout(this.reportTimer);
    if (isReporting) void this.reportOnAndOn(isCurrent);
  }

  private async reportOnAndOn(isCurrent: () => boolean): Promise<void> {
    void this.reportTeamSummary();
    const seconds = await loadSummaryInterval();
    if (!isCurrent()) return;
    this.reportTimer = setTimeout(() => void this.reportOnAndOn(isCurrent), seconds * 1000);
  }

  /** No retry: the next report contains the same figures. */
  private async reportTeamSummary(): Promise<void> {
    const team = currentTeam.getValue();
    const activity = this.live.workout.currentActivity.getValue();
    if (!team || !activity) return;
    await wrapAsViewState(
      teamClient().callUpdateActivitySummary({
        teamId: team.id,
        distanceMeters: activity.totalDistanceMeter,
        workKilojoules: activity.activeCalories,
        duration: { seconds: BigInt(Math.floor(activity.duration / 1000)) },
        stepCount: Math.floor(activity.totalStepCount),
      }),
    );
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

const fetchUserProfileV2 = (id: string) =>
  awaitWithRetryPolicy(() => peltraClient().callGetProfileV2({ id }), {
    strategy: 'numberOfRetries',
    intervalMs: 200,
  });

/**
 * Uses the route of the team, or none, unless the user chooses another one meanwhile. Resolves with false if that has
 * failed or isn't the newest route any more.
 */
async function takeOver(routeId: string, isNewest: () => boolean): Promise<boolean> {
  const before = usedRoute.getValue()?.id;
  if (routeId === (before ?? '')) return true;
  const route = routeId ? await fetchWholeRoute(routeId) : undefined;
  if ((routeId && !route) || !isNewest()) return false;
  if (route) {
    // A dialog that opens while the page above closes would close with it.
    await waitForRest();
    await keepRouteMaps(route.track, isNewest);
    if (!isNewest()) return false;
  }
  if (usedRoute.getValue()?.id === before) usedRoute.setValue(route);
  return true;
}

/** Loads a route with its points and reports, if these are available. Undefined without a track. */
async function fetchWholeRoute(routeId: string) {
  const [{ data: route }, { points, intelligence }] = await Promise.all([
    wrapAsViewState(fetchRouteOnMap(routeId)),
    fetchRouteFinds(routeId),
  ]);
  if (!route || !points || !intelligence) showLoadFailure();
  if (!route?.track.length) return undefined;
  return { ...route, points: points ?? [], intelligence: intelligence ?? [] };
}
