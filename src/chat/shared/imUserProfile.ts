import { create, fromBinary } from '@bufbuild/protobuf';
import { base64Decode } from '@bufbuild/protobuf/wire';
import type { ChatClient } from '#/platform/chat/chatClient';
import type { ChatUser } from '#/platform/chat/chatTypes';
import { UserExtendAttrSchema } from '#/proto/gen/im_pb';
import { type UserBaseProfile, UserBaseProfileSchema } from '#/proto/gen/peltra/person_pb';
import { ImService } from '#/services/imService';
import { getService } from '#/services/locator';
import { unwrapChatResult } from './chatAnswers';

/** What the signed-in person has seen of others; the next one begins with nothing. */
let seen = { ownerId: '', people: new Map<string, Promise<UserBaseProfile>>() };

/**
 * Who somebody in a chat is in the app: their `id` is empty when the chat service doesn't know it.
 * Asked once; rejected when nobody answers, and the next call tries again.
 */
export async function loadImUserProfile(imId: string): Promise<UserBaseProfile> {
  const client = await getService(ImService).openChat();
  if (seen.ownerId !== client.userId) seen = { ownerId: client.userId, people: new Map() };
  const { people } = seen;
  const known = people.get(imId);
  if (known) return known;
  const asked = fetchImUserProfile(client, imId);
  people.set(imId, asked);
  asked.catch(() => people.delete(imId));
  return asked;
}

async function fetchImUserProfile(client: ChatClient, imId: string): Promise<UserBaseProfile> {
  const users = unwrapChatResult(await client.getUsersInfo([imId]));
  const user = users?.find(({ userId }) => userId === imId);
  return create(UserBaseProfileSchema, {
    id: readPersonId(user),
    imId,
    nickname: user?.nickname,
    avatarUrl: user?.faceUrl,
    gender: user?.gender,
  });
}

function readPersonId(user: ChatUser | undefined): string {
  try {
    return fromBinary(UserExtendAttrSchema, base64Decode(user?.xattr ?? '')).userId;
  } catch (error) {
    console.debug('a chat user without an id in the app:', error);
    return '';
  }
}
