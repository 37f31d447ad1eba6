/*
 * Checks how the time of a campaign is shortened, and how participants are sorted into rows.
 */
import { create } from '@bufbuild/protobuf';
import { timestampFromDate } from '@bufbuild/protobuf/wkt';
import { expect, it } from 'vitest';
import { CampaignSchema } from '#/proto/gen/peltra/campaign_pb';
import { OperateStatsByCampaignResponse_ItemSchema } from '#/proto/gen/peltra/merchant_pb';
import { formatCampaignTime, listCampaignIncomeRows } from './incomeTexts';

/**
 * Month 4 is May. The dates are built in local time, in which `toDateString` also compares the
 * days, so the cases hold in any time zone.
 */
const at = (day: number, hour: number) => timestampFromDate(new Date(2026, 4, day, hour));

it.each([
  [{ startTime: at(9, 8), endTime: at(9, 17) }, '05.09 08:00-17:00'],
  [{ startTime: at(9, 8), endTime: at(10, 17) }, '05.09 08:00-05.10 17:00'],
  [{ startTime: at(9, 8) }, '05.09 08:00'],
])('shows the time of a campaign', (times, text) => {
  expect(formatCampaignTime(create(CampaignSchema, times))).toBe(text);
});

it('counts nobody as absent who has left for a part of the price', () => {
  const itemOf = (refund: string) =>
    create(OperateStatsByCampaignResponse_ItemSchema, { summary: { refund: { value: refund } } });
  // Reduces each row to its kind, and the heading to its count, so that one array shows both the
  // order and the number of absentees.
  const read = (...refunds: string[]) =>
    listCampaignIncomeRows([itemOf('0.00')], refunds.map(itemOf)).map((row) =>
      row.kind === 'heading' ? row.count : row.kind,
    );
  // The refund of 30.00 comes second but is listed before the heading, and isn't counted in it.
  expect(read('0.00', '30.00')).toEqual(['present', 'left', 1, 'absent']);
  expect(read('30.00')).toEqual(['present', 'left']);
});
