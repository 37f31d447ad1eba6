import type { MessageInitShape } from '@bufbuild/protobuf';
import { peltraClient } from '#/data/clients';
import { onceOnlyTimeoutMs } from '#/data/postRpc';
import { type CreateReportRequestSchema, ReportType } from '#/proto/gen/peltra/profile_pb';

/** In the order of the list. The backend has no own types for harassment and for the last reason. */
export const reportReasons = [
  { label: '违法欺诈', type: ReportType.FRAUD },
  { label: '骚扰', type: ReportType.VULGAR },
  { label: '泄漏隐私', type: ReportType.PRIVACY },
  { label: '辱骂诽谤', type: ReportType.INSULTING },
  { label: '色情低俗', type: ReportType.VULGAR },
  { label: '其他不适内容', type: ReportType.UNSPECIFIED },
] as const;

export type ReportReason = (typeof reportReasons)[number];

export interface ReportTarget {
  userId: string;
  /** The reported post, chat or profile. */
  subject?: MessageInitShape<typeof CreateReportRequestSchema>['choice'];
}

export function submitReport({ userId, subject }: ReportTarget, { type, label }: ReportReason) {
  return peltraClient().callCreateReport(
    { type, content: label, targetUserId: userId, choice: subject },
    { timeoutMs: onceOnlyTimeoutMs },
  );
}
