import {
  type CellphoneEntryArgs,
  openCellphoneEntry,
  openSmsVerify,
  type SmsVerifyArgs,
} from '../routes';

type Question = Omit<CellphoneEntryArgs, 'onNumberEntered'> &
  Pick<SmsVerifyArgs, 'type' | 'onCodeEntered'>;

/** Asks for a number, and then for the code that was sent to it. */
export async function askForSmsCode({ type, onCodeEntered, ...texts }: Question): Promise<void> {
  await openCellphoneEntry({
    ...texts,
    onNumberEntered: async (cellphone) => {
      await openSmsVerify({ cellphone, countryCode: '+86', type, onCodeEntered });
    },
  });
}
