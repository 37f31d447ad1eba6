/*
 * Turns profiles and campaigns into bytes for the chat, and back. A profile is written value by
 * value, a campaign as one JSON text behind its tag. Both decoders start with `openRecord`, which
 * checks the tag before any value is read. Nothing in the bytes names a field, so encoder and
 * decoder must agree on the order and kind of all values.
 */
import { create } from '@bufbuild/protobuf';
import { messageFromProtoJson, messageToProtoJson } from '#/proto/fieldNumberJson';
import {
  type GetCampaignResponse,
  GetCampaignResponseSchema,
} from '#/proto/gen/peltra/campaign_reading_pb';
import {
  GenderOfPeltra,
  type UserBaseProfile,
  UserBaseProfileSchema,
  UserStatus,
} from '#/proto/gen/peltra/person_pb';
import { ValueReader, ValueWriter } from './valueBytes';

/** The chat's cache of people and campaigns. A record is a type byte and its values, which have no tags. */
const profileTag = 83;
const campaignTag = 84;

export function encodeChatProfile(profile: UserBaseProfile): Uint8Array<ArrayBuffer> {
  const { id, imId, nickname, avatarUrl, contactQrCodeUrl, sign, birthday } = profile;
  const writer = new ValueWriter();
  writer.writeByte(profileTag);
  for (const text of [id, imId, nickname, avatarUrl, contactQrCodeUrl, sign]) {
    writer.writeText(text);
  }
  writer.writeNumber(profile.status);
  // Three numbers are written even without a birthday, since the decoder reads three in any case.
  // An absent birthday therefore comes back as zeros, not as undefined.
  for (const part of [birthday?.year, birthday?.month, birthday?.day])
    writer.writeNumber(part ?? 0);
  writer.writeNumber(profile.gender);
  writer.writeFlag(profile.hasCellphone);
  return writer.toBytes();
}

/**
 * The properties are evaluated from top to bottom and each one moves the reader on, so moving a
 * line changes which value it gets.
 */
export function decodeChatProfile(bytes: Uint8Array): UserBaseProfile {
  const reader = openRecord(bytes, profileTag);
  // The fields are stored in this order.
  return create(UserBaseProfileSchema, {
    id: reader.readText(),
    imId: reader.readText(),
    nickname: reader.readText(),
    avatarUrl: reader.readText(),
    contactQrCodeUrl: reader.readText(),
    sign: reader.readText(),
    status: knownOr(UserStatus, reader.readNumber(), UserStatus.UNSPECIFIED),
    birthday: {
      year: reader.readNumber(),
      month: reader.readNumber(),
      day: reader.readNumber(),
    },
    gender: knownOr(GenderOfPeltra, reader.readNumber(), GenderOfPeltra.GENDER_UNSPECIFIED),
    hasCellphone: reader.readByte() !== 0,
  });
}

export function encodeChatCampaign(campaign: GetCampaignResponse): Uint8Array<ArrayBuffer> {
  const writer = new ValueWriter();
  writer.writeByte(campaignTag);
  writer.writeText(messageToProtoJson(GetCampaignResponseSchema, campaign));
  return writer.toBytes();
}

/** Undefined when the stored text can't be read. */
export function decodeChatCampaign(bytes: Uint8Array): GetCampaignResponse | undefined {
  // A wrong tag or missing bytes still throw here.
  const text = openRecord(bytes, campaignTag).readText();
  return messageFromProtoJson(GetCampaignResponseSchema, text);
}

/**
 * Uses up the tag, so the reader that is returned stands at the first value.
 */
function openRecord(bytes: Uint8Array, tag: number): ValueReader {
  const reader = new ValueReader(bytes);
  if (reader.readByte() !== tag) throw new TypeError('a record of another kind');
  return reader;
}

function knownOr<Value extends number>(
  members: Record<string, string | number>,
  number: number,
  fallback: Value,
): Value {
  // A number enum of TypeScript also has its numbers as keys. An unknown 99 isn't among them and
  // gives the fallback.
  return number in members ? (number as Value) : fallback;
}
