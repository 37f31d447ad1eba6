/*
 * Reads and changes people's profiles, photos, tags and coach details. `describePerson` builds
 * what others may see, and `describeSelf` adds the private fields for the person alone. Updates
 * don't modify `call.person`: they store a new object with `put`. The avatar is kept in step with
 * the first photo, and new pictures have to pass `findOwnUpload` before they are stored.
 */
import type { MessageInitShape } from '@bufbuild/protobuf';
import { ClubStuffRole } from '#/proto/gen/club_stuff_role_pb';
import { PeltraService } from '#/proto/gen/peltra/peltra_pb';
import { type UserBaseProfileSchema, UserStatus, UserType } from '#/proto/gen/peltra/person_pb';
import { Op } from '#/proto/gen/peltra/profile_pb';
import { ApiError, type Call } from '../call.ts';
import { imIdOf } from '../chat/sides.ts';
import { implement } from '../rpc.ts';
import { notifyProfileChange } from '../rules/chat.ts';
import { describeFollows } from '../rules/follows.ts';
import { isMerchant } from '../rules/merchants.ts';
import type { Picture } from '../world/campaigns.ts';
import type { Club } from '../world/clubs.ts';
import { commonTags, type Person } from '../world/people.ts';

const maxPhotos = 20;

/** The public part of a person's profile. */
export function describePerson(
  person: Person,
  call: Call,
): MessageInitShape<typeof UserBaseProfileSchema> {
  // Returns early, so that a deactivated account shows a fixed name and none of its former
  // details.
  if (person.deactivated) {
    return { id: person.id, nickname: '已注销用户', status: UserStatus.DEACTIVATED };
  }
  const club = findOwnClub(person, call);
  return {
    id: person.id,
    status: UserStatus.ACTIVE,
    gender: person.gender,
    nickname: person.nickname,
    avatarUrl: call.link(person.avatar),
    hasCellphone: true,
    sign: person.sign,
    imId: imIdOf(person.id),
    userType: club ? UserType.CLUB : UserType.NORMAL,
    clubId: club?.id,
    clubInfo: club && { clubId: club.id, name: club.name, avatarUrl: call.link(club.logo) },
  };
}

/** With what only the person may see. The app promises this for weight and height. */
export function describeSelf(person: Person, call: Call) {
  const { birthday, weightGram, heightCentimeter } = person;
  // `describePerson` returns a new object each time, so adding the private fields to it doesn't
  // touch the stored person.
  return Object.assign(describePerson(person, call), { birthday, weightGram, heightCentimeter });
}

/**
 * Staff in other roles don't count: a person appears as a club only when they are its boss.
 * Without such an entry the result is undefined, and the profile is a normal one.
 */
function findOwnClub({ id }: Person, { database }: Call): Club | undefined {
  const isBoss = ClubStuffRole.BOSS;
  const staff = database.clubStaff.find(({ personId, role }) => personId === id && role === isBoss);
  return staff && database.clubs.get(staff.clubId);
}

export const profileMethods = implement(PeltraService, {
  getProfileV2({ id }, call) {
    const person = id ? call.database.people.get(id) : call.person;
    if (!person) throw new ApiError(404, 'USER_NOT_FOUND', '没有找到这个用户');
    // Compares ids, so callers who send their own id get the same private view as with an empty
    // one. The phone number is empty for others and masked even for oneself: 12345678901 becomes
    // `123****8901`.
    const isSelf = person.id === call.person.id;
    return {
      base: (isSelf ? describeSelf : describePerson)(person, call),
      isMerchant: isMerchant(call.database, person.id, Date.now()),
      maskedCellphone: isSelf ? person.cellphone.replace(/^(\d{3})\d{4}/, '$1****') : '',
      imgList: describePhotos(person, call),
      tags: person.tags,
      ...describeFollows(person, call),
      professionInfo: person.coach && {
        name: person.coach.name,
        label: person.coach.label,
        headshotUrl: call.link(person.coach.headshot),
      },
      praisedCount: person.praisedCount,
    };
  },

  updateProfile(request, call) {
    const { person } = call;
    const nickname = request.nickname.trim();
    // Spreading counts code points, so an emoji that takes two UTF-16 units counts as one
    // character.
    if ([...nickname].length > 50) throw new ApiError(400, 'NICKNAME_TOO_LONG', '昵称最多 50 个字');
    const { birthday, avatarObjectId } = request;
    const newAvatar = avatarObjectId ? [findOwnUpload(avatarObjectId, call)] : [];
    // A new avatar takes the place of the first photo: a, b, c with the new x becomes x, b, c.
    // Without one, `slice(0)` keeps all photos.
    const photos = [...newAvatar, ...person.photos.slice(newAvatar.length)];
    // With `||`, an empty text or a zero in the request means that the old value stays. The
    // signature differs: `nullableSign` is checked with `??`, so an empty string there clears it,
    // while the plain `sign` can't.
    const updated = call.database.people.put({
      ...person,
      nickname: nickname || person.nickname,
      gender: request.gender || person.gender,
      birthday: birthday
        ? { year: birthday.year, month: birthday.month, day: birthday.day }
        : person.birthday,
      avatar: newAvatar[0]?.path ?? person.avatar,
      photos,
      sign: request.nullableSign ?? (request.sign || person.sign),
      weightGram: request.weightGram || person.weightGram,
      heightCentimeter: request.heightCentimeter || person.heightCentimeter,
    });
    // Passes on just the id, so the new profile has to be in the database by now.
    notifyProfileChange(call.database, person.id);
    return { base: describeSelf(updated, call) };
  },

  updateProfileImages({ imgIds }, call) {
    const { person } = call;
    if (imgIds.length > maxPhotos) {
      throw new ApiError(400, 'TOO_MANY_PHOTOS', `最多可以有 ${maxPhotos} 张照片`);
    }
    // The ids give the complete new list in its new order, and photos not named are dropped.
    // Photos the person already has are accepted as they are; others must be uploads of the
    // caller.
    const photos = imgIds.map(
      (id) => person.photos.find((photo) => photo.id === id) ?? findOwnUpload(id, call),
    );
    const [avatar] = photos;
    // An empty list is refused before anything is stored, since the first photo provides the
    // avatar.
    if (!avatar) throw new ApiError(400, 'AVATAR_MISSING', '请至少保留一张照片作为头像');
    const updated = call.database.people.put({ ...person, photos, avatar: avatar.path });
    notifyProfileChange(call.database, person.id);
    return { imgList: describePhotos(updated, call) };
  },

  updateProfessionInfo({ info }, call) {
    const { person } = call;
    // Details can be changed but not created here: a person without a `coach` entry is refused.
    // Below, an empty field keeps its old value.
    if (!person.coach) throw new ApiError(403, 'NOT_A_COACH', '你还不是俱乐部的教练');
    const headshotId = info?.headshotObjectId;
    call.database.people.put({
      ...person,
      coach: {
        name: info?.name || person.coach.name,
        label: info?.label || person.coach.label,
        headshot: headshotId ? findOwnUpload(headshotId, call).path : person.coach.headshot,
      },
    });
    return {};
  },

  listAvailableTags: () => ({ tags: commonTags }),

  postUserTag({ tags, op }, call) {
    const { person } = call;
    const others = person.tags.filter((tag) => !tags.includes(tag));
    // Any operation other than `UNTAG` adds. The set removes duplicates and keeps the old order:
    // a, b plus b, c gives a, b, c.
    const userTags = op === Op.UNTAG ? others : [...new Set([...person.tags, ...tags])];
    call.database.people.put({ ...person, tags: userTags });
    return { userTags };
  },
});

/**
 * Not every photo needs an upload record; one without it is reported as `image/webp`.
 */
function describePhotos({ photos }: Person, call: Call) {
  return photos.map(({ id, path }) => ({
    id,
    contentType: call.database.uploads.get(id)?.contentType ?? 'image/webp',
    url: call.link(path),
  }));
}

/** Throws unless the caller has uploaded the picture. */
export function findOwnUpload(objectId: string, call: Call): Picture {
  const upload = call.database.uploads.get(objectId);
  // An unknown id, an unfinished upload and somebody else's picture all lead to the same error.
  if (!upload?.isStored || upload.ownerId !== call.person.id) {
    throw new ApiError(400, 'OBJECT_NOT_FOUND', '图片还没有上传成功，请重新上传');
  }
  const { id, width, height } = upload;
  return { id, path: `/objects/${id}`, width, height };
}
