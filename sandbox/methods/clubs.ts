/*
 * Looks up clubs, describes them for the app and lets managers change them. The helpers are shared
 * with other method modules: `findClub` turns an unknown id into a 404, `actorFor` names who acts
 * for which club, and the describing functions turn stored paths into links. The professional
 * status and the member count are worked out on each call instead of being stored. `getClubInfo`
 * puts most of these helpers together into one answer.
 */
import { isFieldSet, type MessageInitShape } from '@bufbuild/protobuf';
import { ClubStuffRole } from '#/proto/gen/club_stuff_role_pb';
import { ClubMemberState } from '#/proto/gen/peltra/club_member_pb';
import { ClubType, Indicator_Type, UpdateClubInfoRequestSchema } from '#/proto/gen/peltra/club_pb';
import { PeltraService } from '#/proto/gen/peltra/peltra_pb';
import { type UserBaseProfileSchema, UserStatus, UserType } from '#/proto/gen/peltra/person_pb';
import { SubscriptionStatus } from '#/proto/gen/subscription_pb';
import { ApiError, type Call } from '../call.ts';
import { imIdOf } from '../chat/sides.ts';
import { implement } from '../rpc.ts';
import { isOver } from '../rules/campaigns.ts';
import { type Actor, checkManages, runsAnyClub, updateClub } from '../rules/clubs.ts';
import { tagIdOf } from '../world/activities.ts';
import { cities } from '../world/cities.ts';
import type { Brand, Club } from '../world/clubs.ts';
import { days } from '../world/time.ts';
import { findOwnUpload } from './profiles.ts';

/**
 * Never returns undefined, so callers can use the club without a check of their own.
 */
export function findClub(id: string, { database }: Call): Club {
  const club = database.clubs.get(id);
  if (!club) throw new ApiError(404, 'CLUB_NOT_FOUND', '没有找到这个俱乐部');
  return club;
}

/** Throws unless the caller manages the club. */
export const checkIsStaff = (clubId: string, call: Call): void =>
  checkManages(call.database, actorFor(call, clubId));

/** The caller acts for the named club, or for the one that the call names. */
export const actorFor = ({ clubId, person }: Call, named = clubId): Actor => ({
  clubId: named,
  actorId: person.id,
});

/**
 * Returns the first boss found, or undefined for a club without one. Callers need a fallback for
 * that case.
 */
export function findBossId({ id }: Club, { database }: Call): string | undefined {
  const isBoss = ClubStuffRole.BOSS;
  return database.clubStaff.find(({ clubId, role }) => clubId === id && role === isBoss)?.personId;
}

/** A club as an account that people can follow. */
export function describeClubAccount(
  club: Club,
  call: Call,
  id = club.id,
): MessageInitShape<typeof UserBaseProfileSchema> {
  // An entry of `cities` starts with the name and the code. An unknown code leaves the name
  // undefined, while the code itself is still sent.
  const cityName = cities.find(([, code]) => code === club.cityCode)?.[0];
  return {
    id,
    status: UserStatus.ACTIVE,
    nickname: club.name,
    avatarUrl: call.link(club.logo),
    sign: club.sign,
    // Messages to a club go to its founder.
    imId: imIdOf(findBossId(club, call) ?? club.id),
    userType: UserType.CLUB,
    clubId: club.id,
    clubInfo: {
      clubId: club.id,
      name: club.name,
      avatarUrl: call.link(club.logo),
      sign: club.sign,
      background: call.link(club.background),
      participantsCount: club.participantCount,
      division: { code: club.cityCode, name: cityName },
    },
  };
}

export const typeOf = ({ brand }: Club) => (brand ? ClubType.BRAND : ClubType.COMMON);

function describeBrand(club: Club, { color, logo, backgrounds, place }: Brand, call: Call) {
  const { name, address, latitude, longitude } = place;
  // The stored colours run from 0 to 255 and the answer needs 0 to 1, so 51 becomes 0.2. A club
  // without a skin gets no `searchSkinId`.
  return {
    logo: call.link(logo),
    listLogo: call.link(club.logo),
    backgrounds: backgrounds.map((path) => call.link(path)),
    themeColor: { red: color.red / 255, green: color.green / 255, blue: color.blue / 255 },
    searchSkinId: call.database.skins.find(({ clubId }) => clubId === club.id)?.id,
    poi: { id: `poi-${club.id}`, name, address, locationGcj02: { latitude, longitude } },
    togetherPlayerCount: club.participantCount,
  };
}

/**
 * Compares with the clock each time, so the status lapses by itself. At the exact end time the
 * club no longer counts as professional.
 */
export const isProfessional = (club: Club) => club.professionalUntil > Date.now();

export const statusOf = (club: Club) =>
  isProfessional(club) ? SubscriptionStatus.PROFESSIONAL : SubscriptionStatus.NONE;

/**
 * An empty list means no badge.
 */
export const describeIndicators = (club: Club, call: Call) =>
  isProfessional(club)
    ? [{ type: Indicator_Type.SUBSCRIPTION_CLUB_PRO, url: call.link('/pictures/badge/pro.svg') }]
    : [];

/**
 * Leaves out applicants and rejected people, whose records lie in the same collection.
 */
export function countMembers(club: Club, { database }: Call): number {
  const isMember = ClubMemberState.JOINED;
  return database.clubMembers.filter(
    ({ clubId, state }) => clubId === club.id && state === isMember,
  ).length;
}

/** Counts campaigns that aren't over. */
const countCampaigns = ({ id }: Club, { database }: Call): number =>
  database.posts.filter((post) => post.clubId === id && !isOver(post)).length;

export const clubMethods = implement(PeltraService, {
  getClubContact({ clubId }, call) {
    const { cellphone, weixinId } = findClub(clubId, call);
    return { cellphone, weixinId };
  },

  getClubInfo({ clubId }, call) {
    const club = findClub(clubId, call);
    const memberCount = countMembers(club, call);
    const bossId = findBossId(club, call);
    // Without a boss there is no lookup, and `boss` stays undefined. The spread below then adds no
    // gender, and the profile keeps the club's own id through the default parameter.
    const boss = bossId && call.database.people.get(bossId);
    // `joinYears` counts full spans of 365 days without leap days: a club founded 800 days ago
    // gets 2.
    return {
      // The profile has the id of the club's founder.
      profile: {
        ...describeClubAccount(club, call, bossId),
        ...(boss && { gender: boss.gender }),
      },
      clubId: club.id,
      background: call.link(club.background),
      campaignCount: club.campaignCount,
      participantsCount: club.participantCount,
      memberCount,
      unfinishedCampaignCount: countCampaigns(club, call),
      joinClubNeedVerify: club.joinNeedsApproval,
      subscriptionStatus: statusOf(club),
      indicators: describeIndicators(club, call),
      type: typeOf(club),
      brandInfo: club.brand && describeBrand(club, club.brand, call),
      cellphone: club.cellphone,
      weixinId: club.weixinId,
      statistics: {
        joinYears: Math.floor((Date.now() - club.foundedAt) / days(365)),
        topTagIds: club.themes.map(tagIdOf),
        campaignCount: club.campaignCount,
        participantsCount: club.participantCount,
        memberCount,
      },
      subscription: { nameRemainingModifications: 2 },
    };
  },

  /** Unset fields keep their value. */
  updateClubInfo(request, call) {
    // Fields tell in different ways that they are unset. `name` needs `isFieldSet`, an empty id or
    // city code means no change, and the others are undefined.
    const { name, logoId, backgroundId, division, nullableSign } = request;
    const { cellphone, weixinId, joinClubNeedVerify } = request;
    // Spreading a false or empty value adds no key, so `updateClub` receives only what should
    // change. Comparing with undefined lets an empty text clear the sign or a contact, and lets
    // `false` switch off approval. The uploads are looked up before `updateClub` runs, so a failed
    // lookup changes nothing.
    updateClub(call.database, actorFor(call), {
      ...(isFieldSet(request, UpdateClubInfoRequestSchema.field.name) && { name: name.trim() }),
      ...(logoId && { logo: findOwnUpload(logoId, call).path }),
      ...(backgroundId && { background: findOwnUpload(backgroundId, call).path }),
      ...(division?.code && { cityCode: division.code }),
      ...(nullableSign !== undefined && { sign: nullableSign.trim() }),
      ...(cellphone !== undefined && { cellphone: cellphone.trim() }),
      ...(weixinId !== undefined && { weixinId: weixinId.trim() }),
      ...(joinClubNeedVerify !== undefined && { joinNeedsApproval: joinClubNeedVerify }),
    });
    return {};
  },

  clubStatistics({ clubId }, call) {
    const club = findClub(clubId, call);
    return {
      clubParticipantCount: club.participantCount,
      isProfessional: isProfessional(club),
    };
  },

  createPostPreCheck(_, { database, person }) {
    // Exactly one of the two answers is true: a person who runs a club can create posts, and
    // anyone else can create a club.
    const isStaff = runsAnyClub(database, person.id);
    return { couldCreate: isStaff, couldCreateClub: !isStaff };
  },
});
