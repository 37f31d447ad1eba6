import {
  CampaignJoinLimit,
  type CampaignVisibility,
  InsurancePlanCode,
} from '#/proto/gen/peltra/campaign_pb';
import type { Light } from '../pictures/light.ts';
import type { Motif } from '../pictures/scene.ts';
import { type Random, seededRandom } from '../random.ts';
import { tagIdOf } from './activities.ts';
import { type GroupPlan, type PostPlan, postPlans } from './campaignPlans.ts';
import { showcase } from './campaignShowcase.ts';
import type { Club, ClubWorld } from './clubs.ts';
import { type MeetingPoint, meetingPoints } from './meetingPoints.ts';
import { questionnaireIdOf } from './questionnaires.ts';
import { chinaHour, chinaTime, chinaWeekday, days, hours } from './time.ts';

export interface Picture {
  id: string;
  path: string;
  width: number;
  height: number;
}

/** A campaign as people see it. They join one of its groups. */
export interface Post {
  id: string;
  clubId: string;
  title: string;
  content: string;
  /** The first one is the cover. */
  pictures: Picture[];
  tagIds: number[];
  cityCode: string;
  place: MeetingPoint;
  startsAt: number;
  endsAt: number;
  createdAt: number;
  skinId: string;
  /** The position in the city's feed that is reserved for it, or 0. */
  curatedIndex: number;
  isCalledOff: boolean;
  /** Empty without a questionnaire. */
  questionnaireId: string;
  /** People must answer it before they join. */
  isQuestionnaireRequired: boolean;
  /** Undefined means visible to everybody. */
  visibility?: CampaignVisibility;
}

export interface RefundTier {
  hoursBefore: number;
  refundPercent: number;
}

/** A sign-up group of a post, with its own places. */
export interface Campaign {
  id: string;
  postId: string;
  /** Empty when it is the only group. */
  groupName: string;
  /** In fen. */
  price: number;
  places: number;
  /** The length of the waiting list, or 0 for none. */
  waitingPlaces: number;
  /** 0 when people can join from the start. */
  opensAt: number;
  joinDeadline: number;
  /** The deadline for a full refund without asking the organiser. */
  quitDeadline: number;
  refundTiers: RefundTier[];
  joinLimit: CampaignJoinLimit;
  /** Member groups of the club that may join, if only some may. */
  memberGroupIds?: string[];
  /** Max tickets for each person, or 0 for no limit. */
  ticketLimit: number;
  insurancePlan: InsurancePlanCode;
  /** People must name who is insured before they join. */
  isInsuranceRequired: boolean;
  /** Deleted by the organiser. Old orders still need it. */
  isRemoved?: boolean;
}

export interface CampaignWorld {
  posts: Post[];
  campaigns: Campaign[];
}

const plans = [...showcase, ...postPlans].flatMap(repeatWeekly);

/** A post of the sandbox's own clubs. */
export interface ScheduledPost {
  /** With the id of this post. */
  plan: PostPlan;
  /** The id in the list of plans. */
  planId: string;
  startsAt: number;
  /** The start of the sandbox that added it. */
  addedAt: number;
}

/**
 * The first start of the sandbox adds a post for each plan. A later start adds another one for each plan whose last post
 * has passed: `free-places-turn2` follows `free-places`.
 */
export function schedulePosts(starts: readonly number[]): ScheduledPost[] {
  const posts: ScheduledPost[] = [];
  const latest = new Map<string, ScheduledPost>();
  const isTaken = ({ title }: PostPlan, time: number) =>
    posts.some(({ plan, startsAt }) => plan.title === title && startsAt === time);
  for (const addedAt of starts) {
    for (const plan of plans) {
      const last = latest.get(plan.id);
      let startsAt = findStart(plan, addedAt);
      if (last) {
        const isHistory = startsAt + hours(plan.hours) <= addedAt;
        if (isHistory || !hasPassed(last, addedAt)) continue;
        // Plans for several weeks share their days.
        while (isTaken(plan, startsAt)) startsAt += days(7);
      }
      const turn = posts.filter(({ planId }) => planId === plan.id).length + 1;
      const id = turn > 1 ? `${plan.id}-turn${turn}` : plan.id;
      const post = { plan: { ...plan, id }, planId: plan.id, startsAt, addedAt };
      latest.set(plan.id, post);
      posts.push(post);
    }
  }
  return posts;
}

/** The ids of the newest posts of the showcase. */
export const listShowcase = (posts: readonly Post[]): string[] =>
  showcase.flatMap(
    (plan) =>
      posts.findLast(({ id }) => id === plan.id || id.startsWith(`${plan.id}-turn`))?.id ?? [],
  );

/** True when the post no longer shows what its plan is for, such as free places. */
function hasPassed({ plan, startsAt, addedAt }: ScheduledPost, now: number): boolean {
  if (plan.opensIn) return now >= findOpening(plan, addedAt);
  if (plan.startsIn === undefined) return isTooLate(plan, startsAt, now);
  return now >= (plan.startsIn > 0 ? startsAt : startsAt + hours(plan.hours));
}

export function createCampaigns(
  { clubs }: ClubWorld,
  schedule: readonly ScheduledPost[],
): CampaignWorld {
  const world: CampaignWorld = { posts: [], campaigns: [] };
  for (const scheduled of schedule) {
    const { plan, addedAt } = scheduled;
    const club = clubs.find(({ name }) => name === plan.club);
    if (!club) throw new Error(`No club in the world is called ${plan.club}`);
    const post = createPost(scheduled, club, seededRandom(`post ${plan.id}`));
    world.posts.push(post);
    for (const [index, group] of plan.groups.entries()) {
      world.campaigns.push(createCampaign(plan, group, post, index, addedAt));
    }
  }
  return world;
}

function repeatWeekly(plan: PostPlan): PostPlan[] {
  if (!plan.weeks) return [plan];
  return plan.weeks.map((week, turn) => ({
    ...plan,
    id: `${plan.id}-${week + 1}`,
    week,
    // The cover changes each week.
    motifs: [...plan.motifs.slice(turn), ...plan.motifs.slice(0, turn)],
  }));
}

const weekdays = ['sun', 'mon', 'tue', 'wed', 'thu', 'fri', 'sat'];

/** The next such day on which people can still join, plus `week` weeks. */
function findStart(plan: PostPlan, now: number): number {
  const { startsIn, when, week = 0 } = plan;
  if (startsIn !== undefined) return Math.floor((now + hours(startsIn)) / hours(1)) * hours(1);
  const [weekday, clock] = when ?? ['sat', '09:00'];
  const daysAhead = (weekdays.indexOf(weekday) - chinaWeekday(now) + 7) % 7;
  const next = chinaTime(now, clock, daysAhead);
  return next + days(7 * (week + (isTooLate(plan, next, now) ? 1 : 0)));
}

const isTooLate = ({ closesBefore = 12 }: PostPlan, startsAt: number, now: number) =>
  startsAt - hours(closesBefore + 3) < now;

const findOpening = ({ opensIn }: PostPlan, now: number): number =>
  opensIn ? chinaTime(now, '20:00', opensIn) : 0;

function createPost({ plan, startsAt, addedAt }: ScheduledPost, club: Club, random: Random): Post {
  const place = meetingPoints[plan.place];
  return {
    id: plan.id,
    clubId: club.id,
    title: plan.title,
    content: plan.text.join('\n'),
    pictures: plan.motifs
      .slice(0, random.integer(3, 7))
      .map((motif, index) => createPicture(plan, motif, index, startsAt)),
    tagIds: plan.themes.map(tagIdOf),
    cityCode: place.address.startsWith('湖州') ? '330500' : '330100',
    place,
    startsAt,
    endsAt: startsAt + hours(plan.hours),
    createdAt: Math.min(startsAt, addedAt) - days(random.between(3, 12)),
    skinId: plan.skinId ?? '',
    curatedIndex: plan.curatedIndex ?? 0,
    isCalledOff: false,
    questionnaireId: plan.questionnaire ? questionnaireIdOf(plan.questionnaire) : '',
    isQuestionnaireRequired: plan.isQuestionnaireRequired ?? false,
  };
}

const shapes = {
  cover: { width: 800, height: 600 },
  landscape: { width: 800, height: 500 },
  splash: { width: 750, height: 1334 },
};

function createPicture(
  { id, hours: duration, motifs, isPortrait }: PostPlan,
  motif: Motif,
  index: number,
  startsAt: number,
): Picture {
  const kind = index === 0 && isPortrait ? 'splash' : index % 3 === 2 ? 'landscape' : 'cover';
  const light = lightAt(startsAt + hours((duration * index) / motifs.length), id);
  const path = `/pictures/${kind}/${motif}-${id}-${light}.webp`;
  return { id: `picture-${id}-${index}`, path, ...shapes[kind] };
}

/** The weather stays the same all day. Only the light changes with the hour. */
function lightAt(time: number, postId: string): Light['name'] {
  const hour = chinaHour(time);
  if (hour < 8) return 'morning';
  if (hour < 16) return seededRandom(`weather ${postId}`).pick(['day', 'day', 'mist', 'autumn']);
  if (hour < 18) return 'sunset';
  return hour < 19 ? 'dusk' : 'night';
}

function createCampaign(
  plan: PostPlan,
  group: GroupPlan,
  { id: postId, startsAt }: Post,
  index: number,
  now: number,
): Campaign {
  const { hoursBefore, refundPercent } = group.refund ?? { hoursBefore: 24, refundPercent: 50 };
  return {
    id: `${postId}-${index + 1}`,
    postId,
    groupName: group.name ?? '',
    price: Math.round(group.price * 100),
    places: group.places,
    waitingPlaces: group.waitingPlaces ?? 10,
    opensAt: findOpening(plan, now),
    joinDeadline: startsAt - hours(group.closesBefore ?? plan.closesBefore ?? 12),
    quitDeadline: startsAt - hours(hoursBefore),
    refundTiers: refundPercent && hoursBefore ? [{ hoursBefore, refundPercent }] : [],
    joinLimit: group.isForMembers ? CampaignJoinLimit.CLUB_MEMBER : CampaignJoinLimit.ALL,
    ticketLimit: group.ticketLimit ?? 0,
    insurancePlan: plan.isInsured ? InsurancePlanCode.LOW_202304 : InsurancePlanCode.WITH_OUT,
    isInsuranceRequired: plan.isInsuranceRequired ?? false,
  };
}
