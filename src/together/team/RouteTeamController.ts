import { teamClient } from '#/data/clients';
import { LoadOrder } from '#/data/LoadOrder';
import { wrapAsViewState } from '#/data/viewState';
import type { TogetherLiveSession } from '#/together/live/shared/TogetherLiveSession';
import { usedRoute } from '#/together/route/shared/routeChoice';
import { BaseViewModel } from '#/widgets/viewModel/BaseViewModel';
import { keepTrying } from './keepTrying';
import { currentTeam } from './shared/currentTeam';
import { type Teammate, Teammates } from './Teammates';
import { TeamRoute } from './TeamRoute';
import { WorkoutReports } from './WorkoutReports';

/**
 * Keeps `currentTeam` up to date, with its members and its route. Only the backend knows who is in a team, so ask it again
 * whenever an event may have been missed.
 */
export class RouteTeamController extends BaseViewModel {
  private readonly loads = this.track(new LoadOrder());
  /** Undefined without a team, as is its route. */
  private teammates: Teammates | undefined;
  private route: TeamRoute | undefined;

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
    this.track(live.teamMembers.subscribe(() => void this.loadCurrentTeam()));
    this.track(live.teamRoute.subscribe(() => this.followSwitch()));
    this.track(currentTeam.subscribe(() => this.followTeam()));
    this.track(new WorkoutReports(live.workout));
    // This also disposes the teammates and the route.
    this.track(() => currentTeam.setValue(undefined));
  }

  /** The members who share their position. */
  get mates(): Teammate[] {
    return this.teammates?.visible ?? [];
  }

  readonly loadCurrentTeam = async (): Promise<void> => {
    const isNewest = this.loads.begin();
    const request = keepTrying(() => teamClient().callGetCurrentTeam({}), isNewest);
    const { data } = await wrapAsViewState(request);
    if (!data || !isNewest()) return;
    const team = data.currentTeam?.id ? data.currentTeam : undefined;
    currentTeam.setValue(team);
    if (!team) return;
    this.teammates?.refresh();
    await this.route?.follow(team.currentRouteId);
  };

  private followTeam(): void {
    // Drop an older answer: from before the first invitation, it says that there is no team.
    this.loads.begin();
    const team = currentTeam.getValue();
    if (team?.id !== this.teammates?.teamId) {
      this.teammates?.dispose();
      this.route?.dispose();
      this.teammates = team && new Teammates(team.id, this.ownId, this.live, () => this.notify());
      this.route = team && new TeamRoute(team.id);
      this.notify();
    }
    this.live.teamTopic.setValue(team?.mqttSubscriptionTopic ?? '');
    // The user may have made the team for this route. It counts as taken over, or it would replace a later choice.
    if (team && team.currentRouteId === usedRoute.getValue()?.id) {
      void this.route?.follow(team.currentRouteId);
    }
  }

  private followSwitch(): void {
    const change = this.live.teamRoute.getValue();
    if (!change?.event.routeId || change.teamId !== currentTeam.getValue()?.id) return;
    void this.route?.follow(change.event.routeId, change.userId);
    // Also outdates an answer from before the switch.
    void this.loadCurrentTeam();
  }
}
