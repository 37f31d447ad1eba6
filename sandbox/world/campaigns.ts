import { CampaignJoinLimit, InsurancePlanCode } from '#/proto/gen/peltra/campaign_pb';
import { ParticipantSignInStatus } from '#/proto/gen/peltra/participant_pb';
import { TicketInfo_State } from '#/proto/gen/peltra/ticket_pb';
import { type Random, seededRandom } from '../random.ts';
import { tagIdOf } from './activities.ts';
import { type GroupPlan, type PostPlan, postPlans } from './campaignPlans.ts';
import { showcase, visitors } from './campaignShowcase.ts';
import type { Club, ClubWorld } from './clubs.ts';
import { type MeetingPoint, meetingPoints } from './meetingPoints.ts';
import type { Person } from './people.ts';
import { chinaHour, chinaTime, chinaWeekday, days, hours } from './time.ts';

export interface Picture {
  id: string;
  path: string;
  width: number;
  height: number;
}

/** What a club invites to. Whoever comes joins one of its campaigns. */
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
  /** Where the feed of the city shows it out of turn; 0 for nowhere. */
  curatedIndex: number;
  isCalledOff: boolean;
}

export interface RefundTier {
  hoursBefore: number;
  refundPercent: number;
}

/** One group of a post, with places of its own. */
export interface Campaign {
  id: string;
  postId: string;
  /** Empty when it is the only group. */
  groupName: string;
  /** In fen. */
  price: number;
  places: number;
  /** How many may wait for a free place; 0 without a waiting list. */
  waitingPlaces: number;
  /** When joining begins; 0 for at once. */
  opensAt: number;
  joinDeadline: number;
  /** Until then a refund needs nobody's consent. */
  quitDeadline: number;
  refundTiers: RefundTier[];
  joinLimit: CampaignJoinLimit;
  /** How many tickets one person may buy; 0 for any number. */
  ticketLimit: number;
  insurancePlan: InsurancePlanCode;
}

/** The numbers are those that calls carry. */
export enum OrderStatus {
  Created = 100,
  Paid = 200,
  Cancelled = 400,
  Closed = 600,
}

/** What somebody bought at once. Its tickets are the bundle in the wallet. */
export interface Order {
  /** Digits only: some messages carry it as a number. */
  id: string;
  campaignId: string;
  buyerId: string;
  participationId: string;
  status: OrderStatus;
  /** For all tickets, in fen. */
  price: number;
  /** Stands in the waiting list until enough places are free. */
  isWaiting: boolean;
  createdAt: number;
}

export interface Ticket {
  id: string;
  orderId: string;
  campaignId: string;
  /** Who goes; not the buyer once the ticket has been passed on. */
  holderId: string;
  participationId: string;
  state: TicketInfo_State;
}

/** What is known of somebody who takes part: insurance, presence. */
export interface Participation {
  id: string;
  campaignId: string;
  personId: string;
  /** Empty until an insurance has been claimed. */
  policyNo: string;
  signIn: ParticipantSignInStatus;
}

export interface CampaignWorld {
  posts: Post[];
  campaigns: Campaign[];
  orders: Order[];
  tickets: Ticket[];
  participations: Participation[];
}

export function createCampaigns(
  people: readonly Person[],
  { clubs, clubStaff }: ClubWorld,
  now: number,
): CampaignWorld {
  const world: CampaignWorld = {
    posts: [],
    campaigns: [],
    orders: [],
    tickets: [],
    participations: [],
  };
  const visitorIds = people
    .filter(({ nickname }) => visitors.includes(nickname))
    .map(({ id }) => id);

  for (const plan of [...showcase, ...postPlans].flatMap(repeatWeekly)) {
    const club = clubs.find(({ name }) => name === plan.club);
    if (!club) throw new Error(`No club in the world is called ${plan.club}`);
    const random = seededRandom(`post ${plan.id}`);
    const post = createPost(plan, club, random, now);
    world.posts.push(post);

    const staffIds = clubStaff
      .filter(({ clubId }) => clubId === club.id)
      .map((one) => one.personId);
    const strangers = people
      .map(({ id }) => id)
      .filter((id) => !visitorIds.includes(id) && !staffIds.includes(id));
    const guests = random.sample(strangers, strangers.length);
    for (const [index, group] of plan.groups.entries()) {
      const campaign = createCampaign(plan, group, post, index, now);
      world.campaigns.push(campaign);
      fillCampaign(world, campaign, post, plan, { guests, visitorIds, random }, now);
    }
  }
  return world;
}

function repeatWeekly(plan: PostPlan): PostPlan[] {
  if (!plan.weeks) return [plan];
  return plan.weeks.map((week) => ({ ...plan, id: `${plan.id}-${week + 1}`, week }));
}

const weekdays = ['sun', 'mon', 'tue', 'wed', 'thu', 'fri', 'sat'];

/** The next such day on which people can still join, and so many weeks after it. */
function findStart({ startsIn, when, week = 0, closesBefore = 12 }: PostPlan, now: number): number {
  if (startsIn !== undefined) return Math.floor((now + hours(startsIn)) / hours(1)) * hours(1);
  const [weekday, clock] = when ?? ['sat', '09:00'];
  const daysAhead = (weekdays.indexOf(weekday) - chinaWeekday(now) + 7) % 7;
  const next = chinaTime(now, clock, daysAhead);
  const isTooLate = next - hours(closesBefore + 3) < now;
  return next + days(7 * (week + (isTooLate ? 1 : 0)));
}

function createPost(plan: PostPlan, club: Club, random: Random, now: number): Post {
  const startsAt = findStart(plan, now);
  const place = meetingPoints[plan.place];
  return {
    id: plan.id,
    clubId: club.id,
    title: plan.title,
    content: plan.text.join('\n'),
    pictures: Array.from({ length: random.integer(3, 7) }, (_, index) =>
      createPicture(plan, index, startsAt),
    ),
    tagIds: plan.themes.map(tagIdOf),
    cityCode: place.address.startsWith('湖州') ? '330500' : '330100',
    place,
    startsAt,
    endsAt: startsAt + hours(plan.hours),
    createdAt: Math.min(startsAt, now) - days(random.between(3, 12)),
    skinId: plan.skinId ?? '',
    curatedIndex: plan.curatedIndex ?? 0,
    isCalledOff: false,
  };
}

const shapes = {
  cover: { width: 800, height: 600 },
  landscape: { width: 800, height: 500 },
  splash: { width: 750, height: 1334 },
};

/** The cover shows the hour of the day at which people meet. */
function createPicture({ id, themes, isPortrait }: PostPlan, index: number, startsAt: number) {
  const isCover = index === 0;
  const kind = isCover && isPortrait ? 'splash' : index % 3 === 2 ? 'landscape' : 'cover';
  const hour = chinaHour(startsAt);
  const light = hour < 7 ? '-morning' : hour >= 18 ? '-night' : hour >= 16 ? '-sunset' : '';
  const scene = `${themes[index % themes.length]}-${id}-${index}${isCover ? light : ''}`;
  return { id: `picture-${id}-${index}`, path: `/pictures/${kind}/${scene}.webp`, ...shapes[kind] };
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
    opensAt: plan.opensIn ? chinaTime(now, '20:00', plan.opensIn) : 0,
    joinDeadline: startsAt - hours(group.closesBefore ?? plan.closesBefore ?? 12),
    quitDeadline: startsAt - hours(hoursBefore),
    refundTiers: refundPercent && hoursBefore ? [{ hoursBefore, refundPercent }] : [],
    joinLimit: group.isForMembers ? CampaignJoinLimit.CLUB_MEMBER : CampaignJoinLimit.ALL,
    ticketLimit: group.ticketLimit ?? 0,
    insurancePlan: plan.isInsured ? InsurancePlanCode.LOW_202304 : InsurancePlanCode.WITH_OUT,
  };
}

interface Crowd {
  /** Everybody else, each of whom comes to one group at most. */
  guests: string[];
  visitorIds: readonly string[];
  random: Random;
}

function fillCampaign(
  world: CampaignWorld,
  campaign: Campaign,
  { createdAt, startsAt, endsAt }: Post,
  { visitors: visitorState, groups }: PostPlan,
  { guests, visitorIds, random }: Crowd,
  now: number,
): void {
  const isOver = endsAt < now;
  const buy = (buyerId: string, status: OrderStatus, ticketCount = 1, isWaiting = false) => {
    const id = String(seededRandom(`order ${campaign.id} ${buyerId}`).integer(1e14, 9e14));
    const participationId = `participation-${id}`;
    world.orders.push({
      id,
      campaignId: campaign.id,
      buyerId,
      participationId,
      status,
      price: campaign.price * ticketCount,
      isWaiting,
      createdAt: Math.round(random.between(createdAt, Math.min(now, startsAt))),
    });
    world.participations.push({
      id: participationId,
      campaignId: campaign.id,
      personId: buyerId,
      policyNo: '',
      signIn: isOver ? ParticipantSignInStatus.SIGNED : ParticipantSignInStatus.UN_REMIND,
    });
    for (let place = 1; place <= ticketCount; place++) {
      world.tickets.push({
        id: `ticket-${id}-${place}`,
        orderId: id,
        campaignId: campaign.id,
        holderId: buyerId,
        participationId,
        state: isOver ? TicketInfo_State.USED : TicketInfo_State.RECEIVED,
      });
    }
  };

  const group = groups.find(({ name = '' }) => name === campaign.groupName);
  let places = group?.taken ?? Math.floor(campaign.places * random.between(0.2, 0.85));
  if (visitorState) {
    const status = visitorState === 'paid' ? OrderStatus.Paid : OrderStatus.Created;
    for (const id of visitorIds) buy(id, status);
    places -= visitorIds.length;
  }
  while (places > 0) {
    const guest = guests.pop();
    if (!guest) throw new Error(`Too few people for ${campaign.id}`);
    const isWithFriend = places > 1 && campaign.ticketLimit === 0 && random.chance(0.15);
    const ticketCount = isWithFriend ? 2 : 1;
    buy(guest, OrderStatus.Paid, ticketCount);
    places -= ticketCount;
  }
  for (const guest of guests.splice(0, group?.waiting ?? 0)) buy(guest, OrderStatus.Paid, 1, true);
}
