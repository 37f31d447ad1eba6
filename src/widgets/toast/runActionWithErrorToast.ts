import { AppException, CodedException, ErrorCode } from '#/data/errors';
import { showTextToast } from './toasts';

/** Shows a toast if the action fails, except for network errors, which are shown elsewhere. Always runs `onDone`. */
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
