import type { WeChatResponse } from './weChatRequest';

export type WeChatResponseHandler = (response: WeChatResponse) => void;

const handlers: WeChatResponseHandler[] = [];

/** Every handler hears every response, in the order in which they came. */
export function addWeChatResponseHandler(handler: WeChatResponseHandler): void {
  handlers.push(handler);
}

export function removeWeChatResponseHandler(handler: WeChatResponseHandler): void {
  const index = handlers.indexOf(handler);
  if (index >= 0) handlers.splice(index, 1);
}

export function deliverWeChatResponse(response: WeChatResponse): void {
  // A handler may leave while it is called.
  for (const handler of [...handlers]) handler(response);
}
