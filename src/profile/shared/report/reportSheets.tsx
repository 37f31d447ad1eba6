/*
 * Builds the bottom sheets for reporting: one that offers sharing or reporting, and two that ask
 * for the reason. Both reason sheets use `useReport`, which holds the selected reason and sends it
 * with the `ReportTarget` that the caller passed in. From the share sheet, `report` opens a reason
 * sheet and answers its own sheet only after that one is done.
 */
import { useState } from 'react';
import { wrapAsViewState } from '#/data/viewState';
import { useLeavePage } from '#/navigation/pageHooks';
import { PillButton } from '#/widgets/controls/PillButton';
import { useBusyAction } from '#/widgets/controls/useBusyAction';
import { useAnswer } from '#/widgets/dialog/useAnswer';
import { showTitledBottomSheet } from '#/widgets/sheet/bottomSheet';
import { pushSheet, Sheet } from '#/widgets/sheet/Sheet';
import { awaitViewStateWithToast } from '#/widgets/toast/awaitViewStateWithToast';
import { buildSuccessToastOptions } from '#/widgets/toast/successToast';
import { showToastWithOptions } from '#/widgets/toast/toasts';
import { ReportReasonList } from './ReportReasonList';
import styles from './report.module.css';
import { type ReportReason, type ReportTarget, submitReport } from './reportReasons';

/** Offers to share something or to report its author. */
export function showShareReportSheet(
  target: ReportTarget,
  onShare: () => unknown,
): Promise<unknown> {
  return pushSheet(<ShareReportSheet target={target} onShare={onShare} />);
}

function ShareReportSheet({ target, onShare }: { target: ReportTarget; onShare: () => unknown }) {
  // The sheets here answer without a value, so a caller can't tell from the result what was
  // chosen.
  const answer = useAnswer<never>();
  const leavePage = useLeavePage();

  function share() {
    // Answers first, so that this sheet is already done when `onShare` opens something of its own.
    answer();
    onShare();
  }

  async function report() {
    // The result is ignored: once the promise of the reason sheet resolves, this sheet is answered
    // too, whether or not a report was sent.
    await showReportSheet(target);
    answer();
  }

  return (
    <Sheet name="分享或举报">
      <div className={styles.options}>
        <button type="button" onClick={share}>
          分享
        </button>
        <button type="button" className={styles.report} onClick={report}>
          举报
        </button>
        <button type="button" className={styles.cancel} onClick={leavePage}>
          取消
        </button>
      </div>
    </Sheet>
  );
}

export function showReportSheet(target: ReportTarget): Promise<unknown> {
  return showTitledBottomSheet('举报TA', 464, <ReportSheet target={target} />);
}

function ReportSheet({ target }: { target: ReportTarget }) {
  const { reason, setReason, send } = useReport(target);
  const leavePage = useLeavePage();
  return (
    <div className={styles.sheet}>
      <ReportReasonList selected={reason} onSelect={setReason} />
      <div className={styles.buttons}>
        <PillButton className={styles.button} tone="plain" onClick={leavePage}>
          再想想
        </PillButton>
        <PillButton className={styles.button} disabled={!reason} onClick={send}>
          确定
        </PillButton>
      </div>
    </div>
  );
}

/** Asks for the reason to report a person in a chat. */
export function showChatReportSheet(userId: string): Promise<unknown> {
  // The empty `value` only marks the report as one about a chat; the person is named by `userId`.
  const target: ReportTarget = { userId, subject: { case: 'chat', value: {} } };
  return showTitledBottomSheet('选择举报原因', 464, <ChatReportSheet target={target} />);
}

function ChatReportSheet({ target }: { target: ReportTarget }) {
  const { reason, setReason, send } = useReport(target);
  return (
    <div className={styles.sheet}>
      <ReportReasonList selected={reason} onSelect={setReason} />
      <div className={styles.submit}>
        <PillButton size="medium" tone="dark" disabled={!reason} onClick={send}>
          提交
        </PillButton>
      </div>
    </div>
  );
}

/** After a failure the sheet stays open and keeps the selected reason. */
function useReport(target: ReportTarget) {
  const answer = useAnswer<never>();
  const [reason, setReason] = useState<ReportReason>();

  const [send] = useBusyAction(async () => {
    // The send buttons are disabled without a reason. The check also narrows `reason` for
    // `submitReport`.
    if (!reason) return;
    // The success toast and `answer` belong in the callback: placed after the `await`, they would
    // also run when the report failed, and the selected reason would be lost with the sheet.
    await awaitViewStateWithToast(wrapAsViewState(submitReport(target, reason)), () => {
      showToastWithOptions(buildSuccessToastOptions('举报成功', '感谢你发挥了人民群众的力量'));
      answer();
    });
  });

  return { reason, setReason, send };
}
