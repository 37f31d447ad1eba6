import { create, fromBinary } from '@bufbuild/protobuf';
import { base64Decode } from '@bufbuild/protobuf/wire';
import type { ChatClient } from '#/platform/chat/chatClient';
import type { ChatUser } from '#/platform/chat/chatTypes';
import { UserExtendAttrSchema } from '#/proto/gen/im_pb';
import { type UserBaseProfile, UserBaseProfileSchema } from '#/proto/gen/peltra/person_pb';
import { ImService } from '#/services/imService';
import { getService } from '#/services/locator';
import { unwrapChatResult } from './chatAnswers';
import { keepChatPerson, readChatPerson } from './chatRecordStore';

/** People that the logged-in user has seen. Cleared when the user changes. */
let seen = { ownerId: '', people: new Map<string, Promise<UserBaseProfile>>() };

/**
 * Maps a chat account to a profile of the app. `id` is empty when the chat service doesn't know the profile. Cached in
 * memory. Without a network, returns the last stored profile and asks again at the next call; rejects when there is
 * none.
 */
export async function loadImUserProfile(imId: string): Promise<UserBaseProfile> {
  const client = await getService(ImService).openChat();
  if (seen.ownerId !== client.userId) seen = { ownerId: client.userId, people: new Map() };
  const { ownerId, people } = seen;
  const known = people.get(imId);
  if (known) return known;
  const asked = fetchImUserProfile(client, imId).then(
    (person) => {
      if (client.userId === ownerId) void keepChatPerson(ownerId, person);
      return person;
    },
    async (error) => {
      people.delete(imId);
      const remembered = await readChatPerson(ownerId, imId);
      if (!remembered) throw error;
      return remembered;
    },
  );
  people.set(imId, asked);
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
