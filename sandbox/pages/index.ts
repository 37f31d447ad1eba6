/*
 * Routes the requests of the web pages to the functions that answer them, and serves the pages'
 * own files for everything else. Each handler gets the parsed body and the database, and what it
 * returns is sent as JSON. Most requests carry what identifies them in the body, such as an order
 * id, a code or a token. Wishes are the exception: they need the app's session in the
 * Authorization header.
 */
import type { IncomingMessage } from 'node:http';
import { join } from 'node:path';
import { ApiError, sessionExpired } from '../call.ts';
import { jsonReply, notFound, type Reply, readBody, readJson } from '../reply.ts';
import { WebFiles } from '../webFiles.ts';
import type { WorldDatabase } from '../world/index.ts';
import { describeContract, signContract } from './contracts.ts';
import { describePayment, settlePayment } from './payments.ts';
import { describeOfferedTicket, takeOfferedTicket } from './takeTicket.ts';
import { acceptTeamInvitation, describeTeamInvitation } from './teamInvitation.ts';
import { listRoutes, takeRoute } from './walks.ts';

/** Wishes in the initial world. */
const earlierWishes = 1286;
/**
 * Counted after trimming, in UTF-16 units, so most emoji count as two.
 */
const maxWishLength = 20;
const maxBodyLength = 1000;

const files = new WebFiles(join(import.meta.dirname, 'files'), {
  // Pages need the same policy as the app to control its window.
  'Cross-Origin-Opener-Policy': 'same-origin',
  'Content-Security-Policy': [
    "default-src 'none'",
    "script-src 'self'",
    "style-src 'self'",
    "img-src 'self' https: data:",
    "connect-src 'self' https:",
    "frame-ancestors 'self'",
  ].join('; '),
});

/** Serves the product's web pages and their requests. */
export async function answerPages(
  request: IncomingMessage,
  name: string,
  database: WorldDatabase,
): Promise<Reply> {
  // The method is part of the match. A GET for "payment" therefore doesn't settle anything but is
  // looked up as a file.
  switch (`${request.method} ${name}`) {
    case 'POST due-payment':
      return jsonReply(200, describePayment(await readJson(request, maxBodyLength), database));
    case 'POST payment':
      return jsonReply(200, settlePayment(await readJson(request, maxBodyLength), database));
    case 'POST contract':
      return jsonReply(200, describeContract(await readJson(request, maxBodyLength), database));
    case 'POST signature':
      return jsonReply(200, signContract(await readJson(request, maxBodyLength), database));
    case 'POST offered-ticket':
      return jsonReply(
        200,
        describeOfferedTicket(await readJson(request, maxBodyLength), database),
      );
    case 'POST taken-ticket':
      return jsonReply(200, takeOfferedTicket(await readJson(request, maxBodyLength), database));
    case 'POST team-invitation':
      return jsonReply(
        200,
        describeTeamInvitation(await readJson(request, maxBodyLength), database),
      );
    case 'POST accepted-team-invitation':
      return jsonReply(200, acceptTeamInvitation(await readJson(request, maxBodyLength), database));
    case 'GET routes':
      return jsonReply(200, listRoutes(database));
    case 'POST walk':
      return jsonReply(200, takeRoute(await readJson(request, maxBodyLength), database));
    case 'GET wishes':
    case 'POST wishes':
      return answerWishes(request, database);
    default:
      // Reached with any method. The name gets a leading slash to become a path among the files,
      // and if there is no such file the answer is 404.
      return (await files.send(`/${name}`, request.headers)) ?? notFound();
  }
}

/**
 * Reads and writes give the same answer, so the page can refresh its count from either. Without a
 * known session both are refused, even though the count itself is the same for everyone.
 */
async function answerWishes(request: IncomingMessage, database: WorldDatabase): Promise<Reply> {
  const session = database.sessions.get(request.headers.authorization ?? '');
  if (!session) throw sessionExpired();
  if (request.method === 'POST') {
    const text = String(await readBody(request, maxBodyLength)).trim();
    if (!text || text.length > maxWishLength) throw new ApiError(400, 'BAD_WISH', '愿望写得太长了');
    // The person's id is the key, so a new wish replaces the old one and nobody is counted twice.
    database.summerWishes.put({ id: session.personId, text });
  }
  // With 3 people in the table the count is 1286 + 3 = 1289. Someone without a wish gets an empty
  // text, which the page takes as having none.
  return jsonReply(200, {
    own: database.summerWishes.get(session.personId)?.text ?? '',
    count: earlierWishes + database.summerWishes.all().length,
  });
}
