/** The settings of all calls of a client, copied from the context when the client is created. */
export interface RpcChannel {
  readonly urlPrefix: string;
  readonly headers: Readonly<Record<string, string>>;
  readonly onSessionExpired: SessionExpiredHook;
}

/**
 * Called for each 401 answer, with the token that the call carried: a late answer to an earlier login must not end the
 * present session. Returns the message for the user if that session is really over.
 */
export type SessionExpiredHook = (sentToken: string) => Promise<string | undefined>;

export const sessionExpiredText = '登录已失效，请重新登录';

const endsAnySession: SessionExpiredHook = async () => sessionExpiredText;

export const clubIdHeader = 'X-PELTRA-CLUB-ID';

export class RequestContext {
  #baseUrl = '';
  #authToken = '';
  #session = new AbortController();
  #userAgent = '';
  #clubId = '';
  #acceptLanguage = '';
  #onSessionExpired = endsAnySession;

  /** `baseUrl` is absolute and ends in "/api/". Keeps the language and the club id. */
  initRequestContext(baseUrl: string, onSessionExpired = endsAnySession): void {
    this.#baseUrl = baseUrl;
    this.setApiToken('');
    this.#userAgent = '';
    this.#onSessionExpired = onSessionExpired;
  }

  setApiToken(token: string): void {
    if (token === this.#authToken) return;
    this.#authToken = token;
    this.#session.abort();
    this.#session = new AbortController();
  }

  /** Aborts at log-out and when another user logs in. */
  get sessionEnd(): AbortSignal {
    return this.#session.signal;
  }

  setApiUserAgent(userAgent: string): void {
    this.#userAgent = userAgent;
  }

  setApiLocale(language: string): void {
    this.#acceptLanguage = language;
  }

  setClubIdHeaderValue(clubId: string): void {
    this.#clubId = clubId;
  }

  buildRpcHeaders(): Record<string, string> {
    const headers: Record<string, string> = { 'User-Agent': this.#userAgent };
    if (this.#authToken) headers.Authorization = this.#authToken;
    if (this.#clubId) headers[clubIdHeader] = this.#clubId;
    if (this.#acceptLanguage) headers['Accept-Language'] = this.#acceptLanguage;
    return headers;
  }

  /** The headers are a copy of this moment: don't keep the channel. */
  channelForPackage(packageName: string): RpcChannel {
    return {
      urlPrefix: this.#baseUrl + packageName,
      headers: this.buildRpcHeaders(),
      onSessionExpired: this.#onSessionExpired,
    };
  }
}

export const requestContext = new RequestContext();

/** Keeps the club that was chosen first, unless `force` is set. No id clears it. */
export function setCurrentClubHeader(
  userState: { currentClubId: string },
  clubId: string | undefined,
  { force = false } = {},
): void {
  if (userState.currentClubId && !force) return;
  console.debug('new club id header:', clubId);
  requestContext.setClubIdHeaderValue(clubId ?? '');
  userState.currentClubId = clubId ?? '';
}
