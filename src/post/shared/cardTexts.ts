/*
 * Turns campaign and club data into the short texts and the stage on a card. The functions don't
 * read the clock: the caller passes the present time where it matters. Missing data gives an empty
 * text, not a placeholder.
 */
import { timestampDate } from '@bufbuild/protobuf/wkt';
import { type Campaign, CampaignStatus } from '#/proto/gen/peltra/campaign_pb';
import type { ClubStatisticsResponse } from '#/proto/gen/peltra/club_pb';
import { DateDisplayFormat, formatDateWithPattern, readTime } from '#/widgets/format/dateTime';

/** Rounds down: 523 is "500+". */
function formatCountTag(count: number): string {
  if (count < 1) return '';
  if (count < 100) return '<100';
  if (count >= 10_000) return '9999+';
  // The place value of the first digit: 4321 has four digits, so the unit is 1000 and the result
  // is "4000+".
  const unit = 10 ** (String(Math.floor(count)).length - 1);
  return `${Math.floor(count / unit) * unit}+`;
}

/** The larger number of the two: participants or praises. */
export function describeClubStatistics({
  clubParticipantCount,
  praiseCount,
}: Pick<ClubStatisticsResponse, 'clubParticipantCount' | 'praiseCount'>): string {
  // Without this check two zeros would leave a "#" and a word without a number. Equal numbers
  // count as participants.
  if (clubParticipantCount <= 0 && praiseCount <= 0) return '';
  return clubParticipantCount >= praiseCount
    ? `#${formatCountTag(clubParticipantCount)}玩过`
    : `#${formatCountTag(praiseCount)}夸过`;
}

export type CampaignStage = 'joining' | 'ongoing' | 'over';

type StageFields = Pick<Campaign, 'status' | 'finish' | 'startTime' | 'endTime'>;

export function campaignStageAt(
  { status, finish, startTime, endTime }: StageFields,
  now: Date,
): CampaignStage {
  // A start in the future decides before the status is read. `finish` skips this step, so such a
  // campaign can be "ongoing" before its start.
  if (!finish && startTime && timestampDate(startTime) > now) return 'joining';
  // A missing end, or one equal to `now`, counts as over.
  const isUnderWay = endTime && timestampDate(endTime) > now && status === CampaignStatus.ONGOING;
  return isUnderWay ? 'ongoing' : 'over';
}

/** "周六8.15 09:00-16:30". The end has a date only if it is on another day. */
export function formatCardTime({
  startTime,
  endTime,
}: Pick<Campaign, 'startTime' | 'endTime'>): string {
  const start = readTime(startTime);
  const end = readTime(endTime);
  if (!start) return '';
  const from = formatDateWithPattern(start, DateDisplayFormat.weekMonthHourAbbr);
  if (!end) return from;
  const isSameDay = start.toDateString() === end.toDateString();
  const format = isSameDay ? DateDisplayFormat.hourOnly : DateDisplayFormat.weekMonthHourAbbr;
  return `${from}-${formatDateWithPattern(end, format)}`;
}
