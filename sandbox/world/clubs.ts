/*
 * Builds the clubs of the sandbox world from a fixed list of plans, together with their staff,
 * members, groups, blocks and photos. createClubs turns each plan into a club, finds the people it
 * names by nickname, and draws ordinary members and applicants with a generator seeded by the club
 * id. It hands this first list to settle, which adds coaches and followers, numbers the members by
 * the time they joined and fills the groups. Both functions write into one ClubWorld, whose
 * records refer to each other by id. Times are counted from the now that the caller passes in.
 */
import { ClubStuffRole } from '#/proto/gen/club_stuff_role_pb';
import { ClubMemberState } from '#/proto/gen/peltra/club_member_pb';
import { seededRandom } from '../random.ts';
import type { Theme } from './activities.ts';
import { type MeetingPoint, meetingPoints } from './meetingPoints.ts';
import type { Person } from './people.ts';
import { days, hours } from './time.ts';

export interface Club {
  id: string;
  name: string;
  sign: string;
  themes: Theme[];
  cityCode: string;
  logo: string;
  background: string;
  cellphone: string;
  weixinId: string;
  joinNeedsApproval: boolean;
  foundedAt: number;
  /** The end of the professional edition, or 0 if the club never had it. */
  professionalUntil: number;
  /** The club got the professional edition as a gift. */
  isProfessionalGift: boolean;
  /**
   * createClubs draws this and participantCount at random. They are not counted from the campaigns
   * and orders of the world.
   */
  campaignCount: number;
  participantCount: number;
  /** The person whose first campaign founds the club. Until then it has no staff and no members. */
  presetFor?: string;
  brand?: Brand;
}

/** The design of a brand's club. */
export interface Brand {
  /** From 0 to 255 each. */
  color: { red: number; green: number; blue: number };
  /** Paths of pictures on this server. */
  logo: string;
  backgrounds: string[];
  place: MeetingPoint;
}

/**
 * The records made here take their id from the club and the person, so a plan must give a person
 * only one role in a club. Two roles would produce the same id twice.
 */
export interface ClubStaff {
  id: string;
  clubId: string;
  personId: string;
  role: ClubStuffRole;
}

/** A person's present or past membership. */
export interface ClubMember {
  id: string;
  clubId: string;
  personId: string;
  /**
   * createClubs and settle produce APPLYING, JOINED and REJECTED. UNSPECIFIED is the starting
   * value of newMember.
   */
  state: ClubMemberState;
  /** The applicant's reason, and the club's reason for a refusal. */
  reason: string;
  rejectReason: string;
  /** 0 for members who joined without an application. */
  appliedAt: number;
  /** True until the applicant has seen the answer. */
  isAnswerUnread: boolean;
  /**
   * The time of the last change of state, which for a joined member is the time of joining. settle
   * sorts by it before it gives out join numbers.
   */
  changedAt: number;
  /** Counts the members of the club, from 1. 0 for people who were never members. */
  joinNumber: number;
  /** Visible only to the staff. */
  remark: string;
  groupIds: string[];
}

export interface ClubMemberGroup {
  id: string;
  clubId: string;
  name: string;
  createdAt: number;
}

/** A person whom the club has blocked. */
export interface ClubBlock {
  id: string;
  clubId: string;
  personId: string;
  createdAt: number;
}

export interface ClubPhoto {
  /** The id of the uploaded file. */
  id: string;
  clubId: string;
  path: string;
  width: number;
  height: number;
  addedAt: number;
}

/** Anyone with the id may accept the role, once. */
export interface ClubInvitation {
  id: string;
  clubId: string;
  role: ClubStuffRole;
  inviterId: string;
}

/**
 * What is written by hand about a club; everything else is derived or drawn. People appear here by
 * nickname, and each nickname must exist among the people, or idOf throws.
 */
interface ClubPlan {
  name: string;
  sign: string;
  themes: Theme[];
  boss: string;
  managers?: string[];
  coaches?: string[];
  /** People who organise for the brand. */
  partners?: string[];
  /**
   * These people are dropped from the members even if the random draw picked them.
   */
  blocked?: string[];
  /** Refused applicants, each with the reason. */
  refused?: Record<string, string>;
  /** Member groups, each with its size. */
  groups?: Record<string, number>;
  photos?: number;
  brand?: Brand;
  /**
   * How many people are drawn in addition to the boss and the managers. The final size can differ,
   * because settle drops blocked people and adds coaches and followers.
   */
  members: number;
  /** The number of followers, who are taken from the crowd. */
  followers?: number;
  /**
   * The time that the professional edition still lasts, counted from now. Without it,
   * professionalUntil becomes 0.
   */
  professionalFor?: number;
  isProfessionalGift?: boolean;
  joinNeedsApproval?: boolean;
  cityCode?: string;
}

const plans: ClubPlan[] = [
  {
    name: '山野户外',
    sign: '每个周末，带你去杭州的山里走一走。八年带队，安全第一。',
    themes: ['hiking', 'peak', 'tea'],
    boss: '陈屿',
    managers: ['周野', '阿木'],
    coaches: ['方舟', '林深', '高原', '温酒'],
    blocked: ['胖虎', '卢克'],
    groups: { 老队员: 12, 周末徒步群: 24, 新手营: 7 },
    photos: 34,
    members: 46,
    professionalFor: days(200),
    joinNeedsApproval: true,
  },
  {
    name: '钱塘夜跑团',
    sign: '每周二、四晚上七点半，江边见。配速不限，风雨无阻。',
    themes: ['running', 'trail'],
    boss: '何田田',
    managers: ['陈屿'],
    coaches: ['顾盼'],
    groups: { 六分配速: 9 },
    photos: 5,
    members: 38,
  },
  {
    name: '西湖桨板俱乐部',
    sign: '零基础也能站起来。日出桨、日落桨、中秋赏月桨。',
    themes: ['paddle', 'stream'],
    boss: '苏禾',
    members: 27,
    professionalFor: hours(30),
  },
  {
    name: '十里琅珰登山队',
    sign: '从云栖竹径走到灵隐，一年刷它二十遍。',
    themes: ['peak', 'tea', 'hiking'],
    boss: '周野',
    managers: ['许知夏'],
    refused: { 林小满: '今年的名额满了，明年春天再来吧' },
    members: 33,
    joinNeedsApproval: true,
  },
  {
    name: '环湖骑行社',
    sign: '环西湖、环湘湖、环千岛湖，总有一圈适合你。',
    themes: ['cycling'],
    boss: '老K',
    members: 29,
  },
  {
    name: '羽你同行',
    sign: '周三周六固定场，新手友好，拍子可借。',
    themes: ['badminton'],
    boss: '赵一诺',
    members: 24,
  },
  {
    name: '星野露营',
    sign: '天幕、篝火、手冲咖啡，你只要带上自己。',
    themes: ['camping', 'hiking'],
    boss: '夏至',
    partners: ['陈屿', '何田田', '苏禾', '周野', '老K', '石头', '秦霜', '章台柳', '陶子'],
    photos: 21,
    brand: {
      color: { red: 38, green: 70, blue: 83 },
      logo: '/pictures/brand/xingye.svg',
      backgrounds: ['camping-sunset', 'camping-night', 'camping-morning'].map(
        (scene) => `/pictures/cover/${scene}.webp`,
      ),
      place: meetingPoints.starCamp,
    },
    members: 31,
    professionalFor: days(80),
    isProfessionalGift: true,
  },
  {
    name: '抱石青年',
    sign: '室内抱石两次，野外攀岩一次，朋友若干。',
    themes: ['climbing'],
    boss: '马克',
    managers: ['陆离'],
    members: 22,
  },
  {
    name: '杭州慢慢走',
    sign: '河坊街以外的杭州，一条巷子一条巷子地看。',
    themes: ['citywalk', 'tea'],
    boss: '章台柳',
    members: 35,
  },
  {
    name: '莫干山越野跑',
    sign: '竹海、茶园、老别墅，最美的赛道就在家门口。',
    themes: ['trail', 'peak'],
    boss: '秦霜',
    members: 21,
    cityCode: '330500',
  },
  {
    name: '安吉溯溪探索队',
    sign: '头盔、救生衣、老队员，一样都不少。',
    themes: ['stream', 'camping'],
    boss: '石头',
    members: 18,
    cityCode: '330500',
  },
  {
    name: '西湖天天走',
    sign: '每天绕西湖一圈，三千人一起走，走到哪天算哪天。',
    themes: ['citywalk', 'hiking'],
    boss: '钱塘老王',
    groups: { 早班: 400, 晚班: 60 },
    photos: 3,
    members: 20,
    followers: 2979,
  },
];

/**
 * Each club that needs approval gets one open application per text, so another text here means
 * another applicant in each of these clubs.
 */
const applications = ['听朋友说你们带队特别靠谱，想一起爬山', '刚搬到杭州，想认识一些爱户外的朋友'];

/**
 * Flat lists, tied together by clubId and personId. No invitations are created here, so
 * clubInvitations starts empty.
 */
export interface ClubWorld {
  clubs: Club[];
  clubStaff: ClubStaff[];
  clubMembers: ClubMember[];
  clubGroups: ClubMemberGroup[];
  clubBlocks: ClubBlock[];
  clubPhotos: ClubPhoto[];
  clubInvitations: ClubInvitation[];
}

export function createClubs(
  people: readonly Person[],
  crowd: readonly Person[],
  now: number,
): ClubWorld {
  const world: ClubWorld = {
    clubs: [],
    clubStaff: [],
    clubMembers: [],
    clubGroups: [],
    clubBlocks: [],
    clubPhotos: [],
    clubInvitations: [],
  };
  // Throws on an unknown nickname, so that a typing error in a plan stops the creation of the
  // world instead of leaving a record without a person.
  const idOf = (nickname: string) => {
    const person = people.find((candidate) => candidate.nickname === nickname);
    if (!person) throw new Error(`Nobody in the world is called ${nickname}`);
    return person.id;
  };

  // The position in the list determines the id: the first plan becomes c101, the second c102.
  // Insert new plans at the end, because a shift changes the ids, and with them the random seeds
  // and the picture paths of all later clubs.
  for (const [index, plan] of plans.entries()) {
    const id = `c${101 + index}`;
    // Each club has its own generator, so a change to one plan leaves the draws of the others
    // alone. Within a club the order of the draws matters: an additional one changes all that
    // follow.
    const random = seededRandom(`club ${id}`);
    const theme = plan.themes[0] ?? 'hiking';
    world.clubs.push({
      id,
      name: plan.name,
      sign: plan.sign,
      themes: plan.themes,
      cityCode: plan.cityCode ?? '330100',
      logo: `/pictures/club/${theme}-${id}.webp`,
      background: `/pictures/landscape/${theme}-${id}.webp`,
      cellphone: `1370000${String(1000 + index)}`,
      weixinId: `peltra-${theme}`,
      joinNeedsApproval: plan.joinNeedsApproval ?? false,
      foundedAt: now - days(random.integer(300, 2800)),
      professionalUntil: plan.professionalFor ? now + plan.professionalFor : 0,
      isProfessionalGift: plan.isProfessionalGift ?? false,
      campaignCount: random.integer(18, 160),
      participantCount: random.integer(300, 4200),
      brand: plan.brand,
    });

    const staff: [string, ClubStuffRole][] = [
      [idOf(plan.boss), ClubStuffRole.BOSS],
      ...(plan.managers ?? []).map((name): [string, ClubStuffRole] => [
        idOf(name),
        ClubStuffRole.MANAGER,
      ]),
    ];
    for (const [personId, role] of staff) {
      world.clubStaff.push({ id: `${id}-${personId}`, clubId: id, personId, role });
    }

    // The boss and managers are members too, but are kept out of the draw, so that nobody gets two
    // memberships in the club.
    const staffIds = staff.map(([personId]) => personId);
    const others = people.filter((person) => !staffIds.includes(person.id));
    const applicants = plan.joinNeedsApproval ? applications.length : 0;
    const joining = random.sample(others, plan.members + applicants);
    // The staff come first, then the drawn members, then the applicants. With 3 staff and 46
    // members, places 0 to 48 give a negative index and so no application, while places 49 and 50
    // give texts 0 and 1. Applicants applied within the last 20 hours; the others joined at least
    // 2 days ago.
    const members = [...staffIds, ...joining.map((person) => person.id)].map((personId, place) => {
      const application = applications[place - staffIds.length - plan.members];
      const changedAt =
        now - (application ? hours(random.between(1, 20)) : days(random.between(2, 290)));
      const { APPLYING, JOINED } = ClubMemberState;
      return {
        ...newMember(id, personId),
        state: application ? APPLYING : JOINED,
        reason: application ?? '',
        appliedAt: application ? changedAt : 0,
        changedAt,
      };
    });
    // settle also adds coaches, partners, blocks, groups and photos to the world itself. Only the
    // members come back as a result.
    world.clubMembers.push(...settle(members, { id, plan, crowd, idOf }, world, now));
  }
  return world;
}

interface Settling {
  id: string;
  plan: ClubPlan;
  crowd: readonly Person[];
  idOf: (nickname: string) => string;
}

/** Makes coaches, groups and member numbers for a new club. */
function settle(
  first: readonly ClubMember[],
  { id, plan, crowd, idOf }: Settling,
  world: ClubWorld,
  now: number,
): ClubMember[] {
  const { JOINED, REJECTED } = ClubMemberState;
  const { COACH, PARTNER } = ClubStuffRole;
  // Spread the result to override single fields, as the refused applicants below do with the
  // state.
  const joinAt = (personId: string, changedAt: number) => ({
    ...newMember(id, personId),
    state: JOINED,
    changedAt,
  });
  const { coaches = [], partners = [], blocked = [], groups = {} } = plan;
  const { photos = 0, followers = 0, refused = {} } = plan;
  const coachIds = coaches.map(idOf);
  const blockedIds = blocked.map(idOf);
  const appoint = (personIds: readonly string[], role: ClubStuffRole) =>
    personIds.map((personId) => ({ id: `${id}-${personId}`, clubId: id, personId, role }));
  // Partners only get a staff record. Unlike coaches, they aren't made members, though the draw
  // may have picked them.
  world.clubStaff.push(...appoint(coachIds, COACH), ...appoint(partners.map(idOf), PARTNER));
  world.clubBlocks.push(
    ...blockedIds.map((personId, index) => ({
      id: `${id}-${personId}`,
      clubId: id,
      personId,
      createdAt: now - days(5 + index),
    })),
  );

  // Coaches leave the list here because they are added again below with an earlier date. Keeping
  // both would give two records with the same id.
  const known = first.filter(
    ({ personId }) => !coachIds.includes(personId) && !blockedIds.includes(personId),
  );
  // Oldest first. Coaches joined 300 or more days ago, before all drawn members, and followers go
  // back one more hour each. In the club with 2979 followers, these therefore get the numbers 1 to
  // 2979, and the boss and 20 drawn members bring it to 3000.
  const members = [
    ...known,
    ...coachIds.map((personId, index) => joinAt(personId, now - days(300 + index))),
    ...crowd
      .slice(0, followers)
      .map((person, index) => joinAt(person.id, now - days(300) - hours(index))),
  ].sort((one, other) => one.changedAt - other.changedAt);
  // Applicants are left out, so they keep the join number 0. The objects are the same as in
  // members, so the changes below show up there too.
  const joined = members.filter(({ state }) => state === JOINED);
  for (const [index, member] of joined.entries()) member.joinNumber = index + 1;
  // In clubs that approve their members, the last three are still applicants.
  for (const member of plan.joinNeedsApproval ? joined.slice(-3) : []) {
    // The state stays JOINED: these members were accepted five hours after they applied and
    // haven't seen the answer yet. The open applications are those that createClubs made.
    member.reason = '想周末出去走走';
    member.appliedAt = member.changedAt - hours(5);
    member.isAnswerUnread = true;
  }

  for (const [index, [name, size]] of Object.entries(groups).entries()) {
    const groupId = `group-${id}-${index + 1}`;
    world.clubGroups.push({ id: groupId, clubId: id, name, createdAt: now - days(20 + index) });
    // Groups start three members apart and therefore overlap. With sizes 12, 24 and 7, they cover
    // positions 0 to 11, 3 to 26 and 6 to 12, so the member at position 6 is in all three. A group
    // ends early if the club has too few joined members.
    for (const member of joined.slice(index * 3, index * 3 + size)) member.groupIds.push(groupId);
  }
  for (let index = 0; index < photos; index++) {
    // Goes through the themes in turn: with three themes, photo 3 has the first theme again. Photo
    // 0 is the newest, one day old.
    const theme = plan.themes[index % plan.themes.length];
    world.clubPhotos.push({
      id: `album-${id}-${index}`,
      clubId: id,
      path: `/pictures/cover/${theme}-${id}-${index}.webp`,
      width: 800,
      height: 600,
      addedAt: now - days(1 + index),
    });
  }
  // They applied four days ago and were refused a day later.
  const unlucky = Object.entries(refused).map(([name, rejectReason]) => ({
    ...joinAt(idOf(name), now - days(3)),
    state: REJECTED,
    reason: '想试试二十刷',
    rejectReason,
    appliedAt: now - days(4),
    isAnswerUnread: true,
  }));
  const unluckyIds = unlucky.map(({ personId }) => personId);
  // A refused person may also have been drawn as a member. The refusal replaces that record, since
  // a person has one membership record per club.
  return [...members.filter(({ personId }) => !unluckyIds.includes(personId)), ...unlucky];
}

/**
 * A blank membership, to be spread and completed by the caller. Each call makes a new groupIds
 * array, which matters because settle pushes into it.
 */
export const newMember = (clubId: string, personId: string): ClubMember => ({
  id: `m-${clubId}-${personId}`,
  clubId,
  personId,
  state: ClubMemberState.UNSPECIFIED,
  reason: '',
  rejectReason: '',
  appliedAt: 0,
  isAnswerUnread: false,
  changedAt: 0,
  joinNumber: 0,
  remark: '',
  groupIds: [],
});
