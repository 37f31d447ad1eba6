/*
 * Builds the sandbox's complete starting data as one object of collections, and derives the type
 * of the database from that object. People, crowd and clubs come first, because the later creators
 * refer to them; campaigns feed the orders, and both feed the chats. Most creators get the first
 * start, so what they make keeps its dates, while a few get the latest start. Collections that
 * begin empty are listed too, so that the derived type knows them.
 */
import type { Database, ReadonlyDatabase } from '../records.ts';
import type { QrTicket, Session, SmsChallenge, Upload, WeixinCode } from './accounts.ts';
import { createCampaigns, schedulePosts } from './campaigns.ts';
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

/**
 * The world of the sandbox's first start. Each start creates it again, with the same dates, and adds campaigns for those
 * that have passed. The database adds all other changes.
 */
export function createWorld(firstStart: number, ...laterStarts: number[]) {
  // The latest start, or the first one if there are no others: starts 100, 200 and 300 give 300,
  // and 100 alone gives 100.
  const now = laterStarts.at(-1) ?? firstStart;
  const people = createPeople();
  const crowd = createCrowd();
  const clubs = createClubs(people, crowd, firstStart);
  // Takes all starts, not just the latest. Campaigns and orders must get this same schedule, or
  // orders could refer to campaigns that don't match.
  const schedule = schedulePosts([firstStart, ...laterStarts]);
  const campaigns = createCampaigns(clubs, schedule);
  const orders = createOrders(people, clubs, campaigns, schedule);
  const routes = createRoutes(people, firstStart);
  // Kept in a constant because the pets need the same workouts: the time of a find is moved into a
  // workout close to it.
  const workouts = createWorkouts(people, routes.routes, firstStart);
  // A later spread silently replaces an earlier collection of the same name, so names must be
  // unique among all creators. The empty arrays need their casts, since a bare [] would be typed
  // as never[].
  return {
    people: [...people, ...crowd, departed, secretary],
    ...createFollows(people, crowd, firstStart),
    ...clubs,
    ...campaigns,
    ...orders,
    ...createChats(people, clubs, campaigns, orders, firstStart),
    identities: createIdentities(people),
    policies: [] as Policy[],
    ...createMerchants(people, clubs, firstStart),
    planOrders: [] as PlanOrder[],
    ...createPets(people, workouts, firstStart, now),
    coinOrders: [] as CoinOrder[],
    skins: createSkins(now),
    ...routes,
    workouts,
    openWorkouts: createOpenWorkouts(people, firstStart),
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

/**
 * Follows the return value, so a collection added to createWorld is part of the database type at
 * once.
 */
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

/**
 * The ruled collections are removed from the first half, or the intersection would still offer
 * them there as ordinary ones. A new collection lands in that first half unless its type joins
 * RuledWorld.
 */
export type WorldDatabase = Database<Omit<World, keyof RuledWorld>> & ReadonlyDatabase<RuledWorld>;
