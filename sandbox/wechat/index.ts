/*
 * Answers the requests of a simulated WeChat: app name, contacts, login codes and shared cards.
 * Whatever matches none of these is looked up as a file of its page. Contacts come from the
 * sandbox's database, and new login codes are stored there.
 */
import { randomBytes } from 'node:crypto';
import type { IncomingMessage } from 'node:http';
import { join } from 'node:path';
import { jsonReply, notFound, type Reply, readJson } from '../reply.ts';
import { WebFiles } from '../webFiles.ts';
import type { WorldDatabase } from '../world/index.ts';
import { hours } from '../world/time.ts';
import { acceptCard } from './invitations.ts';

/** The WeChat account of this phone. */
const owner = { nickname: '山野来信', avatar: '/pictures/face/f-wechat.webp' };
const friendCount = 12;
/**
 * A twelfth of an hour, which is five minutes.
 */
const codeLifetime = hours(1 / 12);

const files = new WebFiles(join(import.meta.dirname, 'page'), {
  'Content-Security-Policy': [
    "default-src 'none'",
    "script-src 'self'",
    "style-src 'self'",
    "img-src 'self' https: data: blob:",
    "connect-src 'self'",
    "frame-ancestors 'self'",
  ].join('; '),
});

/** A small WeChat: serves the page in the folder beside this file, and its requests. */
export async function answerWeChat(
  request: IncomingMessage,
  name: string,
  database: WorldDatabase,
): Promise<Reply> {
  switch (`${request.method} ${name}`) {
    case 'GET apps':
      return jsonReply(200, { name: 'Peltra' });
    case 'GET people': {
      // People without a nickname are dropped before the cut, so they don't use up any of the
      // twelve places.
      const friends = database.people.filter(({ nickname }) => nickname !== '');
      return jsonReply(200, {
        owner,
        friends: friends
          .slice(0, friendCount)
          .map(({ id, nickname, avatar }) => ({ id, nickname, avatar })),
      });
    }
    case 'POST codes': {
      const id = randomBytes(16).toString('hex');
      // The code is stored with the owner's nickname and avatar, so whoever looks it up finds the
      // profile with it.
      database.weixinCodes.put({ id, ...owner, expiresAt: Date.now() + codeLifetime });
      return jsonReply(200, { code: id });
    }
    case 'POST cards': {
      const { path, friendId } = await readJson(request);
      return jsonReply(200, { reply: acceptCard(database, String(path), String(friendId)) });
    }
    default:
      // An empty name means the page itself. The slash makes the path absolute, as `WebFiles`
      // expects.
      return (await files.send(`/${name || 'index.html'}`, request.headers)) ?? notFound();
  }
}
