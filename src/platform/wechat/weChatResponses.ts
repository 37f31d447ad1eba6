import type { WeChatResponse } from './weChatRequest';

export type WeChatResponseHandler = (response: WeChatResponse) => void;

const handlers: WeChatResponseHandler[] = [];

/** Each handler gets every response, in the order in which the handlers were added. */
export function addWeChatResponseHandler(handler: WeChatResponseHandler): void {
  handlers.push(handler);
}

export function removeWeChatResponseHandler(handler: WeChatResponseHandler): void {
  const index = handlers.indexOf(handler);
  if (index >= 0) handlers.splice(index, 1);
}

export function deliverWeChatResponse(response: WeChatResponse): void {
  // Copy the list: a handler may remove itself.
  for (const handler of [...handlers]) handler(response);
}
