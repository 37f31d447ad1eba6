/*
 * Tests insurance from identity documents to policies: which documents are accepted, who may use
 * them, and when a ticket becomes insured. Each test logs in by phone number and gets an object of
 * short calls bound to that session. A policy ties one identity to one participant of a campaign,
 * so the tests mix identities and tickets of different people and follow the policy number through
 * changes.
 */
import type { MessageInitShape } from '@bufbuild/protobuf';
import { expect, test } from 'vitest';
import type { AddIdentityInfoRequestSchema } from '#/proto/gen/peltra/identity_pb';
import { PeltraService } from '#/proto/gen/peltra/peltra_pb';
import { GenderOfPeltra } from '#/proto/gen/peltra/person_pb';
import { clientOf, logIn } from './testClient.ts';
import { provideSandbox } from './testSandbox.ts';

const sandbox = provideSandbox();

async function enterAs(cellphone: string) {
  const { sessionId } = await logIn(sandbox.url, cellphone);
  const peltra = clientOf(sandbox.url, PeltraService, sessionId);
  return {
    peltra,
    list: async () => (await peltra.callListIdentityInfos()).identityInfos,
    add: (choice: MessageInitShape<typeof AddIdentityInfoRequestSchema>['choice']) =>
      peltra.callAddIdentityInfo({ choice }),
    apply: (identityId: string, participantId: string) =>
      peltra.callApplyInsurance({ identityId, participantId }),
    // Returns the first item for the campaign, or undefined when the person has no ticket there.
    findTicket: async (campaignId: string) => {
      const request = { campaignIds: [campaignId] };
      return (await peltra.callListParticipantStatus(request)).items[0];
    },
    query: (policyNo = '') => peltra.callQueryInsuranceInfo({ policyNo }),
  };
}

test('accepts only valid documents, and stores each one once', async () => {
  const { add, list } = await enterAs('13800000003');
  const idCard = (idCardNo: string, name = '苏禾') =>
    add({ case: 'idCard', value: { name, idCardNo } });
  const passport = { name: 'Su He', passportNo: 'e12345678', gender: GenderOfPeltra.GENDER_FEMALE };

  // The last digit is a checksum. The weighted sum of the first 17 digits is 206, which leaves 8
  // when divided by 11, and 8 stands for the check digit 4. So the number ending in 3 is refused
  // and the one ending in 4 passes.
  await expect(idCard('330106199003070013')).rejects.toMatchObject({ code: 'BAD_ID_CARD' });
  // A name of nothing but spaces counts as missing.
  await expect(idCard('330106199003070014', ' ')).rejects.toMatchObject({ code: 'NAME_MISSING' });
  // This passport has no birthday. An ID card carries it in digits 7 to 14, but a passport number
  // says nothing about age, so the field is required.
  await expect(add({ case: 'passport', value: passport })).rejects.toMatchObject({ status: 400 });
  // The checksum is right here (203 leaves 5, which stands for 7), so the birth year 1949 is the
  // reason for the refusal.
  await expect(idCard('330106194903070017')).rejects.toMatchObject({ code: 'AGE_NOT_INSURABLE' });
  const elder = { ...passport, birthday: { year: 1949, month: 3, day: 7 } };
  await expect(add({ case: 'passport', value: elder })).rejects.toMatchObject({
    code: 'AGE_NOT_INSURABLE',
  });
  await idCard('330106199003070014');
  // The same number with another name replaces the stored name instead of adding a second card, as
  // the list below shows.
  await idCard('330106199003070014', '苏小禾');
  const birthday = { year: 1990, month: 3, day: 7 };
  await add({ case: 'passport', value: { ...passport, birthday } });
  // Numbers come back masked, with three characters in front and four at the end. The passport's
  // small "e" has become a capital.
  expect((await list()).map(({ name, cardNo }) => [name, cardNo])).toEqual([
    ['苏小禾', '330****0014'],
    ['Su He', 'E12****5678'],
  ]);
});

test('insures the holder of a ticket, and nobody else changes or reads the policy', async () => {
  const owner = await enterAs('13800000002');
  const stranger = await enterAs('13800000004');
  const [identity] = await owner.list();
  const { participantId = '' } = (await owner.findTicket('insurance-1')) ?? {};
  const id = identity?.id ?? '';

  // The answer is 404 and not 403, so it doesn't reveal that the identity exists.
  await expect(stranger.apply(id, participantId)).rejects.toMatchObject({ status: 404 });
  const deletion = { identityId: id };
  await expect(stranger.peltra.callDeleteIdentityInfo(deletion)).rejects.toMatchObject({
    status: 404,
  });
  const { participantId: othersId = '' } = (await stranger.findTicket('insurance-1')) ?? {};
  // The reverse case: the identity is the caller's own, but the ticket is someone else's.
  await expect(owner.apply(id, othersId)).rejects.toMatchObject({ status: 404 });

  await owner.apply(id, participantId);
  // A ticket holds one policy at a time; a second application fails and doesn't replace the first.
  await expect(owner.apply(id, participantId)).rejects.toMatchObject({ code: 'INSURED_ALREADY' });
  const first = (await owner.findTicket('insurance-1'))?.insuranceInfo?.policyNo;
  const policy = await owner.query(first);
  expect(policy.name).toBe('林小满');
  await expect(stranger.query(first)).rejects.toMatchObject({ status: 404 });
  const file = await fetch(policy.insuranceInfo?.epolicyAddress ?? '');
  expect(file.headers.get('Content-Type')).toBe('application/pdf');

  // Another person takes over the ticket. That issues a policy with a new number, and the old
  // number can no longer be queried, even by the owner.
  const value = { name: '方小舟', idCardNo: '330106199003070014' };
  const change = { participantId, choice: { case: 'idCard' as const, value } };
  await owner.peltra.callUpdateIdentityInfo(change);
  const second = (await owner.findTicket('insurance-1'))?.insuranceInfo?.policyNo;
  // The answer may have been lost, so the person taps again.
  await owner.peltra.callUpdateIdentityInfo(change);
  // Repeating the same change must keep the number and not issue a third policy.
  expect((await owner.findTicket('insurance-1'))?.insuranceInfo?.policyNo).toBe(second);
  expect((await owner.query(second)).name).toBe('方小舟');
  await expect(owner.query(first)).rejects.toMatchObject({ status: 404 });
});

test('insures the people whom the buyer has named, once their tickets are paid', async () => {
  const { peltra, add, query } = await enterAs('19900000007');
  const value = { name: '方小舟', idCardNo: '330106199003070014' };
  const { identityId } = await add({ case: 'idCard', value });
  const purchase = { campaignId: 'insurance-1', ticket: { count: 2 } };
  const { orderId } = await peltra.callJoinCampaign(purchase);
  // The buyer added only the first identity. The second id is accepted by the call but leads to no
  // policy, so one of the two tickets stays uninsured.
  const naming = { orderId, identityInfoIds: [identityId, 'identity-u1002-1'] };
  await peltra.callBindIdentityInfoIdsToOrder(naming);
  const listPolicies = async () => {
    const request = { campaignIds: ['insurance-1'] };
    const { items } = await peltra.callListParticipantStatus(request);
    return items.map(({ insuranceInfo }) => insuranceInfo?.policyNo);
  };
  // Naming people insures nobody yet: both tickets exist, without policies.
  expect(await listPolicies()).toEqual([undefined, undefined]);

  const body = JSON.stringify({ orderId });
  // Paying the order is what issues the policies; the request carries the order id and no session.
  await fetch(`${sandbox.url}/pages/payment`, { method: 'POST', body });
  const [first, second] = await listPolicies();
  expect((await query(first)).name).toBe('方小舟');
  expect(second).toBeUndefined();
});
