/*
 * Tests the JSON text in which messages are stored, an object with field numbers as keys. The
 * first group writes messages, compares the exact text and reads it back, then gives the reader
 * looser text that it must accept and broken text that it must refuse. The second group starts
 * from binary messages and checks that values unknown to the schema survive the way through the
 * text.
 */
import {
  create,
  type DescMessage,
  fromBinary,
  type MessageInitShape,
  toBinary,
} from '@bufbuild/protobuf';
import { describe, expect, it } from 'vitest';
import { messageFromProtoJson, messageToProtoJson } from './fieldNumberJson';
import { CloseCampaignResponseSchema } from './gen/peltra/campaign_editing_pb';
import { CampaignSchema, type InsurancePlanCode, PostSchema } from './gen/peltra/campaign_pb';
import { UpdateClubInfoRequestSchema } from './gen/peltra/club_pb';
import { ListStuffClubsRequestSchema, StuffClubSchema } from './gen/peltra/club_stuff_pb';
import { PayOrderResponseSchema } from './gen/peltra/order_pb';
import { GenderOfPeltra, UserBaseProfileSchema } from './gen/peltra/person_pb';
import {
  CreateUploadSignatureResponseSchema,
  GetScreenShotResponseSchema,
} from './gen/peltra/upload_pb';
import { RecordSchema } from './gen/together_pb';
import { DateSchema } from './gen/types_pb';

function row<Schema extends DescMessage>(
  what: string,
  schema: Schema,
  init: MessageInitShape<Schema>,
  json: object,
) {
  // `create` has already checked `init` against its own schema; the cast then lets rows with
  // different schemas share one table.
  return { what, schema: schema as DescMessage, message: create(schema, init), json };
}

describe('stored messages', () => {
  // Some values need a special form. 9007199254740993 is 2^53 + 1, which a JSON number would round
  // to 9007199254740992, so 64-bit integers are texts. NaN and the infinities are texts because
  // JSON has no such numbers. A wrapped false is `{}`: the key 7 says that it is set, and the
  // default inside is left out. A map is a list of entries with the key under 1 and the value
  // under 2.
  it.each([
    row('an untouched message', UserBaseProfileSchema, {}, {}),
    row('texts', UserBaseProfileSchema, { nickname: '小满', id: 'u1' }, { 1: 'u1', 4: '小满' }),
    row(
      'fields set to their default',
      UserBaseProfileSchema,
      { id: '', gender: GenderOfPeltra.GENDER_UNSPECIFIED, hasCellphone: false, weightGram: 0 },
      { 1: '', 3: 0, 7: false, 16: 0 },
    ),
    row(
      '64-bit integers beyond the exact range of a number',
      PayOrderResponseSchema,
      { orderId: '9007199254740993', payId: '-1' },
      { 1: '9007199254740993', 2: '-1' },
    ),
    row(
      'a timestamp',
      PostSchema,
      { createTime: { seconds: 1_700_000_000n } },
      { 2: { 1: '1700000000' } },
    ),
    row('a wrapped false', UpdateClubInfoRequestSchema, { joinClubNeedVerify: false }, { 7: {} }),
    row(
      'whole and broken floats',
      RecordSchema,
      { elevationMeter: 3, speedMetersPerSecond: 0.5 },
      { 3: 3, 4: 0.5 },
    ),
    row('no number at all', RecordSchema, { elevationMeter: Number.NaN }, { 3: 'NaN' }),
    row('an endless number', RecordSchema, { elevationMeter: -Infinity }, { 3: '-Infinity' }),
    row('bytes', GetScreenShotResponseSchema, { pic: new Uint8Array([251, 255]) }, { 1: '+/8=' }),
    row(
      'lists, in field order',
      PostSchema,
      { title: 't', tagIds: [3, 150], images: [{ id: 'o' }] },
      { 5: [{ 1: 'o' }], 12: [3, 150], 13: 't' },
    ),
    row('a list of enums', ListStuffClubsRequestSchema, { roles: [1, 10] }, { 2: [1, 10] }),
    row(
      'a map',
      CreateUploadSignatureResponseSchema,
      { headers: { 'x-a': '1' } },
      { 6: [{ 1: 'x-a', 2: '1' }] },
    ),
    row(
      'an empty chosen member',
      CreateUploadSignatureResponseSchema,
      { choice: { case: 'preSigned', value: {} } },
      { 4: {} },
    ),
  ])('keeps $what', ({ schema, message, json }) => {
    const text = messageToProtoJson(schema, message);
    // `JSON.stringify` writes integer keys in ascending order, so the expected text is in field
    // order however the row is written.
    expect(text).toBe(JSON.stringify(json));
    const read = messageFromProtoJson(schema, text);
    expect(read).toEqual(message);
    // `toEqual` ignores undefined properties, so the bytes are compared as well. A refused text
    // leaves `read` undefined and fails here too.
    expect(read && toBinary(schema, read)).toEqual(toBinary(schema, message));
  });

  // The writer doesn't produce these forms, but the reader must understand them. Unknown keys such
  // as 99 or `name` must not stop it from reading field 1.
  it.each([
    ['numbers as text', DateSchema, '{"1":"2024","2":5}', { year: 2024, month: 5 }],
    ['truth as text and number', UserBaseProfileSchema, '{"7":"true"}', { hasCellphone: true }],
    ['truth as a number', UserBaseProfileSchema, '{"7":0}', { hasCellphone: false }],
    ['64-bit integers as numbers', PayOrderResponseSchema, '{"1":5}', { orderId: '5' }],
    ['fields of a newer app', UserBaseProfileSchema, '{"1":"u1","99":{},"name":1}', { id: 'u1' }],
    ['enum values of a newer app', StuffClubSchema, '{"1":"c1","5":2}', { clubId: 'c1' }],
    [
      'a wrapped value',
      UpdateClubInfoRequestSchema,
      '{"7":{"1":true}}',
      { joinClubNeedVerify: true },
    ],
  ])('also reads %s', (_, schema: DescMessage, text, init) => {
    expect(messageFromProtoJson(schema, text)).toEqual(create(schema, init));
  });

  // One bad field makes the whole message absent, not just that field. 2147483648 is one more than
  // the largest signed 32-bit integer.
  it.each([
    ['nothing', ''],
    ['cut text', '{"1":"u'],
    ['a list', '[]'],
    ['null', 'null'],
    ['an object for a text', '{"1":{}}'],
    ['words for a number', '{"16":"heavy"}'],
    ['a number out of range', '{"16":2147483648}'],
    ['a text for a list', '{"14":"icon"}'],
    ['a text for a message', '{"13":"club"}'],
  ])('treats %s as absent', (_, text) => {
    // The reader must return undefined here; an exception would fail the test as well.
    expect(messageFromProtoJson(UserBaseProfileSchema, text)).toBeUndefined();
  });
});

describe('messages on the wire', () => {
  it('keep fields that are set to their default, and unknown enum numbers', () => {
    const bytes = new Uint8Array([0x0a, 0x00, 0x28, 0x02]); // club_id "", role 2
    const club = fromBinary(StuffClubSchema, bytes);
    // The enum has no number 2, so the role reads as 0. Writing the message must still give back
    // the 2, or saving it would lose the role.
    expect(club.role).toBe(0);
    expect(toBinary(StuffClubSchema, club)).toEqual(bytes);
    // The same must hold after a detour through the stored text.
    const stored = messageFromProtoJson(StuffClubSchema, messageToProtoJson(StuffClubSchema, club));
    expect(stored && toBinary(StuffClubSchema, stored)).toEqual(bytes);
  });

  it('keep everything in the store, also for a newer app that knows more of their fields', () => {
    // Holds an enum number without a name and an empty group, which must keep its place in the
    // list.
    const campaign = create(CampaignSchema, {
      title: '云栖夜爬',
      insurancePlanCode: 99 as InsurancePlanCode,
      clubMemberGroups: [{ name: '老队员' }, {}],
    });
    // This message has no fields.
    const older = fromBinary(CloseCampaignResponseSchema, toBinary(CampaignSchema, campaign));
    // The first text is written from known fields. The second comes from a schema that knows none
    // of them, so everything in it was carried along as unknown fields.
    for (const text of [
      messageToProtoJson(CampaignSchema, campaign),
      messageToProtoJson(CloseCampaignResponseSchema, older),
    ]) {
      // Reading either text with the full schema must restore the whole campaign.
      expect(messageFromProtoJson(CampaignSchema, text)).toEqual(campaign);
    }
  });
});
