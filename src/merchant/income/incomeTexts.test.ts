import { create } from '@bufbuild/protobuf';
import { expect, it } from 'vitest';
import { OperateStatsByCampaignResponse_ItemSchema } from '#/proto/gen/peltra/merchant_pb';
import { listCampaignIncomeRows } from './incomeTexts';

it('counts nobody as absent who has left for a part of the price', () => {
  const itemOf = (refund: string) =>
    create(OperateStatsByCampaignResponse_ItemSchema, { summary: { refund: { value: refund } } });
  const read = (...refunds: string[]) =>
    listCampaignIncomeRows([itemOf('0.00')], refunds.map(itemOf)).map((row) =>
      row.kind === 'heading' ? row.count : row.kind,
    );
  expect(read('0.00', '30.00')).toEqual(['present', 'left', 1, 'absent']);
  expect(read('30.00')).toEqual(['present', 'left']);
});
