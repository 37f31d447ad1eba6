/*
 * Asks for an optional reason in a text dialog and leaves the removal itself to the callback in
 * its arguments.
 */
import type { PageProps } from '#/navigation/routeDef';
import { TextInputDialog } from '#/widgets/dialog/textInputDialog';
import type { ConfirmWithContentArgs } from '../routes';

/**
 * Feeds both the hint and the limit, so the two agree.
 */
const maxReasonLength = 40;

export default function ConfirmWithContentPage({ args }: PageProps<ConfirmWithContentArgs>) {
  return (
    <TextInputDialog
      title="确定将TA移出活动?"
      message="TA付过的钱会全额退还哦～"
      hint={`填写移出理由可以让用户知道如何满足报名要求（${maxReasonLength}字，选填）`}
      maxLength={maxReasonLength}
      save={args.remove}
    />
  );
}
