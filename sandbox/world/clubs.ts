import { ClubStuffRole } from '#/proto/gen/club_stuff_role_pb';
import { ClubMemberState } from '#/proto/gen/peltra/club_member_pb';
import { seededRandom } from '../random.ts';
import type { Theme } from './activities.ts';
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
  /** When the professional edition ends; 0 for a club that never had it. */
  professionalUntil: number;
  /** The professional edition was a present, not a purchase. */
  isProfessionalGift: boolean;
  campaignCount: number;
  participantCount: number;
}

export interface ClubStaff {
  id: string;
  clubId: string;
  personId: string;
  role: ClubStuffRole;
}

export interface ClubMember {
  id: string;
  clubId: string;
  personId: string;
  state: ClubMemberState;
  reason: string;
  changedAt: number;
}

interface ClubPlan {
  name: string;
  sign: string;
  themes: Theme[];
  boss: string;
  managers?: string[];
  members: number;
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
];

const applications = ['听朋友说你们带队特别靠谱，想一起爬山', '刚搬到杭州，想认识一些爱户外的朋友'];

export interface ClubWorld {
  clubs: Club[];
  clubStaff: ClubStaff[];
  clubMembers: ClubMember[];
}

export function createClubs(people: readonly Person[], now: number): ClubWorld {
  const world: ClubWorld = { clubs: [], clubStaff: [], clubMembers: [] };
  const idOf = (nickname: string) => {
    const person = people.find((candidate) => candidate.nickname === nickname);
    if (!person) throw new Error(`Nobody in the world is called ${nickname}`);
    return person.id;
  };

  for (const [index, plan] of plans.entries()) {
    const id = `c${101 + index}`;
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

    const staffIds = staff.map(([personId]) => personId);
    const others = people.filter((person) => !staffIds.includes(person.id));
    const applicants = plan.joinNeedsApproval ? applications.length : 0;
    const joining = random.sample(others, plan.members + applicants);
    for (const [place, personId] of [
      ...staffIds,
      ...joining.map((person) => person.id),
    ].entries()) {
      const application = applications[place - staffIds.length - plan.members];
      world.clubMembers.push({
        id: `m-${id}-${personId}`,
        clubId: id,
        personId,
        state: application ? ClubMemberState.APPLYING : ClubMemberState.JOINED,
        reason: application ?? '',
        changedAt: application
          ? now - hours(random.between(1, 20))
          : now - days(random.between(2, 290)),
      });
    }
  }
  return world;
}
