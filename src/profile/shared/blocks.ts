import { peltraClient } from '#/data/clients';
import { onceOnlyTimeoutMs } from '#/data/postRpc';
import { BlockUserType } from '#/proto/gen/peltra/profile_pb';
import { tellChange } from '#/services/changes';

/** One person blocks another one. */
export const blockType = BlockUserType.USER_BAN_USER;

/** After a failure, checks the state first: the answer may have been lost after a success. */
export async function changeBlock(id: string, shouldBlock: boolean): Promise<void> {
  const request = { id, blockType };
  const options = { timeoutMs: onceOnlyTimeoutMs };
  try {
    if (shouldBlock) await peltraClient().callBlockUser(request, options);
    else await peltraClient().callUnblockUser(request, options);
  } catch (error) {
    if ((await isBlocked(id)) !== shouldBlock) throw error;
  } finally {
    tellChange('person', id);
  }
}

export async function isBlocked(id: string): Promise<boolean> {
  const { blocks } = await peltraClient().callIsBlock({ id, reverse: false });
  return blocks.some((block) => block.blockType === blockType);
}
