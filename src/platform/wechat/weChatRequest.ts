export type WeChatScene = 'chat' | 'timeline';

/** The preview of a shared link in a chat. */
interface WeChatCard {
  title: string;
  description?: string;
  /** A picture, or the URL of one. */
  thumbnail?: Blob | string;
}

export type WeChatRequest =
  | { type: 'authorise'; scope: 'snsapi_userinfo'; state: string }
  | ({ type: 'shareWebPage'; url: string } & WeChatCard)
  /** A path made by `buildMiniProgramPath`. */
  | ({ type: 'shareMiniProgram'; path: string } & WeChatCard)
  | { type: 'shareFile'; file: File; scene: WeChatScene }
  | { type: 'openMiniProgram'; path: string }
  | { type: 'openApp' };

export interface WeChatResponse {
  /** The type of the request. */
  type: WeChatRequest['type'];
  /** 0 for success. */
  errorCode: number;
  /** Proves the authorisation to the backend. */
  code?: string;
}

/** The error code when the user has returned without an answer. */
export const weChatCancelled = -2;
const weChatFailed = -1;

/** Refuses an authorisation with another `state` than that of the request: it belongs to somebody else. */
export function readWeChatResponse(request: WeChatRequest, answer: unknown): WeChatResponse {
  const { type } = request;
  const { errorCode, code, state } = Object(answer) as Record<string, unknown>;
  const isAnswered = type !== 'authorise' || state === request.state;
  if (typeof errorCode !== 'number' || !isAnswered) return { type, errorCode: weChatFailed };
  return typeof code === 'string' ? { type, errorCode, code } : { type, errorCode };
}
