/*
 * Decides which follow state a profile gives for the viewer; a missing id or the viewer's own id
 * means `none`.
 */
import { type UserBaseProfile, UserStatus } from '#/proto/gen/peltra/person_pb';
import type { GetProfileV2Response } from '#/proto/gen/peltra/profile_pb';

/** `none`: the person can't be followed. */
export type FollowState = 'none' | 'follow' | 'followed';

export function computeFollowState(
  {
    base,
    following,
  }: Pick<GetProfileV2Response, 'following'> & {
    base?: Pick<UserBaseProfile, 'id' | 'status'> | undefined;
  },
  ownId: string | undefined,
): FollowState {
  if (!base?.id || base.id === ownId) return 'none';
  // Comes before the status check, so someone followed who is deactivated still gives `followed`.
  if (following) return 'followed';
  return base.status === UserStatus.DEACTIVATED ? 'none' : 'follow';
}
