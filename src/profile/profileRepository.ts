import { clone, create, type MessageInitShape } from '@bufbuild/protobuf';
import { peltraClient } from '#/data/clients';
import { onceOnlyTimeoutMs } from '#/data/postRpc';
import { getProfileConfig } from '#/data/stores/configDatabase';
import { type ViewState, wrapAsViewState } from '#/data/viewState';
import { messageFromProtoJson, messageToProtoJson } from '#/proto/fieldNumberJson';
import type { UpdateProfessionInfoSchema } from '#/proto/gen/peltra/club_stuff_pb';
import { type ObjectInfo, ObjectInfoSchema } from '#/proto/gen/peltra/common_pb';
import { type UserBaseProfile, UserBaseProfileSchema } from '#/proto/gen/peltra/person_pb';
import {
  type GetProfileV2Response,
  GetProfileV2ResponseSchema,
  type Op,
  type UpdateProfileRequestSchema,
  type UpdateProfileResponse,
} from '#/proto/gen/peltra/profile_pb';
import { tellChange } from '#/services/changes';
import { getService } from '#/services/locator';
import { AppSession } from '#/services/session';
import { UserProfileStore } from '#/services/userProfileStore';

const changeOptions = { timeoutMs: onceOnlyTimeoutMs };

/** Loads the user's own profile and caches it on the phone. */
export async function fetchOwnProfile(): Promise<GetProfileV2Response> {
  const { token } = getService(AppSession);
  // Without an id, the backend returns the profile of the user.
  const profile = await peltraClient().callGetProfileV2();
  const { base, isMerchant, followingCount, followerCount, praisedCount, tags, imgList } = profile;
  const details = {
    isMerchant,
    followingCount,
    followerCount,
    praisedCount,
    tagsJson: JSON.stringify(tags),
    imgListJson: JSON.stringify(
      imgList.map((photo) => messageToProtoJson(ObjectInfoSchema, photo)),
    ),
  };
  if (base) await keepProfile(base, token, details);
  return profile;
}

export function fetchProfile(id: string): Promise<GetProfileV2Response> {
  return peltraClient().callGetProfileV2({ id });
}

/** Whether the full profile is cached. The log-in returns only a part of it. */
export const isOwnProfileKept = (): boolean => getProfileConfig().imgListJson !== '';

/** The cached profile. Without a fetch it has only the fields from the log-in. */
export function readOwnProfile(): GetProfileV2Response {
  const base = getService(UserProfileStore).getCurrentUserProfile() ?? {};
  const { isMerchant, followingCount, followerCount, praisedCount, tagsJson, imgListJson } =
    getProfileConfig();
  const tags = JSON.parse(tagsJson || '[]');
  const photos: string[] = JSON.parse(imgListJson || '[]');
  const imgList = photos.flatMap((photo) => messageFromProtoJson(ObjectInfoSchema, photo) ?? []);
  const counts = { followingCount, followerCount, praisedCount };
  const profile = { base, isMerchant, ...counts, tags, imgList };
  return create(GetProfileV2ResponseSchema, profile);
}

/** Fields that aren't set stay unchanged. */
export type ProfileChanges = MessageInitShape<typeof UpdateProfileRequestSchema>;

/** Saves the changes and caches the answer. */
export function updateProfile(changes: ProfileChanges): Promise<ViewState<UpdateProfileResponse>> {
  const { token } = getService(AppSession);

  return wrapAsViewState(
    peltraClient()
      .callUpdateProfile(changes, changeOptions)
      .then(async (response) => {
        if (response.base) await keepProfile(response.base, token);
        return response;
      })
      .finally(tellOwnChange),
  );
}

/** Takes the ids of all photos in their new order, the avatar first. Returns the stored photos. */
export async function updateProfileImages(imgIds: string[]): Promise<ObjectInfo[]> {
  const { token } = getService(AppSession);
  const { imgList } = await peltraClient()
    .callUpdateProfileImages({ imgIds }, changeOptions)
    .finally(tellOwnChange);
  const profile = getService(UserProfileStore).getCurrentUserProfile();
  if (profile && imgList[0]) {
    const changed = clone(UserBaseProfileSchema, profile);
    changed.avatarUrl = imgList[0].url;
    await keepProfile(changed, token);
  }
  return imgList;
}

/** Changes the public information about a coach. Fields that aren't set stay unchanged. */
export async function updateProfessionInfo(
  info: MessageInitShape<typeof UpdateProfessionInfoSchema>,
): Promise<void> {
  await peltraClient().callUpdateProfessionInfo({ info }, changeOptions).finally(tellOwnChange);
}

export async function postUserTags(tags: string[], op: Op): Promise<void> {
  await peltraClient().callPostUserTag({ tags, op }, changeOptions).finally(tellOwnChange);
}

function tellOwnChange(): void {
  const profile = getService(UserProfileStore).getCurrentUserProfile();
  if (profile) tellChange('person', profile.id);
}

/** Ignores an answer that comes after a log-out: it is about another user. */
async function keepProfile(
  profile: UserBaseProfile,
  token: string,
  details: Partial<ReturnType<typeof getProfileConfig>> = {},
): Promise<void> {
  if (getService(AppSession).token !== token) return;
  Object.assign(getProfileConfig(), details);
  await getService(UserProfileStore).setCurrentUserProfile(profile);
}
