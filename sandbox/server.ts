/*
 * Runs the local server that plays the backend for the app. `answer` picks a handler by the first
 * part of the path, the handler returns a `Reply`, and `send` writes it out. Handlers report
 * failures by throwing, and the server callback turns what they throw into an error reply or a
 * broken connection. WebSocket upgrades bypass all this and go to the chat or the live service.
 * The areas share one database and one `Misbehaviour`, which holds the faults that tests ask for.
 */
import { randomBytes } from 'node:crypto';
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { join } from 'node:path';
import { Readable } from 'node:stream';
import { pipeline } from 'node:stream/promises';
import { ApiError, type Call, sessionExpired } from './call.ts';
import { ChatService } from './chat/index.ts';
import { Residents } from './chat/residents.ts';
import { answerStatic } from './insurance/index.ts';
import { LiveService } from './live/index.ts';
import { Walkers } from './live/Walkers.ts';
import { endpoints } from './methods/index.ts';
import { insureNamed } from './methods/insurance.ts';
import { BrokenConnection, Misbehaviour, type Mishap } from './misbehaviour.ts';
import { ObjectStore } from './objects.ts';
import { answerPages } from './pages/index.ts';
import { averageHueProcess, measureAverageHue } from './pictures/averageHue.ts';
import { drawPicture } from './pictures/index.ts';
import { drawQrCode } from './pictures/qrCode.ts';
import { deleteDatabase, openDatabase } from './records.ts';
import { jsonReply, notFound, originOf, type Reply, readBody, readJson } from './reply.ts';
import { answerCall } from './rpc.ts';
import { enforceDeadlines } from './rules/orders.ts';
import { WebFiles } from './webFiles.ts';
import { answerWeChat } from './wechat/index.ts';
import { listShowcase } from './world/campaigns.ts';
import { createWorld, type WorldDatabase } from './world/index.ts';
import { hours } from './world/time.ts';

export interface SandboxOptions {
  /** 0 chooses a free port. */
  port?: number;
  /** The folder of the database. */
  folder?: string;
  /** Deletes the state of earlier runs. */
  fresh?: boolean;
  /** The folder of the built app. */
  dist?: string;
  /**
   * Makes the people of the sandbox answer messages and go for walks, and puts pets and chests on the map. Off in most
   * tests, which play all sides themselves.
   */
  isLively?: boolean;
}

export interface Sandbox {
  url: string;
  folder: string;
  /** The ids of the campaigns in `campaignShowcase.ts`, or of those that have followed them. */
  showcase: string[];
  /**
   * Resolves when the server has closed. Wait for it before starting another sandbox on the same
   * folder or deleting that folder.
   */
  stop(): Promise<void>;
}

const here = import.meta.dirname;

/** The headers that the README asks for. The rest of the policy is in the page itself. */
const appHeaders = {
  'Content-Security-Policy': "frame-ancestors 'none'",
  'Cross-Origin-Opener-Policy': 'same-origin',
};
const agreementHeaders = {
  // The app shows these pages in a frame without an origin, where WebKit lets 'self' match nothing.
  'Content-Security-Policy': "default-src 'none'; style-src *; frame-ancestors 'self'",
};

/** Methods that work without a login. */
const openMethods = ['GetSMSVerificationCode', 'Login', 'GetConfig', 'GetFeatureControl'];

/** These calls ignore the token: people must be able to log in with an old one. */
const loginMethods = ['GetSMSVerificationCode', 'Login'];

export async function startSandbox({
  port = 8787,
  folder = join(here, 'data'),
  fresh = false,
  dist = join(here, '../dist'),
  isLively = false,
}: SandboxOptions = {}): Promise<Sandbox> {
  // Must come before the database is opened, which would otherwise load the old state.
  if (fresh) deleteDatabase(folder);
  const database: WorldDatabase = openDatabase(folder, createWorld);
  const objects = new ObjectStore(folder, database.uploads);
  const misbehaviour = new Misbehaviour();
  const residents = isLively ? new Residents(database) : undefined;
  const chat = new ChatService(database, objects, misbehaviour, residents);
  const walkers = isLively ? new Walkers(database) : undefined;
  const live = new LiveService(database, misbehaviour, walkers, isLively);
  const app = new WebFiles(dist, appHeaders);
  const agreements = new WebFiles(join(here, 'agreements'), agreementHeaders);

  async function answer(request: IncomingMessage, url: URL): Promise<Reply> {
    // The first element is the empty text before the leading slash. `/api/shop.Service/GetItem`
    // gives the area `api`, the name `shop.Service` and the part `GetItem`. Absent parts become
    // empty strings, and further ones are ignored.
    const [, area = '', name = '', part = ''] = url.pathname.split('/');
    // What depends on the time is brought up to date at each request, before a handler reads the
    // database. No timer is needed here for it.
    enforceDeadlines(database, Date.now());
    insureNamed(database, Date.now());
    switch (area) {
      case 'api':
        return answerApi(request, name, part);
      case 'objects':
        if (request.method !== 'PUT')
          return processPicture(objects.send(name, request.headers.range), url);
        // Strikes before the upload is received, so a fault that throws leaves nothing stored.
        await misbehaviour.strike('upload');
        return objects.receive(name, url.searchParams.get('key'), request);
      case 'pictures':
        return processPicture(
          (await drawPicture(name, part, Number(url.searchParams.get('w')))) ?? notFound(),
          url,
        );
      case 'agreements':
        return (await agreements.send(`/${name}`, request.headers)) ?? notFound();
      case 'protocol':
        return (await agreements.send('/protocol.html', request.headers)) ?? notFound();
      case 'pages':
        return answerPages(request, name, database);
      case 'route-team-invitation':
        return answerPages(request, 'teamInvitation.html', database);
      case 'static':
        if (name === 'agreement') {
          return (await agreements.send(`/${part}`, request.headers)) ?? notFound();
        }
        return answerStatic(request, name, part, database);
      case 'map':
        // Import the map at first use: it makes the start slow, and most tests don't need it.
        return (await import('./map/index.ts')).answerMap(url, misbehaviour);
      case 'im':
        return chat.answer(request, name, part);
      case 'wechat':
        return answerWeChat(request, name, database);
      case 'sandbox':
        return control(request, name, part);
      default:
        // A built file comes first. Any other path gets the start page, so that addresses within
        // the app open directly. Without a build neither exists, and the reply says so.
        return (
          (await app.send(url.pathname, request.headers)) ??
          (await app.send('/index.html', request.headers)) ??
          notBuilt
        );
    }
  }

  async function answerApi(request: IncomingMessage, service: string, method: string) {
    if (request.method !== 'POST') return jsonReply(405, { code: 'POST_ONLY', msg: '只支持 POST' });
    const body = await readBody(request);
    // A fault may throw, or return a body that replaces the answer. In the second case
    // `answerCall` doesn't run, so the call changes nothing, but `createCall` still does and can
    // refuse the session.
    const mishap = await misbehaviour.strike(method);
    const call = createCall(request, method, database, objects);
    return {
      status: 200,
      headers: { 'Content-Type': 'application/protobuf', 'Cache-Control': 'no-store' },
      body: mishap ?? (await answerCall(endpoints, `${service}/${method}`, body, call)),
    };
  }

  /** Requests of tests and of the sandbox's own pages. */
  async function control(request: IncomingMessage, name: string, part: string): Promise<Reply> {
    // Holds for POST and DELETE alike, as the HTTP method is looked at only afterwards.
    if (name === 'misbehave' && isFromElsewhere(request)) {
      throw new ApiError(403, 'FOREIGN_PAGE', '只有本机的页面可以这样做');
    }
    switch (`${request.method} ${name}`) {
      case 'POST misbehave': {
        // `expireSessions` is done once, here. Only the rest is kept as a fault.
        const { expireSessions, ...mishap } = (await readJson(request)) as Mishap & {
          expireSessions?: boolean;
        };
        if (expireSessions)
          for (const { id } of database.sessions.all()) database.sessions.remove(id);
        misbehaviour.add(mishap);
        // Chat and live have connections of their own that don't pass through `answer`, so they
        // have to be told about a change of the faults.
        chat.applyMisbehaviour();
        live.applyMisbehaviour();
        return jsonReply(200, {});
      }
      case 'DELETE misbehave':
        misbehaviour.reset();
        chat.applyMisbehaviour();
        live.applyMisbehaviour();
        return jsonReply(200, {});
      case 'POST qr-logins': {
        const id = randomBytes(12).toString('base64url');
        // A twentieth of an hour: the ticket lasts 3 minutes.
        const expiresAt = Date.now() + hours(1 / 20);
        database.qrTickets.put({ id, expiresAt, confirmedBy: '' });
        const picture = drawQrCode(`peltra://login?token=${id}`);
        return jsonReply(200, { id, picture, expiresAt });
      }
      case 'GET qr-logins': {
        const ticket = database.qrTickets.get(part);
        if (!ticket) return notFound();
        // A ticket that names no known person gives an empty nickname, not an error.
        const confirmedBy = database.people.get(ticket.confirmedBy)?.nickname ?? '';
        return jsonReply(200, { confirmedBy });
      }
      default:
        return notFound();
    }
  }

  const server = createServer(async (request, response) => {
    try {
      // `request.url` holds only the path and the query, and `URL` needs a full address. The host
      // is just a filler.
      const reply = await answer(request, new URL(`http://sandbox${request.url}`));
      // The request may have ended a session, for example by a log-out. Its live connections are
      // cut before the client gets the reply.
      live.disconnectLoggedOut();
      await send(response, reply);
    } catch (error) {
      // Once the headers are out, the status can't change, so breaking the connection is the only
      // way left to show the failure. `BrokenConnection` asks for exactly that, and the client
      // sees a network error.
      if (response.headersSent || request.errored || error instanceof BrokenConnection)
        response.destroy();
      else await send(response, describeFailure(error));
    }
  });
  server.on('upgrade', (request, socket, head) => {
    const service = request.url?.startsWith('/mqtt/') ? live : chat;
    service.connect(request, socket, head);
  });
  // The default is so short that, on a busy machine, it cuts connections that are about to be used.
  server.keepAliveTimeout = 60_000;
  // Without the `error` listener, a port that is in use would not reject this promise, and the
  // caller would not learn of it here.
  await new Promise<void>((resolve, reject) => {
    server.once('error', reject);
    // Listens on the loopback address only, so other machines can't connect.
    server.listen(port, '127.0.0.1', resolve);
  });

  return {
    url: `http://localhost:${(server.address() as AddressInfo).port}`,
    folder,
    showcase: listShowcase(database.posts.all()),
    stop: () =>
      new Promise((resolve) => {
        // Upgraded sockets are not among those that `closeAllConnections` ends, so both services
        // stop first.
        chat.stop();
        live.stop();
        server.close(() => resolve());
        // `close` waits for open connections, and an idle one could last for the whole keep-alive
        // time. This ends them at once.
        server.closeAllConnections();
      }),
  };
}

/** Returns the picture, or the result of the process that the URL names. */
const processPicture = (picture: Reply, { searchParams }: URL): Reply | Promise<Reply> =>
  searchParams.get('x-oss-process') === averageHueProcess ? measureAverageHue(picture) : picture;

/** Other web pages that a developer has open must not control the sandbox. */
function isFromElsewhere({ headers: { origin } }: IncomingMessage): boolean {
  return origin !== undefined && !/^http:\/\/(localhost|127\.0\.0\.1)(:\d+)?$/.test(origin);
}

function createCall(
  request: IncomingMessage,
  method: string,
  database: WorldDatabase,
  objects: ObjectStore,
): Call {
  const token = request.headers.authorization ?? '';
  const session = database.sessions.get(token);
  const person = session && database.people.get(session.personId);
  // A token that is sent must be valid, even for an open method: `GetConfig` works without a token
  // but fails with an expired one. `Login` works in both cases.
  const needsSession = token ? !loginMethods.includes(method) : !openMethods.includes(method);
  if (needsSession && !person) throw sessionExpired();
  return {
    database,
    token,
    clubId: String(request.headers['x-peltra-club-id'] ?? ''),
    // Open methods run without a person. They fail only if they ask for one, so handlers needn't
    // check for it.
    get person() {
      if (!person) throw sessionExpired();
      return person;
    },
    // An empty path stays empty, so a picture that isn't set doesn't become a link to the bare
    // origin.
    link: (path) => path && `${originOf(request)}${path}`,
    readUpload: (id) => objects.read(id),
  };
}

function describeFailure(error: unknown): Reply {
  if (error instanceof ApiError) {
    return jsonReply(error.status, { code: error.code, msg: error.message });
  }
  // Other errors are unexpected. The details go to the log, and the client gets a general message.
  console.error(error);
  return jsonReply(500, { code: 'SANDBOX_FAILED', msg: '沙盒出错了，请查看它的日志' });
}

async function send(response: ServerResponse, { status, headers, body }: Reply): Promise<void> {
  // The headers of the reply come last, so they can replace the default.
  response.writeHead(status, {
    'X-Content-Type-Options': 'nosniff',
    ...headers,
  });
  // `pipeline` waits for the end of the stream and rejects if it breaks. The server callback then
  // finds the headers sent and destroys the response.
  if (body instanceof Readable) await pipeline(body, response);
  else response.end(body);
}

const notBuilt: Reply = {
  status: 503,
  headers: { 'Content-Type': 'text/plain; charset=utf-8' },
  body: 'The app is not built yet: run "npm run build".',
};
