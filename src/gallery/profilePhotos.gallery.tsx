/*
 * Shows an initially empty profile photo row, but only once the sandbox login hook returns a
 * truthy value.
 */
import { ProfilePhotoRow } from '#/profile/photos/ProfilePhotoRow';
import { useSandboxLogin } from './sandboxSession';

function Photos() {
  return useSandboxLogin() && <ProfilePhotoRow images={[]} />;
}

export const examples = {
  'ProfilePhotoRow, kept by the sandbox': <Photos />,
};
