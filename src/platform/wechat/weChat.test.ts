/*
 * Checks what `readWeChatResponse` makes of answers of any shape, and in which order
 * `deliverWeChatResponse` calls the handlers. The handlers are in one list for the whole module,
 * so the second test has removed both of its own by the end.
 */
import { expect, it } from 'vitest';
import { readWeChatResponse, type WeChatRequest } from './weChatRequest';
import {
  addWeChatResponseHandler,
  deliverWeChatResponse,
  removeWeChatResponseHandler,
} from './weChatResponses';

const authorise: WeChatRequest = { type: 'authorise', scope: 'snsapi_userinfo', state: 'mine' };

// Each row has a title, the raw answer and the expected response without its `type`. A `code` of 7
// is dropped while the error code 0 stays.
it.each([
  ['its own state', { errorCode: 0, code: 'c1', state: 'mine' }, { errorCode: 0, code: 'c1' }],
  ['a refusal', { errorCode: -4, state: 'mine' }, { errorCode: -4 }],
  ['the state of another request', { errorCode: 0, code: 'c1', state: 'hers' }, { errorCode: -1 }],
  ['no state', { errorCode: 0, code: 'c1' }, { errorCode: -1 }],
  ['a code that is no text', { errorCode: 0, code: 7, state: 'mine' }, { errorCode: 0 }],
  ['nothing', null, { errorCode: -1 }],
])('an authorisation with %s', (_, answer, response) => {
  expect(readWeChatResponse(authorise, answer)).toEqual({ type: 'authorise', ...response });
});

it('calls all handlers in order, also when one removes itself', () => {
  const heard: string[] = [];
  const first = () => {
    heard.push('first');
    removeWeChatResponseHandler(first);
  };
  const second = () => heard.push('second');
  addWeChatResponseHandler(first);
  addWeChatResponseHandler(second);

  deliverWeChatResponse({ type: 'openApp', errorCode: 0 });
  deliverWeChatResponse({ type: 'openApp', errorCode: 0 });
  removeWeChatResponseHandler(second);
  expect(heard).toEqual(['first', 'second', 'second']);
});
