import { decodeChatProfile, encodeChatProfile } from '#/data/stores/chatRecords';
import { deleteBox, readEntry, writeEntry } from '#/platform/storage/entryStore';
import type { UserBaseProfile } from '#/proto/gen/peltra/person_pb';

/** Caches the people that a user chats with, in a box for each user. */
const boxOf = (ownerId: string) => `ov_repo_${ownerId}`;

export const keepChatPerson = (ownerId: string, person: UserBaseProfile): Promise<void> =>
  writeEntry(boxOf(ownerId), person.imId, encodeChatProfile(person));

export async function readChatPerson(
  ownerId: string,
  imId: string,
): Promise<UserBaseProfile | undefined> {
  const bytes = await readEntry(boxOf(ownerId), imId);
  return bytes && decodeChatProfile(bytes);
}

export const forgetChatPeople = (ownerId: string): Promise<void> => deleteBox(boxOf(ownerId));
