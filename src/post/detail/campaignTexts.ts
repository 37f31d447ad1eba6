import type { Campaign } from '#/proto/gen/peltra/campaign_pb';
import { DateDisplayFormat, formatDateWithPattern, readTime } from '#/widgets/format/dateTime';
import { readFen } from '#/widgets/format/price';
import type { CampaignGroup } from './postDetailData';

/** On a campaign's page Sunday is "周天". */
const nameWeekday = (time: Date) => `周${'天一二三四五六'[time.getDay()]}`;

/** "周六 05.18 09:05" */
export const formatDeadline = (time: Date) =>
  `${nameWeekday(time)} ${formatDateWithPattern(time, DateDisplayFormat.medium2)}`;

/** "05.18 周六 09:00-16:30"; the second day is named when it is another one. */
export function formatCampaignTimeRange({
  startTime,
  endTime,
}: Pick<Campaign, 'startTime' | 'endTime'>): string {
  const start = readTime(startTime);
  return start ? formatTimeRange(start, readTime(endTime)) : '';
}

export function formatTimeRange(start: Date, end?: Date): string {
  if (!end) return formatDayAndTime(start);
  return start.toDateString() === end.toDateString()
    ? `${formatDayAndTime(start)}-${formatDateWithPattern(end, DateDisplayFormat.hourOnly)}`
    : `${formatDayAndTime(start)} - ${formatDayAndTime(end)}`;
}

function formatDayAndTime(time: Date): string {
  const [day, clock] = formatDateWithPattern(time, DateDisplayFormat.medium2).split(' ');
  return `${day} ${nameWeekday(time)} ${clock}`;
}

/** In fen. */
export interface CampaignPriceRange {
  min: number;
  max: number;
}

/** Over all groups; a campaign whose groups are over has none to name. */
export function readPriceRange(groups: readonly CampaignGroup[]): CampaignPriceRange | undefined {
  if (groups.length === 0) return undefined;
  const prices = groups.map(({ campaignInfo }) => readFen(campaignInfo.price));
  return { min: Math.min(...prices), max: Math.max(...prices) };
}
