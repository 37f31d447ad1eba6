import type { Database, ReadonlyDatabase } from '../records.ts';
import type { QrTicket, Session, SmsChallenge, Upload, WeixinCode } from './accounts.ts';
import { createCampaigns } from './campaigns.ts';
import { type ChatWorld, createChats } from './chats.ts';
import { type ClubWorld, createClubs } from './clubs.ts';
import { createCrowd } from './crowd.ts';
import { createOrders } from './firstOrders.ts';
import { createFollows } from './follows.ts';
import { createIdentities, type Policy } from './identities.ts';
import { createMerchants, type MerchantWorld } from './merchants.ts';
import type { OrderWorld } from './orders.ts';
import { createPeople, departed, secretary } from './people.ts';
import { createPets, type PetWorld } from './pets.ts';
import { type AnswerSheet, createQuestionnaires } from './questionnaires.ts';
import type { Favorite, Report } from './reactions.ts';
import { createRoutes, type RouteWorld } from './routes.ts';
import type { CoinOrder, ShelvesWorld } from './shelves.ts';
import { createSkins } from './skins.ts';
import type { PlanOrder, SubscriptionWorld } from './subscriptions.ts';
import { createTeams, type TeamWorld } from './teams.ts';
import { createOpenWorkouts, createWorkouts, type WorkoutWorld } from './workouts.ts';

/** The initial world. It is created at each start, with dates relative to now. The database adds all later changes. */
export function createWorld(now: number) {
  const people = createPeople();
  const crowd = createCrowd();
  const clubs = createClubs(people, crowd, now);
  const campaigns = createCampaigns(clubs, now);
  const orders = createOrders(people, clubs, campaigns, now);
  const routes = createRoutes(people, now);
  const workouts = createWorkouts(people, routes.routes, now);
  return {
    people: [...people, ...crowd, departed, secretary],
    ...createFollows(people, crowd, now),
    ...clubs,
    ...campaigns,
    ...orders,
    ...createChats(people, clubs, campaigns, orders, now),
    identities: createIdentities(people),
    policies: [] as Policy[],
    ...createMerchants(people, clubs, now),
    planOrders: [] as PlanOrder[],
    ...createPets(people, workouts, now),
    coinOrders: [] as CoinOrder[],
    skins: createSkins(now),
    ...routes,
    workouts,
    openWorkouts: createOpenWorkouts(people, now),
    ...createTeams(people, now),
    questionnaires: createQuestionnaires(),
    answerSheets: [] as AnswerSheet[],
    favorites: [] as Favorite[],
    reports: [] as Report[],
    sessions: [] as Session[],
    smsChallenges: [] as SmsChallenge[],
    qrTickets: [] as QrTicket[],
    uploads: [] as Upload[],
    weixinCodes: [] as WeixinCode[],
    /** The id is the person's. */
    summerWishes: [] as { id: string; text: string }[],
  };
}

type World = ReturnType<typeof createWorld>;

/** Only the rules in `sandbox/rules/` may change these. */
type RuledWorld = OrderWorld &
  ChatWorld &
  ClubWorld &
  MerchantWorld &
  PetWorld &
  RouteWorld &
  ShelvesWorld &
  SubscriptionWorld &
  TeamWorld &
  WorkoutWorld;

export type WorldDatabase = Database<Omit<World, keyof RuledWorld>> & ReadonlyDatabase<RuledWorld>;
