import { isRefusal } from '#/data/errors';
import { awaitWithRetryPolicy } from '#/data/retry';

/**
 * After a lost answer, nothing else would load the team, its members or its route soon. Resolves with undefined after a
 * refusal, or if the answer is no longer wanted.
 */
export const keepTrying = <Answer>(call: () => Promise<Answer>, isWanted: () => boolean) =>
  awaitWithRetryPolicy(
    () =>
      call().catch((error) => {
        if (isWanted() && !isRefusal(error)) throw error;
      }),
    { strategy: 'timeOut', intervalMs: 2000 },
  );
