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

/*
 * All that people can add to a route. Pictures are what the person has sent: the methods look after
 * that.
 */

const mostPictures = 9;
const longestText = 2000;
const longestLabel = 20;
export const maxDifficulty = 5;

export type RouteBooks = ReadonlyDatabase<RouteWorld>;

/** The only place where the books are opened for writing. */
const write = (books: RouteBooks) => books as Database<RouteWorld>;

export function findRoute({ routes }: RouteBooks, id: string): Route {
  const route = routes.get(id);
  if (route) return route;
  throw new ApiError(404, 'ROUTE_NOT_FOUND', '没有找到这条路线');
}

export function findReport({ routeReports }: RouteBooks, id: string): RouteReport {
  const report = routeReports.get(id);
  if (report) return report;
  throw new ApiError(404, 'REPORT_NOT_FOUND', '没有找到这条情报');
}

export function addPhoto(
  books: RouteBooks,
  routeId: string,
  personId: string,
  picture: Picture,
  now: number,
): void {
  findRoute(books, routeId);
  if (books.routePhotos.get(picture.id)) throw refuse('ALREADY_ADDED', '这张照片已经在影集里了');
  write(books).routePhotos.put({ ...picture, routeId, personId, addedAt: now });
}

export function fileReport(
  books: RouteBooks,
  report: Omit<RouteReport, 'id' | 'createdAt'>,
  now: number,
): RouteReport {
  findRoute(books, report.routeId);
  const content = checkText(report.content, report.pictures.length);
  if (report.pictures.length > mostPictures) {
    throw invalid('TOO_MANY_PICTURES', `最多可以有 ${mostPictures} 张照片`);
  }
  return write(books).routeReports.put({ ...report, content, id: randomUUID(), createdAt: now });
}

/** `replyTo` is the reply that it answers, if any. */
export function addReply(
  books: RouteBooks,
  {
    replyTo,
    ...reply
  }: Pick<RouteReply, 'reportId' | 'personId' | 'content' | 'picture'> & { replyTo: string },
  now: number,
): RouteReply {
  findReport(books, reply.reportId);
  const content = checkText(reply.content, reply.picture ? 1 : 0);
  const answered = replyTo ? books.routeReplies.get(replyTo) : undefined;
  if (replyTo && answered?.reportId !== reply.reportId) {
    throw new ApiError(404, 'COMMENT_NOT_FOUND', '你回复的内容不见了');
  }
  return write(books).routeReplies.put({
    ...reply,
    content,
    id: randomUUID(),
    threadId: answered ? answered.threadId || answered.id : '',
    repliedPersonId: answered?.personId ?? '',
    createdAt: now,
  });
}

/** Once for each person, however often they say it. */
export function thumbUp(books: RouteBooks, reportId: string, personId: string): void {
  findReport(books, reportId);
  const id = `${reportId}-${personId}`;
  if (!books.thumbUps.get(id)) write(books).thumbUps.put({ id, reportId, personId });
}

export function takeThumbUpBack(books: RouteBooks, reportId: string, personId: string): void {
  findReport(books, reportId);
  write(books).thumbUps.remove(`${reportId}-${personId}`);
}

/** The last word of each person counts. */
export function rate(
  books: RouteBooks,
  routeId: string,
  personId: string,
  difficulty: number,
): void {
  findRoute(books, routeId);
  if (difficulty < 1 || difficulty > maxDifficulty) {
    throw invalid('BAD_DIFFICULTY', `难度是 1 到 ${maxDifficulty} 颗星`);
  }
  write(books).routeRatings.put({ id: `${routeId}-${personId}`, routeId, personId, difficulty });
}

export function suggest(
  books: RouteBooks,
  suggestion: Omit<RouteSuggestion, 'id' | 'createdAt'>,
  now: number,
): void {
  findRoute(books, suggestion.routeId);
  const { addedLabelIds, removedLabelIds, addedOwnLabels, difficulty } = suggestion;
  const isKnown = (id: string) => allLabels.some((label) => label.id === id);
  if (![...addedLabelIds, ...removedLabelIds].every(isKnown)) {
    throw invalid('UNKNOWN_LABEL', '没有这个标签');
  }
  if (addedOwnLabels.some((text) => !text.trim() || [...text].length > longestLabel)) {
    throw invalid('BAD_LABEL', `标签要有 1 到 ${longestLabel} 个字`);
  }
  if (difficulty < 0 || difficulty > maxDifficulty) {
    throw invalid('BAD_DIFFICULTY', `难度是 1 到 ${maxDifficulty} 颗星`);
  }
  // Whoever has heard no answer sends the same again: it counts once.
  const id = JSON.stringify(suggestion);
  write(books).routeSuggestions.put({ ...suggestion, id, createdAt: now });
}

/** As much as so many people's ratings. */
const weightOfFigures = 5;

/** What length and climb say, moved by those who have walked it. */
export function difficultyOf(books: RouteBooks, route: Route): number {
  const ratings = books.routeRatings.filter(({ routeId }) => routeId === route.id);
  const sum = ratings.reduce((total, { difficulty }) => total + difficulty, 0);
  const own = estimateDifficulty(walkOf(route));
  return Math.round((own * weightOfFigures + sum) / (weightOfFigures + ratings.length));
}

/** A hundred metres of climb are as hard as a kilometre. */
export function estimateDifficulty({ metres, climb }: { metres: number; climb: number }): number {
  const effort = metres / 1000 + climb / 100;
  return 1 + [5, 9, 14, 20].filter((limit) => effort >= limit).length;
}

/** Whoever has added something that all can see, the founder first. */
export function listContributors(
  { routePhotos, routeReports }: RouteBooks,
  { id, creatorId }: Route,
): string[] {
  const isOfRoute = ({ routeId }: { routeId: string }) => routeId === id;
  const added = [...routeReports.filter(isOfRoute), ...routePhotos.filter(isOfRoute)];
  return [...new Set([creatorId, ...added.map(({ personId }) => personId)])];
}

function checkText(text: string, pictureCount: number): string {
  const content = text.trim();
  if (!content && pictureCount === 0) throw invalid('NOTHING_SAID', '写点什么，或者加一张照片吧');
  if ([...content].length > longestText) {
    throw invalid('TEXT_TOO_LONG', `最多 ${longestText} 个字`);
  }
  return content;
}

const invalid = (code: string, message: string) => new ApiError(400, code, message);
const refuse = (code: string, message: string) => new ApiError(409, code, message);
