import { create } from '@bufbuild/protobuf';
import { authClient } from '#/data/clients';
import { AppException, isRefusal } from '#/data/errors';
import { maxOnceOnlyMs } from '#/data/postRpc';
import { userKeyValueCache } from '#/data/stores/keyValueCache';
import { type DeactivateResponse, DeactivateResponseSchema } from '#/proto/gen/peltra/auth_pb';
import { isSessionOver } from './isSessionOver';

/** The time of a try to end the account. It stays until it is clear that the try has ended nothing. */
const key = 'deactivation_tried_at';
const pausesMs = [0, 1000, 3000];

/** When the answer is lost, the backend tells by refusing the session that the account has ended. */
export async function sendDeactivation(request: {
  challengeToken: string;
  verifyCode: string;
}): Promise<DeactivateResponse> {
  const { box } = userKeyValueCache;
  const wasTried = await wasDeactivationTried();
  await box.putKeyValue(key, Date.now());
  try {
    return await authClient().callDeactivate(request, { timeoutMs: maxOnceOnlyMs });
  } catch (error) {
    if (isRefusal(error)) {
      if (!wasTried) await box.removeKeyValue(key);
      if (!wasTried || !(await isSessionOver())) throw error;
    } else {
      const isOver = await askWhetherSessionIsOver();
      if (!isOver) setTimeout(forgetFailedDeactivation, maxOnceOnlyMs, box);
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

/** True while a refused session may mean that the account has ended. */
export async function wasDeactivationTried(): Promise<boolean> {
  return (await userKeyValueCache.getKeyValue(key)) !== undefined;
}

/** A person whom the backend still takes, long enough after a try, has kept the account. */
export async function forgetFailedDeactivation(box = userKeyValueCache.box): Promise<void> {
  const triedAt = await box.getKeyValue(key);
  if (typeof triedAt !== 'number' || Date.now() - triedAt < maxOnceOnlyMs) return;
  if ((await isSessionOver()) === false) await box.removeKeyValue(key);
}
