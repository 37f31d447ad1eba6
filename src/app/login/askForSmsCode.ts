import {
  type CellphoneEntryArgs,
  openCellphoneEntry,
  openSmsVerify,
  type SmsVerifyArgs,
} from '../routes';
import type { SentCode, SentCodeStore } from './sentCode';

export interface CodeQuestion extends Pick<SmsVerifyArgs, 'type' | 'onCodeEntered'> {
  store: SentCodeStore;
  /** Called before a code is used. If it resolves with false, the code stays valid. */
  confirm?: () => Promise<boolean>;
}

type NumberQuestion = Omit<CellphoneEntryArgs, 'onNumberEntered'>;

/** Asks for a phone number, sends a code to it, and then asks for the code. */
export async function askForSmsCode(texts: NumberQuestion, question: CodeQuestion): Promise<void> {
  await openCellphoneEntry({
    ...texts,
    onNumberEntered: (cellphone) => openCodePage(question, cellphone),
  });
}

/** Opens the code page again after the phone has closed it. */
export const askForSentCode = (question: CodeQuestion, sent: SentCode): Promise<void> =>
  openCodePage(question, sent.cellphone, sent);

async function openCodePage(
  { type, store, confirm, onCodeEntered }: CodeQuestion,
  cellphone: string,
  sent?: SentCode,
): Promise<void> {
  let sentAt = sent?.sentAt ?? new Date();
  await openSmsVerify({
    cellphone,
    countryCode: '+86',
    type,
    sent,
    onCodeSent: (challengeToken) => {
      sentAt = new Date();
      void store.keep({ cellphone, challengeToken, sentAt });
    },
    onCodeEntered: async (challengeToken, verifyCode) => {
      if (confirm && !(await confirm())) return undefined;
      // A code can be used only once: forget it first, in case the app is killed meanwhile.
      await store.forget();
      const answer = await onCodeEntered(challengeToken, verifyCode);
      if (answer === 'refused') await store.keep({ cellphone, challengeToken, sentAt });
      return answer;
    },
  });
  await store.forget();
}
