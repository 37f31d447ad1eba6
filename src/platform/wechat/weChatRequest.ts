export type WeChatScene = 'chat' | 'timeline';

/** How a shared link looks in a chat. */
interface WeChatCard {
  title: string;
  description?: string;
  /** A picture, or the address of one. */
  thumbnail?: Blob | string;
}

export type WeChatRequest =
  | { type: 'authorise'; scope: 'snsapi_userinfo'; state: string }
  | ({ type: 'shareWebPage'; url: string } & WeChatCard)
  /** The path as `buildMiniProgramPath` writes it. */
  | ({ type: 'shareMiniProgram'; path: string } & WeChatCard)
  | { type: 'shareFile'; file: File; scene: WeChatScene }
  | { type: 'openMiniProgram'; path: string }
  | { type: 'openApp' };

export interface WeChatResponse {
  /** What was asked. */
  type: WeChatRequest['type'];
  /** 0 for success. */
  errorCode: number;
  /** Tells the backend who has authorised the app. */
  code?: string;
}

/** The person came back without an answer. */
export const weChatCancelled = -2;
const weChatFailed = -1;

/** An authorisation that doesn't bring back the request's own state is somebody else's. */
export function readWeChatResponse(request: WeChatRequest, answer: unknown): WeChatResponse {
  const { type } = request;
  const { errorCode, code, state } = Object(answer) as Record<string, unknown>;
  const isAnswered = type !== 'authorise' || state === request.state;
  if (typeof errorCode !== 'number' || !isAnswered) return { type, errorCode: weChatFailed };
  return typeof code === 'string' ? { type, errorCode, code } : { type, errorCode };
}
