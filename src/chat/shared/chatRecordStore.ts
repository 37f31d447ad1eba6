import { decodeChatProfile, encodeChatProfile } from '#/data/stores/chatRecords';
import { deleteBox, readEntry, writeEntry } from '#/platform/storage/entryStore';
import type { UserBaseProfile } from '#/proto/gen/peltra/person_pb';

/** Whom somebody chats with, for times without a network. Each person has a box of their own. */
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
