import { peltraClient } from '#/data/clients';
import { BlockUserType } from '#/proto/gen/peltra/profile_pb';
import { tellChange } from '#/services/changes';

/** One person has nothing more to do with another. */
export const blockType = BlockUserType.USER_BAN_USER;

export async function changeBlock(id: string, shouldBlock: boolean): Promise<void> {
  const request = { id, blockType };
  if (shouldBlock) await peltraClient().callBlockUser(request);
  else await peltraClient().callUnblockUser(request);
  tellChange('person', id);
}

export async function isBlocked(id: string): Promise<boolean> {
  const { blocks } = await peltraClient().callIsBlock({ id, reverse: false });
  return blocks.some((block) => block.blockType === blockType);
}
