import { padTwoDigits } from '#/widgets/format/numbers';

/** "03月05". Empty without a time. */
export const formatRecordDate = (time: Date | undefined): string =>
  time?.getTime() ? `${padTwoDigits(time.getMonth() + 1)}月${padTwoDigits(time.getDate())}` : '';

/** The text beside the avatars of the other participants. */
export function describeCompany({
  content,
  participantsCount,
}: {
  content: string;
  participantsCount: number;
}): string {
  if (!content || participantsCount < 2) return content;
  return `和${participantsCount - 1}人一起玩`;
}
