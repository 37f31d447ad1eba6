import { AppException, CodedException, ErrorCode } from '#/data/errors';
import { showTextToast } from './toasts';

/**
 * Runs what the person has asked for and says why it failed; that there is no network they see
 * elsewhere. `onDone` runs in every case.
 */
export async function runActionWithErrorToast(
  action: () => Promise<unknown>,
  { onSuccess, onDone }: { onSuccess?: () => void; onDone?: () => void } = {},
): Promise<void> {
  try {
    await action();
    onSuccess?.();
  } catch (error) {
    if (error instanceof CodedException && error.code === ErrorCode.network) return;
    if (!(error instanceof AppException)) console.error(error);
    showTextToast(error instanceof AppException ? error.message : '出错啦, 请重试');
  } finally {
    onDone?.();
  }
}
