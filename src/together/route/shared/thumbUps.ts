import { useSyncExternalStore } from 'react';
import { thumbUpClient } from '#/data/clients';
import { ErrorCode } from '#/data/errors';
import { onceOnlyTimeoutMs } from '#/data/postRpc';
import { wrapAsViewState } from '#/data/viewState';
import type { ListIntelligenceResponse_Item } from '#/proto/gen/route_pb';
import { getService } from '#/services/locator';
import { Notifier } from '#/services/notifier';
import { AppSession } from '#/services/session';

export interface ThumbUps {
  hasOwn: boolean;
  count: number;
}

/** The number of the enum value. Importing the enum would load the messages of thumbs-ups with each report. */
const routeIntelligence = 2;

const callOptions = { timeoutMs: onceOnlyTimeoutMs };
const changes = new Notifier();
/** The user's latest choice for each report id. Newer than the answers that pages hold. */
let ownChoices = new Map<string, boolean>();
const running = new Set<string>();
let isLogoutHandled = false;

/** Includes the user's latest choice, so that all cards and pages show the same, also with an old answer. */
export function readThumbUps(item: ListIntelligenceResponse_Item): ThumbUps {
  const { hasThumbUp, thumbUpCount } = item;
  const hasOwn = ownChoices.get(item.intelligence?.id ?? '') ?? hasThumbUp;
  return { hasOwn, count: thumbUpCount + Number(hasOwn) - Number(hasThumbUp) };
}

export function useThumbUps(item: ListIntelligenceResponse_Item): ThumbUps {
  const hasOwn = useSyncExternalStore(subscribe, () => readThumbUps(item).hasOwn);
  return { ...readThumbUps(item), hasOwn };
}

/** Gives or removes the user's thumbs-up. Ignores taps while a request is running. */
export async function toggleThumbUp(item: ListIntelligenceResponse_Item): Promise<void> {
  const targetId = item.intelligence?.id;
  if (!targetId || running.has(targetId)) return;
  running.add(targetId);
  forgetWithSession();
  const choices = ownChoices;
  const { hasOwn } = readThumbUps(item);
  const request = { targetType: routeIntelligence, targetId };
  const send = () =>
    wrapAsViewState<unknown>(
      hasOwn
        ? thumbUpClient().callDeleteThumbUp(request, callOptions)
        : thumbUpClient().callCreateThumbUp(request, callOptions),
    );
  let answer = await send();
  // The answer may be lost. Retry once, since the call is idempotent.
  if (answer.code === ErrorCode.network) answer = await send();
  running.delete(targetId);
  if (answer.state !== 'success') return;
  choices.set(targetId, !hasOwn);
  changes.fire();
}

const subscribe = (listener: () => void) => changes.add(listener);

function forgetWithSession(): void {
  if (isLogoutHandled) return;
  isLogoutHandled = true;
  getService(AppSession).beforeLogout(async () => {
    ownChoices = new Map();
    changes.fire();
  });
}
