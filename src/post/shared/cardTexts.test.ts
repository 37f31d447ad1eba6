/*
 * Checks the club tag, the stage and the time text of a campaign card. `campaignFrom` builds the
 * campaigns from short August dates, which are read as local time.
 */
import { create } from '@bufbuild/protobuf';
import { timestampFromDate } from '@bufbuild/protobuf/wkt';
import { beforeEach, expect, it, vi } from 'vitest';
import { CampaignSchema, CampaignStatus } from '#/proto/gen/peltra/campaign_pb';
import { campaignStageAt, describeClubStatistics, formatCardTime } from './cardTexts';

// Two zeros give no text, not even the "#". In the last case 12,000 praises outnumber 50
// participants, so the praises are named and capped.
it.each([
  [0, 0, ''],
  [99, 0, '#<100玩过'],
  [100, 100, '#100+玩过'],
  [523, 12, '#500+玩过'],
  [999, 0, '#900+玩过'],
  [4321, 0, '#4000+玩过'],
  [50, 12_000, '#9999+夸过'],
])('sums up %i participants and %i praises', (clubParticipantCount, praiseCount, text) => {
  expect(describeClubStatistics({ clubParticipantCount, praiseCount })).toBe(text);
});

const at = (text: string) => new Date(`2026-08-${text}`);
const campaignFrom = (start: string, end: string, more = {}) =>
  create(CampaignSchema, {
    status: CampaignStatus.ONGOING,
    startTime: timestampFromDate(at(start)),
    endTime: timestampFromDate(at(end)),
    ...more,
  });

// The campaign lasts from 09:00 to 18:00 on the 15th. With `finish` it is no longer "joining" even
// a day before, and at exactly 18:00 it is already over.
it.each([
  ['14T12:00', {}, 'joining'],
  ['14T12:00', { finish: true }, 'ongoing'],
  ['15T12:00', {}, 'ongoing'],
  ['15T12:00', { status: CampaignStatus.BLOCKED }, 'over'],
  ['15T18:00', {}, 'over'],
])('on %s, with %o, a campaign is %s', (now, more, stage) => {
  const campaign = campaignFrom('15T09:00', '15T18:00', more);
  expect(campaignStageAt(campaign, at(now))).toBe(stage);
});

// Fixes the language, as the expected texts are Chinese. Vitest runs the returned function as
// cleanup after each test.
beforeEach(() => {
  vi.stubGlobal('navigator', { language: 'zh-CN' });
  return () => vi.unstubAllGlobals();
});

it.each([
  ['15T09:00', '15T18:30', '周六8.15 09:00-18:30'],
  ['14T20:00', '16T08:00', '周五8.14 20:00-周日8.16 08:00'],
])('writes the time from %s to %s', (start, end, text) => {
  expect(formatCardTime(campaignFrom(start, end))).toBe(text);
});

it('leaves out a time that no calendar knows', () => {
  // This is 10^18 milliseconds, far beyond the 8.64 * 10^15 that a Date can hold, so it becomes an
  // invalid Date.
  const never = { seconds: 10n ** 15n };
  expect(formatCardTime(create(CampaignSchema, { startTime: never }))).toBe('');
  expect(formatCardTime(create(CampaignSchema, { endTime: never }))).toBe('');
  const startTime = timestampFromDate(at('15T09:00'));
  const campaign = create(CampaignSchema, { startTime, endTime: never });
  expect(formatCardTime(campaign)).toBe('周六8.15 09:00');
});
