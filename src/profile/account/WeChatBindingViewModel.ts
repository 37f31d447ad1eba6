/*
 * Binds and unbinds the user's WeChat account. Binding has two halves: bindWeChat only sends the
 * authorisation request, and the code comes back later through the response handler, which then
 * calls the backend. Unbinding calls the backend directly. Both calls go through callForSession,
 * which repeats them when no answer comes and drops answers for an earlier session. A success
 * reaches the view, the current session and the stored login by way of setBound.
 */
import { authClient } from '#/data/clients';
import { isRefusal } from '#/data/errors';
import { onceOnlyTimeoutMs } from '#/data/postRpc';
import { awaitWithRetryPolicy } from '#/data/retry';
import { failedViewStateFromError, newSuccessViewState, type ViewState } from '#/data/viewState';
import type { WeChatResponse } from '#/platform/wechat/weChatRequest';
import {
  addWeChatResponseHandler,
  removeWeChatResponseHandler,
} from '#/platform/wechat/weChatResponses';
import { getService } from '#/services/locator';
import { AppSession } from '#/services/session';
import { showConfirmDialog } from '#/widgets/dialog/confirmDialog';
import { awaitViewStateWithToast } from '#/widgets/toast/awaitViewStateWithToast';
import { showLoadingWhile, showTextToast } from '#/widgets/toast/toasts';
import { BaseViewModel } from '#/widgets/viewModel/BaseViewModel';
import { ensureWeChatRegistered, sendWeChatAuthRequest } from '#/widgets/wechat/weChat';
import { isWeChatBound, setWeChatBound } from './weChatBinding';

const callOptions = { timeoutMs: onceOnlyTimeoutMs };

export class WeChatBindingViewModel extends BaseViewModel {
  isBound = isWeChatBound();
  isBinding = false;

  override onStart(): void {
    // Adding and removing must use the same function object. The handler is therefore an arrow
    // property, which also keeps its this.
    addWeChatResponseHandler(this.handleWeChatAuthResponse);
    this.track(() => removeWeChatResponseHandler(this.handleWeChatAuthResponse));
  }

  async bindWeChat(): Promise<void> {
    if (!(await ensureWeChatRegistered())) return;
    // The flow ends here for now. isBinding isn't set yet, so the row shows no progress while the
    // user is in WeChat.
    if ((await showConfirmDialog('确认绑定微信?')) === 'right') await sendWeChatAuthRequest();
  }

  async unbindWeChat(): Promise<void> {
    const answer = await showConfirmDialog('确认取消绑定微信?', { cancelText: '我再想想' });
    if (answer !== 'right') return;
    const unbinding = this.callForSession(
      () => authClient().callUnbindWeixin({}, callOptions),
      () => {
        showTextToast('解绑成功');
        return this.setBound(false);
      },
    );
    await showLoadingWhile('处理中...', unbinding);
  }

  /**
   * Other kinds of responses arrive here too. Only an authorisation with error code 0 and a
   * non-empty code leads to a call.
   */
  private readonly handleWeChatAuthResponse = (response: WeChatResponse): void => {
    const { type, errorCode, code } = response;
    if (type === 'authorise' && errorCode === 0 && code) void this.bindWeChatWithCode(code);
  };

  private async bindWeChatWithCode(code: string): Promise<void> {
    // The flag is set before the first await, so a second code that arrives during the call is
    // dropped.
    if (this.isBinding) return;
    this.isBinding = true;
    this.notify();
    await this.callForSession(
      () => authClient().callBindWeixin({ code }, callOptions),
      ({ bindweixinInfo }) => {
        showTextToast(bindweixinInfo?.bindWeixin ? '绑定成功' : '绑定失败');
        // The call can succeed and still report that nothing was bound. The stored state changes
        // only if the answer says so.
        return bindweixinInfo?.bindWeixin && this.setBound(true);
      },
    );
    this.isBinding = false;
    this.notify();
  }

  /** Ignores an answer that comes after a log-out: it is about another account. */
  private async callForSession<Response>(
    call: () => Promise<Response>,
    onSuccess: (response: Response) => unknown,
  ): Promise<void> {
    // The token is read before the call and compared after it. Reading it later would make the
    // comparison pointless, as repeats can take long enough for the user to change.
    const { token } = getService(AppSession);
    const answer = await insist(call);
    if (getService(AppSession).token === token) await awaitViewStateWithToast(answer, onSuccess);
  }

  private async setBound(isBound: boolean): Promise<void> {
    this.isBound = isBound;
    // Notifies before the write, so the row doesn't wait for storage.
    this.notify();
    await setWeChatBound(isBound);
  }
}

/** Repeats a call without an answer: nothing else tells whether the account is bound. */
function insist<Response>(call: () => Promise<Response>): Promise<ViewState<Response>> {
  // A refusal is an answer, so it is returned as a failed state, which ends the repeats. Other
  // errors are thrown on, which makes the policy try again at intervals of 2000 ms. When the
  // policy gives up, the last catch turns that error into a failed state as well, so callers get a
  // state instead of an exception.
  const attempt = async () => {
    try {
      return newSuccessViewState(await call());
    } catch (error) {
      if (!isRefusal(error)) throw error;
      return failedViewStateFromError<Response>(error);
    }
  };
  return awaitWithRetryPolicy(attempt, { strategy: 'timeOut', intervalMs: 2000 }).catch(
    failedViewStateFromError<Response>,
  );
}
