/*
 * Deletes the user's account after a confirmation and an SMS code. A fresh start asks for the
 * phone number, while a resumed one goes on with a code that was sent earlier and stored. Both
 * build the same CodeQuestion, whose callback submits the code to the session.
 */
import { userKeyValueCache } from '#/data/stores/keyValueCache';
import { SmsVerificationType } from '#/proto/gen/peltra/auth_pb';
import { AccountService } from '#/services/accountService';
import { getService } from '#/services/locator';
import { AppSession } from '#/services/session';
import { showConfirmDialog } from '#/widgets/dialog/confirmDialog';
import { awaitViewStateWithToast } from '#/widgets/toast/awaitViewStateWithToast';
import { hideLoadingToast, showLoadingToast, showTextToast } from '#/widgets/toast/toasts';
import { askForSentCode, askForSmsCode, type CodeQuestion } from '../login/askForSmsCode';
import { SentCodeStore } from '../login/sentCode';

/**
 * Shared by all questions, since each start or resumption builds a new one.
 */
let isDeactivating = false;

export async function startAccountDeactivation(): Promise<void> {
  if (!(await confirmDeactivation())) return;
  const texts = { description: '通过验证后可以注销', hint: '请输入手机号' };
  await askForSmsCode(texts, newQuestion());
}

export async function resumeAccountDeactivation(): Promise<void> {
  const question = newQuestion();
  const sent = await question.store.read();
  if (sent) await askForSentCode(question, sent);
}

const newQuestion = (): CodeQuestion => ({
  type: SmsVerificationType.DEACTIVATION,
  store: new SentCodeStore(userKeyValueCache.box, 'deactivation_code'),
  // The flag is tested first, so no second dialog opens while a request is running.
  confirm: async () => !isDeactivating && (await confirmDeactivation()),
  onCodeEntered: submitDeactivation,
});

async function confirmDeactivation(): Promise<boolean> {
  const answer = await showConfirmDialog('确定要注销账户？', {
    message: '账号注销后将清除所有与账号相关的信息，请谨慎操作。',
    cancelText: '我再想想',
    confirmText: '注销账户',
  });
  return answer === 'right';
}

/** The page stays open until the account is deleted. */
async function submitDeactivation(
  challengeToken: string,
  verifyCode: string,
): Promise<'refused' | undefined> {
  isDeactivating = true;
  showLoadingToast({ message: '注销中...' });
  try {
    const pending = getService(AppSession).deactivateAccount(challengeToken, verifyCode);
    const { state } = await awaitViewStateWithToast(pending, async () => {
      showTextToast('注销成功');
      await getService(AccountService).showLoginPage();
    });
    // Any failed state counts as refused, whatever its cause.
    return state === 'failed' ? 'refused' : undefined;
  } finally {
    // Also runs after an exception. Otherwise the loading toast would stay and the flag would
    // block each later confirmation.
    hideLoadingToast();
    isDeactivating = false;
  }
}
