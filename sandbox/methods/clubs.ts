import type { MessageInitShape } from '@bufbuild/protobuf';
import { ClubMemberState } from '#/proto/gen/peltra/club_member_pb';
import { ClubType, Indicator_Type } from '#/proto/gen/peltra/club_pb';
import { PeltraService } from '#/proto/gen/peltra/peltra_pb';
import { type UserBaseProfileSchema, UserStatus, UserType } from '#/proto/gen/peltra/person_pb';
import { ClubSubscriptionService, SubscriptionStatus } from '#/proto/gen/subscription_pb';
import { ApiError, type Call } from '../call.ts';
import { implement } from '../rpc.ts';
import { isOver } from '../rules/campaigns.ts';
import { tagIdOf } from '../world/activities.ts';
import { cities } from '../world/cities.ts';
import type { Club } from '../world/clubs.ts';
import { days, toTimestamp } from '../world/time.ts';

export function findClub(id: string, { database }: Call): Club {
  const club = database.clubs.get(id);
  if (!club) throw new ApiError(404, 'CLUB_NOT_FOUND', '没有找到这个俱乐部');
  return club;
}

/** Refuses people who have no part in running the club. */
export function checkIsStaff(clubId: string, { database, person }: Call): void {
  if (!database.clubStaff.get(`${clubId}-${person.id}`)) {
    throw new ApiError(403, 'NOT_CLUB_STAFF', '只有俱乐部管理人员可以查看');
  }
}

/** A club in its role as an account. */
export function describeClubAccount(
  club: Club,
  call: Call,
): MessageInitShape<typeof UserBaseProfileSchema> {
  const cityName = cities.find(([, code]) => code === club.cityCode)?.[0];
  return {
    id: club.id,
    status: UserStatus.ACTIVE,
    nickname: club.name,
    avatarUrl: call.link(club.logo),
    sign: club.sign,
    imId: `im-${club.id}`,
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

const isProfessional = (club: Club) => club.professionalUntil > Date.now();

const statusOf = (club: Club) =>
  isProfessional(club) ? SubscriptionStatus.PROFESSIONAL : SubscriptionStatus.NONE;

/** The badges beside the name of a club. */
export const describeIndicators = (club: Club, call: Call) =>
  isProfessional(club)
    ? [{ type: Indicator_Type.SUBSCRIPTION_CLUB_PRO, url: call.link('/pictures/badge/pro.svg') }]
    : [];

export function countMembers(club: Club, { database }: Call): number {
  const isMember = ClubMemberState.JOINED;
  return database.clubMembers.filter(
    ({ clubId, state }) => clubId === club.id && state === isMember,
  ).length;
}

/** Those that people can still join or are on. */
const countCampaigns = ({ id }: Club, { database }: Call): number =>
  database.posts.filter((post) => post.clubId === id && !isOver(post)).length;

export const clubMethods = implement(PeltraService, {
  listStuffClubs({ stuffId, roles }, call) {
    const personId = stuffId || call.person.id;
    const posts = call.database.clubStaff.filter(
      (post) => post.personId === personId && (roles.length === 0 || roles.includes(post.role)),
    );
    return {
      stuffClubs: posts.map(({ clubId, role }) => {
        const { name, logo, sign } = findClub(clubId, call);
        return { clubId, name, avatarUrl: call.link(logo), sign, role };
      }),
    };
  },

  getClubContact({ clubId }, call) {
    const { cellphone, weixinId } = findClub(clubId, call);
    return { cellphone, weixinId };
  },

  getClubInfo({ clubId }, call) {
    const club = findClub(clubId, call);
    const memberCount = countMembers(club, call);
    return {
      profile: describeClubAccount(club, call),
      clubId: club.id,
      background: call.link(club.background),
      campaignCount: club.campaignCount,
      participantsCount: club.participantCount,
      memberCount,
      unfinishedCampaignCount: countCampaigns(club, call),
      joinClubNeedVerify: club.joinNeedsApproval,
      subscriptionStatus: statusOf(club),
      indicators: describeIndicators(club, call),
      type: ClubType.COMMON,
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

  clubStatistics({ clubId }, call) {
    const club = findClub(clubId, call);
    return {
      clubParticipantCount: club.participantCount,
      isProfessional: isProfessional(club),
    };
  },

  createPostPreCheck(_, { database, person }) {
    const isStaff = database.clubStaff.find(({ personId }) => personId === person.id) !== undefined;
    return { couldCreate: isStaff, couldCreateClub: !isStaff };
  },
});

export const subscriptionMethods = implement(ClubSubscriptionService, {
  getStatus(_, call) {
    if (!call.clubId) return { status: SubscriptionStatus.NONE };
    const club = findClub(call.clubId, call);
    checkIsStaff(club.id, call);
    return {
      status: statusOf(club),
      subscriptionExpirationTime: club.professionalUntil
        ? toTimestamp(club.professionalUntil)
        : undefined,
      tier: { level: statusOf(club), name: isProfessional(club) ? '专业版' : '基础版' },
    };
  },

  getGiftSubscription(_, call) {
    if (!call.clubId) return { isGift: false };
    const club = findClub(call.clubId, call);
    checkIsStaff(club.id, call);
    return { isGift: club.isProfessionalGift && isProfessional(club) };
  },
});
