import { timestampDate } from '@bufbuild/protobuf/wkt';
import type { Campaign } from '#/proto/gen/peltra/campaign_pb';
import { DateDisplayFormat, formatDateWithPattern } from '#/widgets/format/dateTime';
import { padTwoDigits } from '#/widgets/format/numbers';
import { readFen } from '#/widgets/format/price';
import type { CampaignGroup } from './postDetailData';

const weekdays = ['周天', '周一', '周二', '周三', '周四', '周五', '周六'];

/** "05.18 周六 09:00-16:30"; the second day is named when it is another one. */
export function formatCampaignTimeRange({
  startTime,
  endTime,
}: Pick<Campaign, 'startTime' | 'endTime'>): string {
  if (!startTime) return '';
  const start = timestampDate(startTime);
  if (!endTime) return formatDayAndTime(start);
  const end = timestampDate(endTime);
  return start.toDateString() === end.toDateString()
    ? `${formatDayAndTime(start)}-${formatDateWithPattern(end, DateDisplayFormat.hourOnly)}`
    : `${formatDayAndTime(start)} - ${formatDayAndTime(end)}`;
}

function formatDayAndTime(time: Date): string {
  const day = `${padTwoDigits(time.getMonth() + 1)}.${padTwoDigits(time.getDate())}`;
  const clock = formatDateWithPattern(time, DateDisplayFormat.hourOnly);
  return `${day} ${weekdays[time.getDay()]} ${clock}`;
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
