/*
 * Turns the written route plans into the sandbox's routes, with their albums, reports, replies,
 * thumbs-up and times relative to `now`. The result is a set of flat lists that refer to each
 * other by id. Each plan has its own random generator, which is passed first to the photos and
 * then to the reports, so the order of these calls affects what they draw. The walks over the map
 * are left out of this work: `walkOf` computes them when somebody asks and keeps them for the
 * whole module.
 */
import type { Position } from '../map/ground.ts';
import { findPlaceAlong, leadWalk, type Walk } from '../map/walks.ts';
import type { Motif } from '../pictures/scene.ts';
import { type Random, seededRandom } from '../random.ts';
import type { Picture } from './campaigns.ts';
import type { Person } from './people.ts';
import { allLabels, type RouteCategoryId } from './routeLabels.ts';
import { type RoutePlan, routePlans } from './routePlans.ts';
import { days, hours } from './time.ts';

export interface Route {
  id: string;
  categoryId: RouteCategoryId;
  title: string;
  description: string;
  cover: Picture;
  creatorId: string;
  createdAt: number;
  address: string;
  labelIds: string[];
  /** Labels that people have written themselves. */
  ownLabels: string[];
  stops: Stop[];
}

/** A sight, or the start of a special part of the path. */
export interface Stop {
  name: string;
  description: string;
  isPath: boolean;
  /** Near the path, not always on it. */
  at: Position;
  pictures: Picture[];
}

export interface RoutePhoto extends Picture {
  routeId: string;
  personId: string;
  addedAt: number;
}

/** A person's report about a route. */
export interface RouteReport {
  id: string;
  routeId: string;
  personId: string;
  content: string;
  pictures: Picture[];
  place?: { name: string; at: Position };
  createdAt: number;
}

export interface RouteReply {
  id: string;
  reportId: string;
  personId: string;
  content: string;
  picture?: Picture;
  /** The first reply of the thread. Empty for that reply itself. */
  threadId: string;
  /** The person whom it answers. */
  repliedPersonId: string;
  createdAt: number;
}

/** A person has marked a report as useful. */
export interface ThumbUp {
  id: string;
  reportId: string;
  personId: string;
}

export interface RouteRating {
  id: string;
  routeId: string;
  personId: string;
  difficulty: number;
}

/** A suggestion for the editors. It doesn't change the route. */
export interface RouteSuggestion {
  id: string;
  routeId: string;
  personId: string;
  addedLabelIds: string[];
  removedLabelIds: string[];
  addedOwnLabels: string[];
  removedOwnLabels: string[];
  difficulty: number;
  createdAt: number;
}

export interface RouteWorld {
  routes: Route[];
  routePhotos: RoutePhoto[];
  routeReports: RouteReport[];
  routeReplies: RouteReply[];
  thumbUps: ThumbUp[];
  routeRatings: RouteRating[];
  routeSuggestions: RouteSuggestion[];
}

/**
 * Keyed by the route's id alone, so the stops of a route must not change once its walk is known.
 */
const walks = new Map<string, Walk>();

/** Computed on demand, since most tests need no routes. */
export function walkOf({ id, stops }: Pick<Route, 'id' | 'stops'>): Walk {
  const known = walks.get(id);
  if (known) return known;
  const walk = leadWalk(stops.map(({ at }) => at));
  walks.set(id, walk);
  return walk;
}

export function createRoutes(people: readonly Person[], now: number): RouteWorld {
  const world: RouteWorld = {
    routes: [],
    routePhotos: [],
    routeReports: [],
    routeReplies: [],
    thumbUps: [],
    routeRatings: [],
    routeSuggestions: [],
  };
  // Plans name people by nickname. A misspelt name stops the creation of the world instead of
  // leaving a route without a creator.
  const findPerson = (name: string) => {
    const person = people.find(({ nickname }) => nickname === name);
    if (!person) throw new Error(`Nobody here is called ${name}`);
    return person.id;
  };
  for (const [index, plan] of routePlans.entries()) {
    // Seeding with the plan's id keeps the draws of one route independent of the other plans.
    // Within a route, changing the number of photos shifts the draws for its reports.
    const random = seededRandom(`route ${plan.id}`);
    // The first plan is 200 days old, the second 209, and so on.
    const route = createRoute(plan, findPerson(plan.by), now - days(200 + index * 9));
    world.routes.push(route);
    world.routePhotos.push(...createPhotos(plan, people, random, now));
    addReports(world, route, plan, { people, findPerson, random, now });
  }
  return world;
}

/**
 * The path carries the motif, the id and the light. Without a light it ends after the id.
 */
const createPicture = (id: string, motif: Motif, { light }: RoutePlan): Picture => ({
  id: `route-picture-${id}`,
  path: `/pictures/cover/${motif}-${id}${light ? `-${light}` : ''}.webp`,
  width: 800,
  height: 600,
});

/**
 * Plans give the latitude first, but a `Position` starts with the longitude, so the two are
 * swapped here. The sign of a special path is removed from the name and survives as `isPath`.
 */
function createRoute(plan: RoutePlan, creatorId: string, createdAt: number): Route {
  const { id, kind, title, about, address, cover, labels, ownLabels = '' } = plan;
  return {
    id,
    categoryId: kind,
    title,
    description: about,
    cover: createPicture(`${id}-cover`, cover, plan),
    creatorId,
    createdAt,
    address,
    labelIds: splitWords(labels).map(findLabelId),
    ownLabels: splitWords(ownLabels),
    stops: plan.stops.map(([name, latitude, longitude, motifs, description = ''], index) => ({
      name: name.replace(pathSign, ''),
      description,
      isPath: name.startsWith(pathSign),
      at: [longitude, latitude],
      pictures: splitWords(motifs).map((motif, place) =>
        createPicture(`${id}-${index}-${place}`, motif as Motif, plan),
      ),
    })),
  };
}

/** Marks stops where a special part of the path starts. */
const pathSign = '～';

/**
 * Splitting an empty string gives one empty word. Without the filter, a plan with no motifs would
 * get a picture of nothing, and empty labels would fail in `findLabelId`.
 */
const splitWords = (text: string) => text.split(' ').filter(Boolean);

/**
 * Throws for an unknown text, so that a typo in a plan shows up at once.
 */
function findLabelId(text: string): string {
  const label = allLabels.find((one) => one.text === text);
  if (!label) throw new Error(`There is no label ${text}`);
  return label.id;
}

/** The photos of all people, newest first. */
function createPhotos(
  plan: RoutePlan,
  people: readonly Person[],
  random: Random,
  now: number,
): RoutePhoto[] {
  const { id, stops, photos = 0 } = plan;
  // Album photos reuse the scenes of the stops, so a plan with photos needs at least one motif
  // among them.
  const motifs = stops.flatMap(([, , , words]) => splitWords(words)) as Motif[];
  // Photos are two days apart and shifted by at most 20 hours, so the shift can't change their
  // order.
  return Array.from({ length: photos }, (_, index) => ({
    ...createPicture(`${id}-album-${index}`, random.pick(motifs), plan),
    routeId: id,
    personId: random.pick(people.slice(0, 24)).id,
    addedAt: now - days(1 + index * 2) - hours(random.integer(0, 20)),
  }));
}

interface Cast {
  people: readonly Person[];
  findPerson(name: string): string;
  random: Random;
  now: number;
}

function addReports(
  world: RouteWorld,
  route: Route,
  plan: RoutePlan,
  { people, findPerson, random, now }: Cast,
): void {
  // A report starts 24 to 84 hours before `now`, the next one 144 to 204 hours, so they stay
  // newest first. Replies follow after 2 hours and then every 1.5 hours. The fifteenth comes after
  // 23 hours, which is still in the past even for the youngest report.
  for (const [index, [by, percent, content, motifs, ...replies]] of plan.reports.entries()) {
    const id = `report-${route.id}-${index + 1}`;
    const createdAt = now - days(1 + index * 5) - hours(random.between(0, 60));
    world.routeReports.push({
      id,
      routeId: route.id,
      personId: findPerson(by),
      content,
      pictures: splitWords(motifs).map((motif, place) =>
        createPicture(`${id}-${place}`, motif as Motif, plan),
      ),
      // A getter, because the place needs the route's walk. Copying the report with a spread reads
      // it and computes the walk at once.
      get place() {
        return findPlace(route, percent / 100);
      },
      createdAt,
    });
    // The id joins report and person, so each person can count only once for a report.
    for (const { id: personId } of random.sample(people, random.integer(0, 19))) {
      world.thumbUps.push({ id: `${id}-${personId}`, reportId: id, personId });
    }
    const said: RouteReply[] = [];
    for (const [order, line] of replies.entries()) {
      const [, speaker = '', addressee = '', text = ''] =
        /^(.+?)(?:@(.+?))?：(.+)$/.exec(line) ?? [];
      // Searches only the replies so far, from the latest back. If the addressee is empty or
      // hasn't spoken yet, nothing is found and the reply starts a thread.
      const answered = said.findLast(
        ({ personId }) => personId === (addressee && findPerson(addressee)),
      );
      // Threads are one level deep. If reply 2 answers reply 1 and reply 3 answers reply 2, both
      // have reply 1 as their thread, while `repliedPersonId` still names the person answered.
      said.push({
        id: `${id}-reply-${order + 1}`,
        reportId: id,
        personId: findPerson(speaker),
        content: text,
        threadId: answered ? answered.threadId || answered.id : '',
        repliedPersonId: answered?.personId ?? '',
        createdAt: createdAt + hours(2 + order * 1.5),
      });
    }
    world.routeReplies.push(...said);
  }
}

/** The name is that of the last stop before the place. */
function findPlace(route: Route, share: number) {
  const { points } = walkOf(route);
  // Counts the stops as evenly spaced. With 5 stops and a share of 0.6, floor(0.6 × 4) is 2, the
  // third stop. Only a share of 1 reaches the last one.
  const stop = route.stops[Math.floor(share * (route.stops.length - 1))];
  return { name: stop?.name ?? '', at: findPlaceAlong(points, share) };
}
