/** The settings that every call to the backend carries, copied from the context when the channel is made. */
export interface RpcChannel {
  readonly urlPrefix: string;
  readonly headers: Readonly<Record<string, string>>;
  readonly onSessionExpired: SessionExpiredHook;
}

/**
 * Hears of every call that was refused for its session, with the token that the call carried: a late
 * answer to an earlier login must not end the present one. Tells whether that session is really over.
 */
export type SessionExpiredHook = (sentToken: string) => Promise<boolean>;

const endsAnySession: SessionExpiredHook = async () => true;

export const clubIdHeader = 'X-PELTRA-CLUB-ID';

export class RequestContext {
  #baseUrl = '';
  #authToken = '';
  #session = new AbortController();
  #userAgent = '';
  #clubId = '';
  #acceptLanguage = '';
  #onSessionExpired = endsAnySession;

  /** `baseUrl` is absolute and ends in "/api/". Language and club id stay as they are. */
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

  /** Aborts when whoever is signed in now has left. */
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

  /** A kept channel goes on sending the headers of the moment it was made. */
  channelForPackage(packageName: string): RpcChannel {
    return {
      urlPrefix: this.#baseUrl + packageName,
      headers: this.buildRpcHeaders(),
      onSessionExpired: this.#onSessionExpired,
    };
  }
}

export const requestContext = new RequestContext();

/** The first club chosen after login stays until a forced call replaces it, or clears it with none. */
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
