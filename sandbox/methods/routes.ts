/*
 * Searches and describes routes, and takes in photos, reports, ratings and suggestions about them.
 * Reading methods find their records in the database, derive the walk with walkOf where they need
 * its line or figures, and build messages with the describe helpers further down; writing methods
 * hand over to the route rules. Positions are GCJ-02 pairs with the longitude first: toPosition
 * converts them on the way in, and writeTrack turns tracks back into WGS-84. The replies and walks
 * use some of these helpers too, so changing one alters their answers as well.
 */
import type { MessageInitShape } from '@bufbuild/protobuf';
import { gcj02ToWgs84, wgs84ToGcj02 } from '#/platform/location/datum';
import { FavoriteTargetType } from '#/proto/gen/peltra/campaign_reading_pb';
import type { UserBaseProfileSchema } from '#/proto/gen/peltra/person_pb';
import {
  type LabelCategorySchema,
  PointType,
  type Route_LabelSchema,
  type RouteSchema,
  RouteService,
} from '#/proto/gen/route_pb';
import type { LatLng } from '#/proto/gen/types_pb';
import type { Call } from '../call.ts';
import { describePosition, metresBetween, type Position } from '../map/ground.ts';
import { drawLineAddress } from '../pictures/walk.ts';
import { implement } from '../rpc.ts';
import {
  addPhoto,
  difficultyOf,
  fileReport,
  findRoute,
  listContributors,
  maxDifficulty,
  rate,
  suggest,
} from '../rules/routes.ts';
import type { Person } from '../world/people.ts';
import {
  allLabels,
  labelCategories,
  type RouteLabel,
  routeCategories,
} from '../world/routeLabels.ts';
import { type Route, type RouteReport, walkOf } from '../world/routes.ts';
import { chinaTime, toTimestamp } from '../world/time.ts';
import { describeUltraviolet, findDayWeather, findSunTimes } from '../world/weather.ts';
import { describePicture } from './campaigns.ts';
import { pageOf } from './paging.ts';
import { describePerson, findOwnUpload } from './profiles.ts';

export const routeMethods = implement(RouteService, {
  // ownLabelCategory and describeLabel are constants declared further down. They may be read only
  // inside this function, when a call arrives; reading them while the module loads would throw.
  getRouteConfig: (_, call) => ({
    maxDifficulty,
    labelCategories: [
      ...labelCategories.map(({ id, name, theme, groups, labels }) => ({
        id,
        name,
        iconUrl: call.link(`/pictures/tag/${theme}.webp`),
        labels: labels.map(describeLabel),
        categoryIds: [...new Set(labels.flatMap(({ categoryIds }) => categoryIds))],
        labelGroups: groups.map((group, index) => ({
          ...group,
          labelCategoryId: id,
          sort: index + 1,
        })),
      })),
      ownLabelCategory,
    ],
    routeCategories: routeCategories.map(({ id, type, name, shortName, theme }) => ({
      id,
      type,
      name,
      abbreviationName: shortName,
      iconUrl: call.link(`/pictures/tag/${theme}.webp`),
    })),
  }),

  /** Nearest first. Without a position, the most used routes come first. */
  listRoutes({ pagination, currentLocationWgs84, keyword, categoryId }, call) {
    // An empty keyword splits into one empty word, which each text contains, so no route is
    // filtered out. ' West  Lake ' becomes 'west' and 'lake', and a route must contain both, in
    // any order.
    const words = keyword.trim().toLowerCase().split(/\s+/);
    const routes = call.database.routes.filter(
      (route) =>
        (!categoryId || route.categoryId === categoryId) &&
        words.every((word) => textOf(route).includes(word)),
    );
    // The cursor also holds the first page's position, so that walking doesn't change the order.
    const [cursor = '', ...origin] = pagination?.cursor.split('@') ?? [];
    const from = cursor ? readOrigin(origin[0]) : toPosition(currentLocationWgs84);
    // pageOf gets the cursor without its position part. Uses are negated so that one ascending
    // order serves both cases: 12 uses sort as -12, ahead of 3 uses as -3.
    const { page, nextCursor } = pageOf(
      routes,
      { cursor, limit: pagination?.limit ?? 0 },
      (route) => [from ? Math.round(metresBetween(from, startOf(route))) : -countUses(route, call)],
    );
    // An empty nextCursor must stay empty. With a position appended it would look like a further
    // page, and reading it back would start the list again. totalCount covers all matches, not
    // just this page.
    return {
      routes: page.map((route) => describeRoute(route, call)),
      nextCursor: nextCursor && `${nextCursor}@${from?.join() ?? ''}`,
      totalCount: String(routes.length),
    };
  },

  getRoute({ id }, call) {
    const route = findRoute(call.database, id);
    return {
      route: describeRoute(route, call),
      trackJson: writeTrack(walkOf(route).points),
      creator: describeMember(route.creatorId, call),
      intelligenceCount: listReports(id, call).length,
    };
  },

  listRoutePoints({ routeId }, call) {
    const route = findRoute(call.database, routeId);
    const { stops } = walkOf(route);
    // The route's stops hold the texts and the walk's stops hold the positions; they are matched
    // by index, so both lists need the same order and length. Ids count from 1, the index field
    // from 0.
    return {
      points: route.stops.map(({ name, description, isPath, pictures }, index) => {
        // The first picture becomes the cover and isn't repeated in media. A stop without pictures
        // gets no cover and an empty media list.
        const [cover, ...media] = pictures.map((picture) => describePicture(picture, call));
        return {
          id: `${routeId}-${index + 1}`,
          type: isPath ? PointType.SEGMENT : PointType.POI,
          index,
          locationGcj02: describePosition(stops[index] as Position),
          routeId,
          name,
          description,
          coverImageUrl: cover?.url,
          media,
        };
      }),
    };
  },

  listMedia({ routeId, pagination }, call) {
    // The result isn't needed, but without this lookup an unknown route would look just like a
    // route without photos.
    findRoute(call.database, routeId);
    const photos = call.database.routePhotos.filter((photo) => photo.routeId === routeId);
    const { page, nextCursor } = pageOf(photos, pagination, ({ addedAt }) => [-addedAt]);
    return {
      items: page.map((photo) => ({ media: describePicture(photo, call) })),
      nextCursor,
      totalCount: String(photos.length),
    };
  },

  createMedia({ routeId, objectId }, call) {
    const { database, person } = call;
    addPhoto(database, routeId, person.id, findOwnUpload(objectId, call), Date.now());
    return {};
  },

  listRouteContributors({ routeId, pagination }, call) {
    // The contributors are bare ids with nothing to sort by, so each is paired with its place in
    // the list. Using that as the sort key keeps the order of listContributors across pages.
    const people = listContributors(call.database, findRoute(call.database, routeId)).map(
      (id, index) => ({ id, index }),
    );
    const { page, nextCursor } = pageOf(people, pagination, ({ index }) => [index]);
    return {
      users: page.map(({ id }) => describeMember(id, call)),
      nextCursor,
      totalCount: people.length,
    };
  },

  /** Today and the next six days. */
  getWeather({ routeId }, call) {
    const at = startOf(findRoute(call.database, routeId));
    return {
      days: Array.from({ length: 7 }, (_, index) => {
        // The index moves the day forward, from 0 for today to 6. Noon keeps the UTC getters below
        // on the Chinese date, which midnight in China would not.
        const noon = chinaTime(Date.now(), '12:00', index);
        const weather = findDayWeather(at, noon);
        const { lowest, highest, ultraviolet, sky } = weather;
        const date = new Date(noon);
        // The average is just the middle of the two extremes: 11 and 18 give '14.5'.
        return {
          date: {
            year: date.getUTCFullYear(),
            month: date.getUTCMonth() + 1,
            day: date.getUTCDate(),
          },
          astro: findSunTimes(at, noon),
          temperature: {
            max: String(highest),
            min: String(lowest),
            avg: String((lowest + highest) / 2),
          },
          ultraviolet: { index: String(ultraviolet), desc: describeUltraviolet(ultraviolet) },
          skycon: { desc: sky },
        };
      }),
    };
  },

  /** Without pagination, returns all reports. */
  listIntelligence({ routeId, pagination }, call) {
    findRoute(call.database, routeId);
    const { page, nextCursor } = pageOf(
      listReports(routeId, call),
      pagination ?? { cursor: '', limit: 100 },
      ({ createdAt }) => [-createdAt],
    );
    return { items: page.map((report) => describeReportItem(report, call)), nextCursor };
  },

  async createIntelligence({ routeId, objectIds, content, locationWgs84, choice }, call) {
    const at = toPosition(locationWgs84);
    // The map's places are searched only when a place was chosen; otherwise the name is empty. A
    // name alone isn't stored, because place is built only when there is a position.
    const name = choice.value ? await findPlaceName(choice.value) : '';
    const report = fileReport(
      call.database,
      {
        routeId,
        personId: call.person.id,
        content,
        pictures: objectIds.map((id) => findOwnUpload(id, call)),
        place: at && { name, at },
      },
      Date.now(),
    );
    return { intelligence: describeReport(report, call) };
  },

  createRouteRating({ routeId, difficulty }, call) {
    rate(call.database, routeId, call.person.id, difficulty);
    return {};
  },

  createRouteSuggestion(request, call) {
    const { routeId, addedLabelIds, removedLabelIds, difficulty } = request;
    suggest(
      call.database,
      {
        routeId,
        personId: call.person.id,
        addedLabelIds,
        removedLabelIds,
        addedOwnLabels: request.addedUserCustomLabels,
        removedOwnLabels: request.removedUserCustomLabels,
        difficulty,
      },
      Date.now(),
    );
    return {};
  },

  downloadOfflineRoute({ routeId }, call) {
    const route = findRoute(call.database, routeId);
    // Described before the picture list is built, because the cover and track image URLs to be
    // cached are taken from this result.
    const described = describeRoute(route, call);
    const creator = describeMember(route.creatorId, call);
    const contributors = listContributors(call.database, route).map((id) =>
      describeMember(id, call),
    );
    const pictures = [
      described.cover?.url,
      described.trackImageUrl,
      ...route.stops.flatMap((stop) => stop.pictures.map(({ path }) => call.link(path))),
      ...[creator, ...contributors].map(({ avatarUrl }) => avatarUrl),
    ];
    // The inner flatMap drops missing and empty URLs, and the set removes repeats, such as the
    // avatar of a creator who is also a contributor.
    return {
      route: described,
      requireCaching: { image: [...new Set(pictures.flatMap((url) => url || []))] },
      trackJson: writeTrack(walkOf(route).points),
      contributors,
      creator,
    };
  },
});

/**
 * A route without stops is placed at [0, 0], so sorting by distance and the weather still get a
 * position.
 */
const startOf = ({ stops }: Route): Position => stops[0]?.at ?? [0, 0];

/**
 * The search text of a route. Its parts are joined with spaces, so a search word can't match
 * across the border of two parts, and it is in lower case because listRoutes lowers the keyword
 * too.
 */
function textOf({ title, address, stops, labelIds, ownLabels }: Route): string {
  const places = stops.map(({ name }) => name);
  const labels = findLabels(labelIds).map(({ text }) => text);
  return [title, address, ...places, ...labels, ...ownLabels].join(' ').toLowerCase();
}

/**
 * Filters the full label list, so the result follows that list's order and not the order of the
 * ids. Unknown ids are skipped and repeated ones have no effect.
 */
const findLabels = (ids: readonly string[]) => allLabels.filter(({ id }) => ids.includes(id));

/** Converts WGS-84 to GCJ-02, which the sandbox uses. Undefined when both numbers are 0. */
export function toPosition(location: LatLng | undefined): Position | undefined {
  // Both numbers must be missing or 0: latitude 0 with longitude 100 is still a valid position on
  // the equator.
  if (!location?.latitude && !location?.longitude) return undefined;
  const { longitude, latitude } = wgs84ToGcj02(location);
  return [longitude, latitude];
}

function readOrigin(text = ''): Position | undefined {
  const [longitude, latitude] = text.split(',').map(Number);
  // Missing or empty text leaves latitude undefined, and text that isn't a number gives NaN. Both
  // end as undefined, which makes listRoutes sort by use.
  return longitude && latitude ? [longitude, latitude] : undefined;
}

/** The format of the app's phones: WGS-84, and some phones write numbers as texts. */
export function writeTrack(points: readonly Position[]): Uint8Array {
  const places = points.map(([longitude, latitude], index) => {
    const at = gcj02ToWgs84({ longitude, latitude });
    // Six decimals are about 0.1 m of latitude, which keeps the JSON short without moving the line
    // visibly. toFixed returns text, which the next line can use as it is.
    const [lat, lng] = [at.latitude.toFixed(6), at.longitude.toFixed(6)];
    // Points 4, 9, 14 and so on keep their coordinates as texts, the others get numbers, so a
    // reader of trackJson has to accept both.
    return index % 5 === 4 ? { lat, lng } : { lat: Number(lat), lng: Number(lng) };
  });
  return new TextEncoder().encode(JSON.stringify(places));
}

export function describeMember(
  personId: string,
  call: Call,
): MessageInitShape<typeof UserBaseProfileSchema> {
  // The cast relies on the person existing. Callers must pass an id that is in the people table,
  // since a missing one would reach describePerson as undefined.
  return describePerson(call.database.people.get(personId) as Person, call);
}

const listWalksOf = ({ id }: Route, { database }: Call) =>
  database.workouts.filter(({ routeId }) => routeId === id);

/**
 * Counts walks, not people: someone who walked the route three times adds three uses, but only one
 * entry in listInterested.
 */
const countUses = (route: Route, call: Call) => listWalksOf(route, call).length;

/** People who have walked the route or marked it as a favourite. */
function listInterested(route: Route, call: Call): string[] {
  const favorites = call.database.favorites.filter(
    ({ targetType, targetId }) => targetType === FavoriteTargetType.ROUTE && targetId === route.id,
  );
  // Walkers come before people who only marked the route, and the set keeps the first occurrence
  // of each person. This order decides whose faces describeRoute shows.
  const personIds = [...listWalksOf(route, call), ...favorites].map(({ personId }) => personId);
  return [...new Set(personIds)];
}

const shownFaces = 3;

function describeRoute(route: Route, call: Call) {
  // The walk needs at least one stop, because its first position is converted for the poi below.
  // The seconds must be a whole number, since BigInt throws a RangeError for a fraction.
  const { stops, metres, climb, seconds, points } = walkOf(route);
  const interested = listInterested(route, call);
  // The faces are cut to three before empty avatars are removed. If one of the first three people
  // has no avatar, two URLs are returned and nobody moves up; interestedUserCount still covers
  // all.
  return {
    id: route.id,
    cover: describePicture(route.cover, call),
    title: route.title,
    poi: {
      id: `poi-${route.id}`,
      name: route.stops[0]?.name,
      address: route.address,
      locationGcj02: describePosition(stops[0] as Position),
    },
    labels: findLabels(route.labelIds).map(describeLabel),
    interestedUserCount: interested.length,
    interestedUserAvatarUrls: interested
      .slice(0, shownFaces)
      .map((id) => describeMember(id, call).avatarUrl ?? '')
      .filter(Boolean),
    createTime: toTimestamp(route.createdAt),
    trackImageUrl: call.link(drawLineAddress(points)),
    description: route.description,
    categories: describeLabels(route, call),
    difficulty: difficultyOf(call.database, route),
    totalMileageMeter: metres,
    totalTime: { seconds: BigInt(seconds) },
    totalClimbMeter: climb,
    contributorUserCount: listContributors(call.database, route).length,
    categoryId: route.categoryId,
    usageCount: String(countUses(route, call)),
  } satisfies MessageInitShape<typeof RouteSchema>;
}

/**
 * Copies categoryIds, so the message has an array of its own and doesn't share the one in the
 * label list.
 */
const describeLabel = ({
  id,
  text,
  categoryIds,
  groupId,
}: RouteLabel): MessageInitShape<typeof Route_LabelSchema> => ({
  id,
  text,
  categoryIds: [...categoryIds],
  labelGroupId: groupId,
});

/** For labels that people have written themselves. */
const ownLabelCategory = {
  id: 'own',
  name: '大家写的',
  choice: { case: 'userCustom' as const, value: {} },
};

/** Only labels of the route, grouped by category. */
function describeLabels(
  { labelIds, ownLabels }: Route,
  call: Call,
): MessageInitShape<typeof LabelCategorySchema>[] {
  const chosen = labelCategories.map(({ id, name, theme, labels }) => ({
    id,
    name,
    iconUrl: call.link(`/pictures/tag/${theme}.webp`),
    labels: labels.filter((label) => labelIds.includes(label.id)).map(describeLabel),
  }));
  // The spread makes a new object, so the shared category never collects the labels of a route.
  // Labels written by people have only a text, no id.
  const own = { ...ownLabelCategory, labels: ownLabels.map((text) => ({ text })) };
  // Categories without a label on this route are left out, including the one for people's own
  // labels.
  return [...chosen, own].filter(({ labels }) => labels.length > 0);
}

/**
 * Returned in database order; listIntelligence sorts them when paging, and getRoute needs only
 * their number.
 */
const listReports = (routeId: string, { database }: Call) =>
  database.routeReports.filter((report) => report.routeId === routeId);

/**
 * A report may have no place, in which case both the position and the poi name are undefined.
 */
function describeReport(report: RouteReport, call: Call) {
  return {
    id: report.id,
    createTime: toTimestamp(report.createdAt),
    creator: describeMember(report.personId, call),
    content: report.content,
    media: report.pictures.map((picture) => describePicture(picture, call)),
    locationGcj02: report.place && describePosition(report.place.at),
    poiName: report.place?.name,
  };
}

function describeReportItem(report: RouteReport, call: Call) {
  const { thumbUps, routeReplies } = call.database;
  const replies = routeReplies.filter(({ reportId }) => reportId === report.id);
  // Finds the newest reply in one pass: times 5, 9, 7 keep 5, then 9, then 9. With equal times the
  // later entry wins. The start value matters for a report without replies, as reduce on an empty
  // array would throw without it; here latest is undefined.
  const latest = replies.reduce(
    (last, reply) => (last && last.createdAt > reply.createdAt ? last : reply),
    replies[0],
  );
  // hasThumbUp looks up one record by a key of report id and person id, so the thumbs-up must be
  // stored under ids of exactly this form. A latest reply with a picture but no text is shown as
  // '[图片]'.
  return {
    intelligence: describeReport(report, call),
    thumbUpCount: thumbUps.filter(({ reportId }) => reportId === report.id).length,
    hasThumbUp: thumbUps.get(`${report.id}-${call.person.id}`) !== undefined,
    commentCount: replies.length,
    latestComment: latest && (latest.content || '[图片]'),
  };
}

/** Loads the map's places only when they are needed. */
async function findPlaceName(id: string): Promise<string> {
  // The module system keeps the loaded module, so only the first call pays for loading it.
  const { findPlace } = await import('../map/places.ts');
  return findPlace(id)?.name ?? '';
}
