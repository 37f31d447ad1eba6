import { useSyncExternalStore } from 'react';
import { thumbUpClient } from '#/data/clients';
import { ErrorCode } from '#/data/errors';
import { maxOnceOnlyMs } from '#/data/postRpc';
import { wrapAsViewState } from '#/data/viewState';
import type { ListIntelligenceResponse_Item } from '#/proto/gen/route_pb';
import { getService } from '#/services/locator';
import { Notifier } from '#/services/notifier';
import { AppSession } from '#/services/session';

export interface ThumbUps {
  hasOwn: boolean;
  count: number;
}

/** Written as its number: whoever shows reports doesn't wait for the messages of thumbs-up. */
const routeIntelligence = 2;

const callOptions = { timeoutMs: maxOnceOnlyMs };
const changes = new Notifier();
/** By a report's id, what the person has said since the answers that the pages hold. */
let ownWords = new Map<string, boolean>();
const running = new Set<string>();
let isLogoutHandled = false;

/** Every card and page of a report shows the same, however old the answer is that it holds. */
export function readThumbUps(item: ListIntelligenceResponse_Item): ThumbUps {
  const { hasThumbUp, thumbUpCount } = item;
  const hasOwn = ownWords.get(item.intelligence?.id ?? '') ?? hasThumbUp;
  return { hasOwn, count: thumbUpCount + Number(hasOwn) - Number(hasThumbUp) };
}

export function useThumbUps(item: ListIntelligenceResponse_Item): ThumbUps {
  const hasOwn = useSyncExternalStore(subscribe, () => readThumbUps(item).hasOwn);
  return { ...readThumbUps(item), hasOwn };
}

/** Gives the person's thumbs-up or takes it back. A second tap meanwhile does nothing. */
export async function toggleThumbUp(item: ListIntelligenceResponse_Item): Promise<void> {
  const targetId = item.intelligence?.id;
  if (!targetId || running.has(targetId)) return;
  running.add(targetId);
  forgetWithSession();
  const words = ownWords;
  const { hasOwn } = readThumbUps(item);
  const request = { targetType: routeIntelligence, targetId };
  const send = () =>
    wrapAsViewState<unknown>(
      hasOwn
        ? thumbUpClient().callDeleteThumbUp(request, callOptions)
        : thumbUpClient().callCreateThumbUp(request, callOptions),
    );
  let answer = await send();
  // It may have been lost on its way. The same again does no harm, and tells.
  if (answer.code === ErrorCode.network) answer = await send();
  running.delete(targetId);
  if (answer.state !== 'success') return;
  words.set(targetId, !hasOwn);
  changes.fire();
}

const subscribe = (listener: () => void) => changes.add(listener);

function forgetWithSession(): void {
  if (isLogoutHandled) return;
  isLogoutHandled = true;
  getService(AppSession).beforeLogout(async () => {
    ownWords = new Map();
    changes.fire();
  });
}
