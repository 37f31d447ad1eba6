import { create } from '@bufbuild/protobuf';
import { authClient } from '#/data/clients';
import { AppException, isRefusal } from '#/data/errors';
import { onceOnlyTimeoutMs } from '#/data/postRpc';
import { userKeyValueCache } from '#/data/stores/keyValueCache';
import { type DeactivateResponse, DeactivateResponseSchema } from '#/proto/gen/peltra/auth_pb';
import { isSessionOver } from './isSessionOver';

/** The time of the last request to delete the account. Removed when it is clear that the request has failed. */
const key = 'deactivation_tried_at';
const pausesMs = [0, 1000, 3000];

/** Deletes the account. After a lost answer, checks the session: the backend refuses it if the account is deleted. */
export async function sendDeactivation(request: {
  challengeToken: string;
  verifyCode: string;
}): Promise<DeactivateResponse> {
  const { box } = userKeyValueCache;
  const wasTried = await wasDeactivationTried();
  await box.putKeyValue(key, Date.now());
  try {
    return await authClient().callDeactivate(request, { timeoutMs: onceOnlyTimeoutMs });
  } catch (error) {
    if (isRefusal(error)) {
      if (!wasTried) await box.removeKeyValue(key);
      if (!wasTried || !(await isSessionOver())) throw error;
    } else {
      const isOver = await askWhetherSessionIsOver();
      if (!isOver) setTimeout(forgetFailedDeactivation, onceOnlyTimeoutMs, box);
      if (isOver === false) throw new AppException('没有等到答复，账号还没有注销');
      if (!isOver) throw new AppException('没有等到答复，联网后才知道账号是否已注销');
    }
    return create(DeactivateResponseSchema);
  }
}

async function askWhetherSessionIsOver(): Promise<boolean | undefined> {
  for (const pauseMs of pausesMs) {
    await new Promise((resolve) => setTimeout(resolve, pauseMs));
    const answer = await isSessionOver();
    if (answer !== undefined) return answer;
  }
  return undefined;
}

/** Returns true while a refused session may mean that the account is deleted. */
export async function wasDeactivationTried(): Promise<boolean> {
  return (await userKeyValueCache.getKeyValue(key)) !== undefined;
}

/** Forgets the request if the session is still valid after the timeout: the account wasn't deleted. */
export async function forgetFailedDeactivation(box = userKeyValueCache.box): Promise<void> {
  const triedAt = await box.getKeyValue(key);
  if (typeof triedAt !== 'number' || Date.now() - triedAt < onceOnlyTimeoutMs) return;
  if ((await isSessionOver()) === false) await box.removeKeyValue(key);
}
