import { teamClient } from '#/data/clients';
import { LoadOrder } from '#/data/LoadOrder';
import { wrapAsViewState } from '#/data/viewState';
import type {
  TeamRouteChange,
  TogetherLiveSession,
} from '#/together/live/shared/TogetherLiveSession';
import { usedRoute } from '#/together/route/shared/routeChoice';
import { BaseViewModel } from '#/widgets/viewModel/BaseViewModel';
import { currentTeam } from './shared/currentTeam';
import { type Teammate, Teammates } from './Teammates';
import { keepTrying, TeamRoute } from './TeamRoute';
import { WorkoutReports } from './WorkoutReports';

/**
 * Keeps `currentTeam` up to date, with its members and its route. Only the backend knows who is in a team, so ask it again
 * whenever an event may have been missed.
 */
export class RouteTeamController extends BaseViewModel {
  private readonly loads = this.track(new LoadOrder());
  private readonly route = this.track(new TeamRoute());
  /** Undefined without a team. */
  private teammates: Teammates | undefined;
  /** The switch of the route that is being told. */
  private news: TeamRouteChange | undefined;
  /** The route that the user was told of last. Undefined when the map has caught up. */
  private toldRouteId: string | undefined;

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
    this.track(live.teamRoute.subscribe(() => void this.tellRouteSwitches()));
    this.track(currentTeam.subscribe(() => this.followTeam()));
    this.track(new WorkoutReports(live.workout));
    // This also disposes the teammates.
    this.track(() => currentTeam.setValue(undefined));
  }

  /** The members who share their position. */
  get mates(): Teammate[] {
    return this.teammates?.visible ?? [];
  }

  readonly loadCurrentTeam = async (): Promise<void> => {
    const isNewest = this.loads.begin();
    // Tell a switch first that has arrived meanwhile.
    const hasNews = () => this.news !== undefined && this.isNews(this.live.teamRoute.getValue());
    const request = keepTrying(
      () => teamClient().callGetCurrentTeam({}),
      () => isNewest() && !hasNews(),
    );
    const { data } = await wrapAsViewState(request);
    if (!data || !isNewest()) return;
    const team = data.currentTeam?.id ? data.currentTeam : undefined;
    currentTeam.setValue(team);
    if (!team) return;
    this.teammates?.refresh();
    if (hasNews()) return;
    await this.route.show(team);
  };

  private followTeam(): void {
    // Drop an older answer: from before the first invitation, it says that there is no team.
    this.loads.begin();
    const team = currentTeam.getValue();
    if (team?.id !== this.teammates?.teamId) {
      this.teammates?.dispose();
      this.teammates = team && new Teammates(team.id, this.ownId, this.live, () => this.notify());
      this.notify();
    }
    this.live.teamTopic.setValue(team?.mqttSubscriptionTopic ?? '');
    // The user may have made the team for this route. It counts as taken over, or it would replace a later choice.
    if (team && team.currentRouteId === usedRoute.getValue()?.id) void this.route.show(team);
  }

  /** Shows one dialog at a time, and skips changes that are outdated by then. */
  private async tellRouteSwitches(): Promise<void> {
    const { teamRoute } = this.live;
    const change = teamRoute.getValue();
    if (change) this.route.dropOutdated(change);
    if (this.news) return;
    for (let news = change; this.isNews(news); news = teamRoute.getValue()) {
      this.news = news;
      const isTold = await this.route.tellSwitch(news, () => teamRoute.getValue() === news);
      if (isTold) this.toldRouteId = news.event.routeId;
      if (this.isDisposed) return;
      await this.loadCurrentTeam();
    }
    this.news = undefined;
    this.toldRouteId = undefined;
  }

  /** False for a switch to the route that the user knows: the last one they were told of, or that on the map. */
  private isNews(change: TeamRouteChange | undefined): change is TeamRouteChange {
    if (!change?.event.routeId || change === this.news) return false;
    const knownRouteId = this.toldRouteId ?? usedRoute.getValue()?.id;
    return change.teamId === currentTeam.getValue()?.id && change.event.routeId !== knownRouteId;
  }
}
