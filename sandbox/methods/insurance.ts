/*
 * Keeps the identity documents that people enter and issues insurance policies from them. A
 * document passes through readDocument, which normalises and checks it, and then storeIdentity,
 * which saves it for its owner. Policies are made by issuePolicy, which applyInsurance and
 * updateIdentityInfo reach on request, and insureNamed reaches for paid orders whose buyers named
 * people beforehand. A policy holds its own copy of the name and card number, so a later edit or
 * removal of the identity leaves it as it was. Replies show card numbers masked.
 */
import { randomBytes, randomInt } from 'node:crypto';
import {
  type Birthday,
  insurableAgeNotice,
  isInsurable,
  readBirthday,
} from '#/payment/shared/insurableAge';
import { InsurancePlanCode } from '#/proto/gen/peltra/campaign_pb';
import {
  type AddIdentityInfoRequest,
  IdentityType,
  InsurancePlatform,
} from '#/proto/gen/peltra/identity_pb';
import { PeltraService } from '#/proto/gen/peltra/peltra_pb';
import { GenderOfPeltra } from '#/proto/gen/peltra/person_pb';
import { TicketInfo_State } from '#/proto/gen/peltra/ticket_pb';
import { ApiError, type Call } from '../call.ts';
import { implement } from '../rpc.ts';
import { hasBegun } from '../rules/campaigns.ts';
import { insure, nameInsured } from '../rules/orders.ts';
import type { Identity, Policy } from '../world/identities.ts';
import type { WorldDatabase } from '../world/index.ts';
import { type Order, OrderStatus } from '../world/orders.ts';
import { findCampaign, findPost } from './campaignState.ts';

/** Shows just enough digits to tell two people apart. */
const maskCardNo = (cardNo: string) => cardNo.replace(/^(.{3}).*(.{4})$/, '$1****$2');

function issuePolicy(
  database: WorldDatabase,
  participant: { participationId: string; personId: string },
  { name, cardNo, cardType }: Identity,
  now: number,
): Policy {
  // The last four digits, 1000 to 9999, make a clash between policies of the same millisecond
  // unlikely. The number is also the key of the stored policy, and insure gets the same one, so
  // the participation and the policy can be matched later.
  const policyNo = `PA${now}${randomInt(1000, 10_000)}`;
  insure(database, { ...participant, policyNo }, now);
  return database.policies.put({
    id: policyNo,
    participationId: participant.participationId,
    insured: { name, cardNo, cardType },
    fileKey: randomBytes(16).toString('hex'),
    issuedAt: now,
  });
}

/** Insures the people whom buyers have named, once their place is certain. */
export function insureNamed(database: WorldDatabase, now: number): void {
  const { orders, tickets, campaigns, posts, identities } = database;
  const isSure = ({ status, isWaiting }: Order) => status === OrderStatus.Paid && !isWaiting;
  for (const order of orders.filter((one) => isSure(one) && Boolean(one.identityIds?.length))) {
    const { id: orderId, buyerId, campaignId, identityIds = [] } = order;
    // Hands over an empty list before the checks below, so that this also happens for orders that
    // get no policy. The filter above passes over orders without names, which keeps a later run
    // from insuring the same people twice.
    nameInsured(database, { orderId, buyerId, identityIds: [] });
    const campaign = campaigns.get(campaignId);
    const post = posts.get(campaign?.postId ?? '');
    const isInsurable = campaign?.insurancePlan !== InsurancePlanCode.WITH_OUT;
    // A missing campaign passes the plan test, because undefined differs from WITH_OUT. The test
    // for the post has to stop such an order.
    if (!post || !isInsurable || hasBegun(post, now)) continue;
    const held = tickets.filter(
      (ticket) =>
        ticket.orderId === orderId &&
        ticket.holderId === buyerId &&
        ticket.state === TicketInfo_State.RECEIVED,
    );
    // Pairs tickets and identities by position: the first held ticket gets the first id. With
    // three tickets and two ids, the third ticket finds no identity and stays uninsured. Tickets
    // that the buyer has passed on aren't in the list, so they use up no id.
    for (const [index, { participationId }] of held.entries()) {
      const identity = identities.get(identityIds[index] ?? '');
      // Skips an identity that was deleted after the order named it, and one that belongs to
      // somebody else, without stopping the rest.
      if (identity?.ownerId !== buyerId) continue;
      issuePolicy(database, { participationId, personId: buyerId }, identity, now);
    }
  }
}

function findOwnIdentity(id: string, { database, person }: Call): Identity {
  const identity = database.identities.get(id);
  // A missing identity and another person's give the same error, so the reply doesn't reveal that
  // the id exists.
  if (identity?.ownerId !== person.id) {
    throw new ApiError(404, 'IDENTITY_NOT_FOUND', '没有找到这份身份信息');
  }
  return identity;
}

/** A document is stored once. Its newest name replaces the old one. */
function storeIdentity(choice: AddIdentityInfoRequest['choice'], { database, person }: Call) {
  const { name, cardNo, cardType } = readDocument(choice);
  // The owner is part of the match, so two people can each keep the same document. Reusing the
  // known id makes put overwrite the entry, and orders that name this id stay valid.
  const known = database.identities.find(
    (identity) => identity.ownerId === person.id && identity.cardNo === cardNo,
  );
  const id = known?.id ?? `identity-${randomBytes(8).toString('hex')}`;
  return database.identities.put({ id, ownerId: person.id, name, cardNo, cardType });
}

function readDocument({ case: kind, value }: AddIdentityInfoRequest['choice']) {
  // The value is undefined when the request chose neither kind of document, which ends here too.
  if (!value?.name.trim()) throw new ApiError(400, 'NAME_MISSING', '请填写姓名');
  const name = value.name.trim();
  if (kind === 'idCard') {
    // Upper case turns a typed "x" into the "X" that the check expects. It also lets storeIdentity
    // recognise the same number typed differently.
    const cardNo = value.idCardNo.trim().toUpperCase();
    if (!isIdCardNo(cardNo)) throw new ApiError(400, 'BAD_ID_CARD', '身份证号不正确，请检查');
    checkAge(readBirthday(cardNo));
    return { name, cardNo, cardType: IdentityType.ID_CARD };
  }
  const cardNo = value.passportNo.trim().toUpperCase();
  if (!/^[A-Z0-9]{5,17}$/.test(cardNo)) {
    throw new ApiError(400, 'BAD_PASSPORT', '护照号不正确，请检查');
  }
  if (value.gender === GenderOfPeltra.GENDER_UNSPECIFIED || !value.birthday) {
    throw new ApiError(400, 'PASSPORT_INCOMPLETE', '请填写性别和生日');
  }
  checkAge(value.birthday);
  return { name, cardNo, cardType: IdentityType.PASSPORT };
}

function checkAge(birthday: Birthday | undefined): void {
  // An undefined birthday passes. The passport branch has already refused a missing one.
  if (birthday && !isInsurable(birthday, new Date())) {
    throw new ApiError(400, 'AGE_NOT_INSURABLE', insurableAgeNotice);
  }
}

/** Checks the last character, which is a checksum. */
function isIdCardNo(text: string): boolean {
  if (!/^\d{17}[\dX]$/.test(text)) return false;
  // The weights are powers of two modulo 11, from 7 for the first digit to 2 for the seventeenth.
  // Sixteen zeros and a 1 give the sum 2, and position 2 of the string below is "X", so
  // "00000000000000001X" is accepted.
  const sum = [...text.slice(0, 17)].reduce(
    (total, digit, index) => total + Number(digit) * (2 ** (17 - index) % 11),
    0,
  );
  return text.endsWith('10X98765432'.charAt(sum % 11));
}

export const insuranceMethods = implement(PeltraService, {
  listIdentityInfos(_, { database, person }) {
    const own = database.identities.filter(({ ownerId }) => ownerId === person.id);
    return {
      identityInfos: own.map(({ id, name, cardNo, cardType }) => ({
        id,
        name,
        cardNo: maskCardNo(cardNo),
        cardType,
      })),
    };
  },

  addIdentityInfo({ choice }, call) {
    return { identityId: storeIdentity(choice, call).id };
  },

  deleteIdentityInfo({ identityId }, call) {
    call.database.identities.remove(findOwnIdentity(identityId, call).id);
    return {};
  },

  applyInsurance({ identityId, participantId }, call) {
    const identity = findOwnIdentity(identityId, call);
    const { database, person } = call;
    // A second request is refused here, while updateIdentityInfo can replace a policy.
    if (database.participations.get(participantId)?.policyNo) {
      throw new ApiError(409, 'INSURED_ALREADY', '已经领取过保险了');
    }
    const participant = { participationId: participantId, personId: person.id };
    issuePolicy(database, participant, identity, Date.now());
    return {};
  },

  /** Issues a policy for the participant. It replaces an older one, unless that insures the same person. */
  updateIdentityInfo({ participantId, choice }, call) {
    const { database, person } = call;
    const identity = storeIdentity(choice, call);
    const { policyNo = '' } = database.participations.get(participantId) ?? {};
    const insured = database.policies.get(policyNo)?.insured;
    if (insured?.cardNo !== identity.cardNo || insured.name !== identity.name) {
      const participant = { participationId: participantId, personId: person.id };
      issuePolicy(database, participant, identity, Date.now());
    }
    return { identityId: identity.id };
  },

  queryInsuranceInfo({ policyNo }, call) {
    const { database, person } = call;
    const policy = database.policies.get(policyNo);
    const participation = database.participations.get(policy?.participationId ?? '');
    // The participation must still name this very policy, so a number that has been replaced is
    // answered like an unknown one.
    if (!policy || participation?.policyNo !== policyNo || participation.personId !== person.id) {
      throw new ApiError(404, 'POLICY_NOT_FOUND', '没有找到这份保单');
    }
    const post = findPost(findCampaign(participation.campaignId, call).postId, call);
    return {
      name: policy.insured.name,
      cardNo: maskCardNo(policy.insured.cardNo),
      insuranceInfo: {
        policyNo,
        epolicyAddress: call.link(`/static/policies/${policy.fileKey}.pdf`),
        startTime: new Date(post.startsAt).toISOString(),
        endTime: new Date(post.endsAt).toISOString(),
        insurancePlatform: InsurancePlatform.ZHONGAN,
      },
    };
  },

  getInsurancePlanOfCampaign({ campaignId }, call) {
    const { insurancePlan } = findCampaign(campaignId, call);
    if (insurancePlan === InsurancePlanCode.WITH_OUT) return {};
    const plan = call.link('/pictures/plan/accident.svg');
    return {
      picUrl: plan,
      picUrl20240427: plan,
      receivePicUrl: call.link('/pictures/claim/accident.svg'),
      insurancePlatform: InsurancePlatform.ZHONGAN,
    };
  },
});
