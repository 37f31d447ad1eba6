import { useState } from 'react';
import type { GetProfileV2Response } from '#/proto/gen/peltra/profile_pb';
import { getService } from '#/services/locator';
import { UserProfileStore } from '#/services/userProfileStore';
import { PillButton } from '#/widgets/controls/PillButton';
import { computeFollowState } from './followState';
import { follow, unfollow } from './follows';

interface FollowButtonProps {
  /** The profile from the backend. The button keeps later changes itself. */
  profile: GetProfileV2Response;
  className?: string;
}

/** Renders nothing on the own profile. */
export function FollowButton({ profile, className }: FollowButtonProps) {
  const [shown, setShown] = useState({ profile, following: profile.following });
  if (shown.profile !== profile) setShown({ profile, following: profile.following });
  const { base } = profile;
  const { following } = shown;
  const ownId = getService(UserProfileStore).getCurrentUserProfile()?.id;
  const state = computeFollowState({ base, following }, ownId);
  if (state === 'none' || !base) return null;

  async function toggle(id: string) {
    const isFollowed = await (following ? unfollow(id) : follow(id));
    // The profile may have been refreshed meanwhile.
    setShown((latest) => ({ ...latest, following: isFollowed }));
  }

  return (
    <PillButton
      // A new button for the next action: the second tap of a double tap must not ask whether to unfollow.
      key={String(following)}
      size="small"
      tone={following ? 'plain' : 'accent'}
      className={className}
      onClick={() => toggle(base.id)}
    >
      {following ? '已关注' : '关注'}
    </PillButton>
  );
}
