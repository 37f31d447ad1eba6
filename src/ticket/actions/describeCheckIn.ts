import type { Timestamp } from '@bufbuild/protobuf/wkt';
import { DateDisplayFormat, formatDateWithPattern, readTime } from '#/widgets/format/dateTime';

const question = '确认使用后交易成功，钱款会打入商家账户，请消费后确认～';

interface CheckIn {
  startTime: Timestamp | undefined;
  /** True if the insurance isn't claimed yet: nobody can claim it for a used ticket. */
  isInsuranceClaimable: boolean;
}

/** The question before a ticket is used. Before the day of the start, it warns: using it then is a mistake. */
export function describeCheckIn({ startTime, isInsuranceClaimable }: CheckIn, now: Date): string {
  const text = isInsuranceClaimable ? `还没有领取保障，验票后就不能领取了。${question}` : question;
  const start = readTime(startTime);
  if (!start || start <= now || start.toDateString() === now.toDateString()) return text;
  const day = formatDateWithPattern(start, DateDisplayFormat.medium3);
  return `活动${day}才开始，验票后就不能退票了。${text}`;
}
