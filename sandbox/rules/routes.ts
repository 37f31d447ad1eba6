/*
 * Checks and stores photos, reports, replies, thumbs-up, ratings and suggestions for routes, and
 * works out a route's difficulty and contributors from them. Whatever is added must belong to a
 * route or report that exists, or it ends in a 404. Where a person may count only once, the
 * record's id is built from the person and the thing, so a repeat meets the same record. Reports
 * and replies get random ids instead, so sending one twice stores two.
 */
import { randomUUID } from 'node:crypto';
import { ApiError } from '../call.ts';
import type { Database, ReadonlyDatabase } from '../records.ts';
import type { Picture } from '../world/campaigns.ts';
import { allLabels } from '../world/routeLabels.ts';
import {
  type Route,
  type RouteReply,
  type RouteReport,
  type RouteSuggestion,
  type RouteWorld,
  walkOf,
} from '../world/routes.ts';

/* Rules for what people add to a route. The methods check that pictures are the person's own. */

const maxPictures = 9;
const maxTextLength = 2000;
/**
 * Counted in code points, like the text length, so a character outside the basic plane counts as
 * one.
 */
const maxLabelLength = 20;
export const maxDifficulty = 5;

export type RouteDb = ReadonlyDatabase<RouteWorld>;

/** Write access, for the rules in this file only. */
const writable = (db: RouteDb) => db as Database<RouteWorld>;

export function findRoute({ routes }: RouteDb, id: string): Route {
  const route = routes.get(id);
  if (route) return route;
  throw new ApiError(404, 'ROUTE_NOT_FOUND', '没有找到这条路线');
}

export function findReport({ routeReports }: RouteDb, id: string): RouteReport {
  const report = routeReports.get(id);
  if (report) return report;
  throw new ApiError(404, 'REPORT_NOT_FOUND', '没有找到这条情报');
}

export function addPhoto(
  db: RouteDb,
  routeId: string,
  personId: string,
  picture: Picture,
  now: number,
): void {
  // Called for its error only, so that no photo hangs on a missing route.
  findRoute(db, routeId);
  // The record has the id of the picture itself, so a picture can be in the album of one route
  // only.
  if (db.routePhotos.get(picture.id)) throw refuse('ALREADY_ADDED', '这张照片已经在影集里了');
  writable(db).routePhotos.put({ ...picture, routeId, personId, addedAt: now });
}

export function fileReport(
  db: RouteDb,
  report: Omit<RouteReport, 'id' | 'createdAt'>,
  now: number,
): RouteReport {
  findRoute(db, report.routeId);
  const content = checkText(report.content, report.pictures.length);
  if (report.pictures.length > maxPictures) {
    throw invalid('TOO_MANY_PICTURES', `最多可以有 ${maxPictures} 张照片`);
  }
  // `content` follows the spread, so the trimmed text replaces what was sent.
  return writable(db).routeReports.put({ ...report, content, id: randomUUID(), createdAt: now });
}

/** `replyTo` is the reply that it answers, if any. */
export function addReply(
  db: RouteDb,
  {
    replyTo,
    ...reply
  }: Pick<RouteReply, 'reportId' | 'personId' | 'content' | 'picture'> & { replyTo: string },
  now: number,
): RouteReply {
  findReport(db, reply.reportId);
  // A picture can stand in for the text, so a reply with one may be empty.
  const content = checkText(reply.content, reply.picture ? 1 : 0);
  const answered = replyTo ? db.routeReplies.get(replyTo) : undefined;
  // Covers two cases: a reply that doesn't exist, where `answered` is undefined, and one that
  // belongs to another report.
  if (replyTo && answered?.reportId !== reply.reportId) {
    throw new ApiError(404, 'COMMENT_NOT_FOUND', '你回复的内容不见了');
  }
  // An answer joins the thread of the reply it answers, or opens one under that reply if it has
  // none. If B answers A and C answers B, both B and C get the id of A. A direct reply to the
  // report has an empty `threadId`.
  return writable(db).routeReplies.put({
    ...reply,
    content,
    id: randomUUID(),
    threadId: answered ? answered.threadId || answered.id : '',
    repliedPersonId: answered?.personId ?? '',
    createdAt: now,
  });
}

/** Idempotent: a person counts once. */
export function thumbUp(db: RouteDb, reportId: string, personId: string): void {
  findReport(db, reportId);
  // `takeThumbUpBack` builds the same id, so the two must change together.
  const id = `${reportId}-${personId}`;
  if (!db.thumbUps.get(id)) writable(db).thumbUps.put({ id, reportId, personId });
}

export function takeThumbUpBack(db: RouteDb, reportId: string, personId: string): void {
  findReport(db, reportId);
  writable(db).thumbUps.remove(`${reportId}-${personId}`);
}

/** A new rating of the same person replaces the old one. */
export function rate(db: RouteDb, routeId: string, personId: string, difficulty: number): void {
  findRoute(db, routeId);
  if (difficulty < 1 || difficulty > maxDifficulty) {
    throw invalid('BAD_DIFFICULTY', `难度是 1 到 ${maxDifficulty} 颗星`);
  }
  // The id holds route and person, which is why a second rating overwrites the first.
  writable(db).routeRatings.put({ id: `${routeId}-${personId}`, routeId, personId, difficulty });
}

export function suggest(
  db: RouteDb,
  suggestion: Omit<RouteSuggestion, 'id' | 'createdAt'>,
  now: number,
): void {
  findRoute(db, suggestion.routeId);
  const { addedLabelIds, removedLabelIds, addedOwnLabels, difficulty } = suggestion;
  const isKnown = (id: string) => allLabels.some((label) => label.id === id);
  // Removed labels are checked as well as added ones.
  if (![...addedLabelIds, ...removedLabelIds].every(isKnown)) {
    throw invalid('UNKNOWN_LABEL', '没有这个标签');
  }
  if (addedOwnLabels.some((text) => !text.trim() || [...text].length > maxLabelLength)) {
    throw invalid('BAD_LABEL', `标签要有 1 到 ${maxLabelLength} 个字`);
  }
  // Unlike in `rate`, 0 passes, for a suggestion that leaves the difficulty open.
  if (difficulty < 0 || difficulty > maxDifficulty) {
    throw invalid('BAD_DIFFICULTY', `难度是 1 到 ${maxDifficulty} 颗星`);
  }
  // A retry after a lost answer has the same id, and counts once.
  const id = JSON.stringify(suggestion);
  // A repeat overwrites its own record and renews `createdAt`. Any difference, even in the order
  // of the labels, makes another record.
  writable(db).routeSuggestions.put({ ...suggestion, id, createdAt: now });
}

/** The estimate counts as much as this many ratings. */
const weightOfFigures = 5;

/** Estimated from length and climb, and adjusted by people's ratings. */
export function difficultyOf(db: RouteDb, route: Route): number {
  const ratings = db.routeRatings.filter(({ routeId }) => routeId === route.id);
  const sum = ratings.reduce((total, { difficulty }) => total + difficulty, 0);
  const own = estimateDifficulty(walkOf(route));
  // A weighted mean. With an estimate of 2 and three ratings of 5, it is (10 + 15) / 8 = 3.125, so
  // 3. Without ratings the estimate itself comes out, and the divisor is never below 5.
  return Math.round((own * weightOfFigures + sum) / (weightOfFigures + ratings.length));
}

/** A hundred metres of climb are as hard as a kilometre. */
export function estimateDifficulty({ metres, climb }: { metres: number; climb: number }): number {
  const effort = metres / 1000 + climb / 100;
  // One star, plus one for each limit reached. 4 km with 150 m of climb is 4 + 1.5 = 5.5, which
  // reaches only 5, so 2 stars. Reaching a limit exactly counts.
  return 1 + [5, 9, 14, 20].filter((limit) => effort >= limit).length;
}

/** The creator of the route first, then all who have added public photos or reports. */
export function listContributors(
  { routePhotos, routeReports }: RouteDb,
  { id, creatorId }: Route,
): string[] {
  const isOfRoute = ({ routeId }: { routeId: string }) => routeId === id;
  const added = [...routeReports.filter(isOfRoute), ...routePhotos.filter(isOfRoute)];
  // A set keeps the first place of each person. With founder as creator, reports by ann and
  // founder, and photos by ben and ann, the list is founder, ann, ben.
  return [...new Set([creatorId, ...added.map(({ personId }) => personId)])];
}

/**
 * Returns the trimmed text, which callers must store in place of the original. Spaces alone count
 * as empty.
 */
function checkText(text: string, pictureCount: number): string {
  const content = text.trim();
  if (!content && pictureCount === 0) throw invalid('NOTHING_SAID', '写点什么，或者加一张照片吧');
  if ([...content].length > maxTextLength) {
    throw invalid('TEXT_TOO_LONG', `最多 ${maxTextLength} 个字`);
  }
  return content;
}

const invalid = (code: string, message: string) => new ApiError(400, code, message);
/**
 * For a clash with what is already stored, while `invalid` is for input that is wrong in itself.
 */
const refuse = (code: string, message: string) => new ApiError(409, code, message);
