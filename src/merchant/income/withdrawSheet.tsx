/*
 * Lets the user set an amount, see the card it goes to and withdraw it. The state is in the
 * earnings model and in its models for the totals and the account, which the sheet reads and whose
 * methods it calls. An edited amount goes through a text sheet to `chooseAmount`, and the button
 * then withdraws what the model holds.
 */
import { useId } from 'react';
import { PillButton } from '#/widgets/controls/PillButton';
import { useAnswer } from '#/widgets/dialog/useAnswer';
import { useUnsavedGuard } from '#/widgets/dialog/useUnsavedGuard';
import { FormRow } from '#/widgets/row/FormRow';
import { pushSheet, Sheet } from '#/widgets/sheet/Sheet';
import { SheetCloseButton, SheetHeader } from '#/widgets/sheet/SheetHeader';
import { showTextInputSheet } from '#/widgets/sheet/textInputSheet';
import { useViewModel } from '#/widgets/viewModel/hooks';
import type { EarningsViewModel } from './EarningsViewModel';
import styles from './withdrawSheet.module.css';

/** Closes when the money is paid. */
export const openWithdrawSheet = (model: EarningsViewModel) =>
  pushSheet(<WithdrawSheet model={model} />);

function WithdrawSheet({ model }: { model: EarningsViewModel }) {
  const titleId = useId();
  const close = useAnswer<never>();
  const { amount, isWithdrawing, unanswered } = useViewModel(model);
  const { state: totalsState } = useViewModel(model.totals).viewState;
  useUnsavedGuard(false, isWithdrawing);

  async function withdraw() {
    // Any other result leaves the sheet open, with the amount and the button's new label in view.
    if (await model.withdraw()) close();
  }

  // A new withdrawal has to wait for the totals. With one still unanswered, the button offers to
  // check the balance instead, and works even if the totals haven't loaded, or a failed load would
  // block the check.
  return (
    <Sheet titleId={titleId}>
      <SheetHeader title="立即提现" titleId={titleId} trailing={<SheetCloseButton />} />
      <FormRow
        title="提现金额"
        value={<span className={styles.amount}>{amount || '--'}</span>}
        onClick={() => editWithdrawAmount(model)}
        isWaiting={isWithdrawing || totalsState !== 'success'}
      />
      <BankCardRow account={model.account} />
      <div className={styles.action}>
        <PillButton
          // A new button for each amount, and after a check: a second tap must not withdraw what nobody has read.
          key={`${amount} ${unanswered !== undefined}`}
          tone="dark"
          onClick={withdraw}
          disabled={isWithdrawing || (totalsState !== 'success' && !unanswered)}
        >
          {isWithdrawing ? '正在提现...' : unanswered ? '核对余额' : '立即提现'}
        </PillButton>
      </div>
    </Sheet>
  );
}

function BankCardRow({ account }: { account: EarningsViewModel['account'] }) {
  const { viewState, reloadViewState } = useViewModel(account);
  const { state, data } = viewState;
  // After a failure the whole row becomes the retry button. Until the account has loaded, the row
  // just has no value.
  if (state === 'failed') {
    return (
      <FormRow title="到账银行卡" hint="读取失败，点击重试" onClick={() => reloadViewState()} />
    );
  }
  return <FormRow title="到账银行卡" value={data?.merchantInfo?.bankNo} />;
}

const editWithdrawAmount = (model: EarningsViewModel) =>
  showTextInputSheet('设置提现金额', {
    saveText: '完成',
    keyboardType: 'decimal',
    initialValue: model.amount,
    canBeEmpty: true,
    // A blank text closes the matter without a call, so the model keeps its earlier amount.
    // Otherwise the trimmed text goes to the model, whose answer becomes the result of saving.
    save: async (text) => !text.trim() || model.chooseAmount(text.trim()),
  });
