import { AppException, CodedException, ErrorCode } from '#/data/errors';
import { describeRpcError } from '#/data/viewState';
import { showTextToast } from './toasts';

/**
 * Shows a toast if the action fails, and always runs `onDone`. Says nothing about network errors: for calls to the backend,
 * use `awaitViewStateWithToast`.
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
    showTextToast(describeRpcError(error));
  } finally {
    onDone?.();
  }
}
