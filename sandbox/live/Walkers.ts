import { metresBetween, type Position } from '../map/ground.ts';
import { heightAt } from '../map/hills.ts';
import { leadWalk, measureLine } from '../map/walks.ts';
import { positionsOf } from '../rules/positions.ts';
import { findTeamOf, requireTeam, switchRoute } from '../rules/teams.ts';
import type { WorldDatabase } from '../world/index.ts';
import { walkOf } from '../world/routes.ts';
import { type Team, walkedRouteIds, walkingTeamId } from '../world/teams.ts';
import { teamSpeed, walkerNames, walkerSpeeds } from '../world/walkers.ts';
import { tellTeam } from './events.ts';

const stepMs = 1000;
const routeSwitchMs = 240_000;
const companySize = 4;
/** Walkers further away from a user are no company. */
const companyMetres = 600;
/** Routes and streets within this distance of a user are used for walkers. */
const nearMetres = 150;
/** A stranger turns back this far from the meeting point. A team walks its whole route. */
const strollMetres = 500;
/** Half the size of a round through the streets, in degrees. */
const roundSize = 0.0025;

type Line = ReturnType<typeof measureLine>;

/** The point of a line that is nearest to a user. */
interface Meeting {
  line: Line;
  /** Metres from the start of the line to the point, and from the point to the user. */
  behind: number;
  metres: number;
}

interface Walk {
  line: Line;
  /** Metres from the start of the line: both ends of the walk, and its first position. */
  from: number;
  to: number;
  begin: number;
  speed: number;
  startedAt: number;
}

/**
 * Moves the sandbox's people on the map: some near each user who is in a workout, and a team that sometimes changes its
 * route. They are hidden while no phone is connected, or when somebody is logged in as them.
 */
export class Walkers {
  private phones: readonly string[] = [];
  private timer: NodeJS.Timeout | undefined;
  private routeSwitchedAt = 0;
  private readonly walks = new Map<string, Walk>();
  private readonly walkerIds: readonly string[];

  constructor(private readonly database: WorldDatabase) {
    const isWalker = ({ nickname }: { nickname: string }) =>
      (walkerNames as readonly string[]).includes(nickname);
    this.walkerIds = database.people.filter(isWalker).map(({ id }) => id);
  }

  /** `phones` are the ids of the people who are connected now. */
  accompany(phones: readonly string[]): void {
    this.phones = phones;
    if (phones.length === 0) this.stop();
    else if (!this.timer) {
      this.routeSwitchedAt = Date.now();
      this.timer = setInterval(() => this.walkOn(Date.now()), stepMs);
    }
  }

  stop(): void {
    clearInterval(this.timer);
    this.timer = undefined;
    for (const id of this.walks.keys()) this.goHome(id);
  }

  private get positions() {
    return positionsOf(this.database);
  }

  private walkOn(now: number): void {
    for (const id of this.walks.keys()) if (!this.isFree(id)) this.goHome(id);
    for (const phone of this.phones) {
      this.joinTeam(phone, now);
      this.joinStranger(phone, now);
    }
    for (const [id, walk] of this.walks) {
      const at = findPlace(walk, now);
      const { speed } = walk;
      this.positions.place(id, { at, time: now, elevationMeter: heightAt(at), speed });
    }
  }

  private joinStranger(personId: string, now: number): void {
    const at = this.positions.find(personId, now)?.at;
    if (!at || !this.positions.findWorkout(personId)) return;
    const isNear = (id: string, metres: number) => {
      const other = this.positions.find(id, now);
      return other !== undefined && metresBetween(at, other.at) <= metres;
    };
    const company = this.walkerIds.filter((id) => this.walks.has(id) && isNear(id, companyMetres));
    if (company.length >= companySize) return;
    const idle = this.walkerIds.filter((id) => !company.includes(id) && this.isIdle(id, now));
    const meeting = idle.length > 0 && this.findMeeting(at);
    if (!meeting) return;
    idle.slice(0, companySize - company.length).forEach((id, index) => {
      const place = company.length + index;
      const distance = (place % 2 ? -1 : 1) * (40 + 50 * place);
      const speed = walkerSpeeds[place % walkerSpeeds.length] ?? 1;
      this.setOff(id, meeting, { distance, speed, reach: strollMetres });
    });
  }

  /** Whether the walker can be sent to a new place. Members of a team stay with it. */
  private isIdle(id: string, now: number): boolean {
    if (findTeamOf(this.database, id)) return false;
    const place = this.walks.has(id) && this.positions.find(id, now);
    if (!place) return this.isFree(id);
    return !this.phones.some((phone) => {
      const other = this.positions.find(phone, now);
      return other && metresBetween(place.at, other.at) <= companyMetres;
    });
  }

  private joinTeam(personId: string, now: number): void {
    const team = findTeamOf(this.database, personId);
    const members = team?.memberIds.filter((id) => this.isFree(id)) ?? [];
    const [leader] = members;
    if (!team || !leader) return;
    if (team.id === walkingTeamId && now - this.routeSwitchedAt > routeSwitchMs) {
      this.routeSwitchedAt = now;
      this.leadElsewhere(team, leader);
    }
    const route = this.database.routes.get(requireTeam(this.database, leader).routeId);
    if (!route) return;
    const { points } = walkOf(route);
    const line = measureOnce(points);
    const waiting = members.filter((id) => this.walks.get(id)?.line !== line);
    if (waiting.length === 0) return;
    const at = this.positions.find(personId, now)?.at ?? (points[0] as Position);
    const meeting = meetOn(points, at);
    for (const [index, id] of waiting.entries()) {
      const distance = 25 + 20 * index;
      this.setOff(id, meeting, { distance, speed: teamSpeed, reach: meeting.line.metres });
    }
  }

  private leadElsewhere(team: Team, leaderId: string): void {
    const place = (walkedRouteIds as readonly string[]).indexOf(team.routeId);
    const routeId = walkedRouteIds[(place + 1) % walkedRouteIds.length] ?? '';
    const switched = switchRoute(this.database, leaderId, routeId);
    tellTeam(this.database, switched, leaderId, { case: 'routeUpdated', value: { routeId } });
  }

  /** Real users move by themselves: accounts created by a login, and all who are logged in. */
  private isFree(personId: string): boolean {
    const { sessions } = this.database;
    return !personId.startsWith('u-') && !sessions.find((session) => session.personId === personId);
  }

  /** On the nearest route, otherwise through the streets or across the fields. Undefined outside the land. */
  private findMeeting(at: Position): Meeting | undefined {
    const onRoutes = this.database.routes.all().map((route) => meetOn(walkOf(route).points, at));
    const nearest = onRoutes.reduce((one, other) => (other.metres < one.metres ? other : one));
    if (nearest.metres <= nearMetres) return nearest;
    const [x, y] = at;
    const west: Position = [x - roundSize, y];
    const east: Position = [x + roundSize, y];
    const { points } = leadWalk([west, [x, y + roundSize], east]);
    if (points.length < 2) return undefined;
    const round = meetOn(points, at);
    return round.metres <= nearMetres ? round : meetOn([west, east], at);
  }

  /** `distance` is how far from the meeting point the walk begins. */
  private setOff(
    id: string,
    { line, behind }: Meeting,
    { distance, speed, reach }: { distance: number; speed: number; reach: number },
  ): void {
    const from = Math.max(0, behind - reach);
    const to = Math.min(line.metres, behind + reach);
    const isOnWay = behind + distance >= from && behind + distance <= to;
    const begin = Math.min(to, Math.max(from, behind + (isOnWay ? distance : -distance)));
    this.walks.set(id, { line, from, to, begin, speed, startedAt: Date.now() });
    this.positions.beginWorkout(id, `walk-of-${id}`);
  }

  private goHome(id: string): void {
    this.walks.delete(id);
    this.positions.endWorkout(id);
    this.positions.forget(id);
  }
}

/** Walks to and fro between both ends. */
function findPlace({ line, from, to, begin, speed, startedAt }: Walk, now: number): Position {
  const length = to - from;
  const walked = (begin - from + (speed * (now - startedAt)) / 1000) % (2 * length);
  return line.placeAt(from + (walked > length ? 2 * length - walked : walked));
}

const measuredLines = new WeakMap<readonly Position[], Line>();
const searchStepMetres = 20;

function measureOnce(points: readonly Position[]): Line {
  const line = measuredLines.get(points) ?? measureLine(points);
  measuredLines.set(points, line);
  return line;
}

function meetOn(points: readonly Position[], at: Position): Meeting {
  const line = measureOnce(points);
  const meeting = { line, behind: 0, metres: Number.POSITIVE_INFINITY };
  for (let behind = 0; behind <= line.metres; behind += searchStepMetres) {
    const metres = metresBetween(line.placeAt(behind), at);
    if (metres < meeting.metres) Object.assign(meeting, { behind, metres });
  }
  return meeting;
}
