import { GenderOfPeltra } from '#/proto/gen/peltra/person_pb';
import { seededRandom } from '../random.ts';

export interface Person {
  id: string;
  /** Empty for a deleted account: a new one may use the number. */
  cellphone: string;
  nickname: string;
  gender: GenderOfPeltra;
  /** Path of a picture on this server. */
  avatar: string;
  sign: string;
  birthday?: { year: number; month: number; day: number };
  heightCentimeter: number;
  weightGram: number;
  mbti: number;
  tags: string[];
  /** Paths of the pictures on the profile page. The first one is the avatar. */
  photos: { id: string; path: string }[];
  /** The coach's profile on the pages of clubs. */
  coach?: { name: string; label: string; headshot: string };
  weixin?: { nickname: string; avatar: string };
  /** How often other participants have praised the person. */
  praisedCount: number;
  deactivated: boolean;
}

export const newPerson = (id: string, cellphone: string): Person => ({
  id,
  cellphone,
  nickname: '',
  gender: GenderOfPeltra.GENDER_UNSPECIFIED,
  avatar: '',
  sign: '',
  heightCentimeter: 0,
  weightGram: 0,
  mbti: 0,
  tags: [],
  photos: [],
  praisedCount: 0,
  deactivated: false,
});

/** A deleted account, for links that still lead to it. */
export const departed: Person = { ...newPerson('u1000', ''), deactivated: true };

/** Sends messages in the platform's name. */
export const secretary: Person = {
  ...newPerson('secretary', ''),
  nickname: 'Peltra 小秘书',
  avatar: '/pictures/face/f-90.webp',
  sign: '有事找我，没事也可以聊聊山',
};

/** The sandbox prints the numbers of the first ones at its start, since they have something to show. */
const women = [
  ['林小满', '周末不在家，在山里'],
  ['苏禾', '专业版快到期了，记得续费'],
  ['许知夏', '十里琅珰十刷选手'],
  ['阿栀', '带着相机去徒步'],
  ['沈南星', '桨板是夏天的正确打开方式'],
  ['顾盼', '龙井问茶，顺便跑个十公里'],
  ['小鹿姐姐', '慢慢走，比较快'],
  ['叶青禾', '在西湖边长大的人'],
  ['温酒', '山顶的日出值得四点起床'],
  ['江月', '下一站：徽杭古道'],
  ['白桃乌龙', '新手一枚，求带'],
  ['陆离', '攀岩馆常驻人口'],
  ['程可可', '今天也要出汗'],
  ['唐糖', '负责拍照和吃'],
  ['方小舟', '水上漂一族'],
  ['宋晚晴', '雨后的九溪最好看'],
  ['赵一诺', '羽毛球三级选手，菜但爱玩'],
  ['何田田', '夜跑钱塘江'],
  ['姜米条', '社恐，但可以一起爬山'],
  ['夏至', '露营装备党'],
  ['孟小野', '把周末过成假期'],
  ['秦霜', '越野跑 50K 完赛'],
  ['罗依依', '骑车去看海'],
  ['陶子', '四海为家，山野为床'],
  ['蒋星星', '观星观鸟观自己'],
  ['杜若', '植物学爱好者'],
  ['吴眠', '早睡早起去爬山'],
  ['韩小暖', '热水壶里永远有姜茶'],
  ['章台柳', '城市漫步爱好者'],
  ['梁栖', '人间值得，山更值得'],
] as const;

const men = [
  ['陈屿', '山野户外发起人，一起去看更大的世界'],
  ['周野', '带队八年，安全第一'],
  ['阿木', '木头不木，就是话少'],
  ['老K', '骑行 3 万公里'],
  ['方舟', '急救员，背包里有你需要的一切'],
  ['李向北', '往北走，一直走'],
  ['大橙子', '配速六分，快乐满分'],
  ['徐来', '清风徐来，水波不兴'],
  ['江湖', '江湖路远，慢慢走'],
  ['马克', '练习时长两年半的攀岩者'],
  ['谢临', '地图控，轨迹党'],
  ['小北', '从北山街跑到满觉陇'],
  ['林深', '见鹿'],
  ['高原', '海拔越高越开心'],
  ['程序员阿杰', '代码写累了就去爬山'],
  ['钱塘老王', '每天绕西湖一圈'],
  ['白杨', '树一样的男人'],
  ['石头', '溯溪、漂流、皮划艇'],
  ['顾川', '山川湖海，与你'],
  ['丁一', '一步一步来'],
  ['沈默', '其实很能聊'],
  ['胖虎', '减肥中，别拦我'],
  ['潘达', '装备测评，欢迎交流'],
  ['宋远', '远方不远'],
  ['卢克', '跑完再喝一杯'],
  ['贺兰山', '岳飞词爱好者'],
  ['汪洋', '不会游泳的桨板教练'],
  ['郑好', '一切都正好'],
  ['黄小明', '负责断后'],
  ['牧之', '停车坐爱枫林晚'],
] as const;

/** Suggestions: people can write their own tags, too. */
export const commonTags = [
  '徒步',
  '露营',
  '摄影',
  '夜跑',
  '早起',
  '咖啡',
  '骑行',
  '桨板',
  '养猫',
  '民谣',
  '攀岩',
  '观星',
];

/** Easy numbers for people with something special to show. */
const wellKnownCellphones: Record<string, string> = {
  陈屿: '13800000001',
  林小满: '13800000002',
  苏禾: '13800000003',
  周野: '13800000004',
  钱塘老王: '13800000005',
  夏至: '13800000006',
};

const coaches: Record<string, { name: string; label: string }> = {
  周野: { name: '周野教练', label: '高山协作 · 八年带队' },
  方舟: { name: '方舟', label: '野外急救导师' },
  林深: { name: '林深教练', label: '自然向导' },
  高原: { name: '高原', label: '高海拔登山 · 六座雪山' },
  温酒: { name: '温酒老师', label: '日出摄影' },
  顾盼: { name: '顾盼', label: '马拉松 3:28' },
};

function createPerson(
  index: number,
  nickname: string,
  sign: string,
  gender: GenderOfPeltra,
): Person {
  const id = `u${1001 + index}`;
  const random = seededRandom(`person ${id}`);
  const isFemale = gender === GenderOfPeltra.GENDER_FEMALE;
  const avatar = `/pictures/face/${isFemale ? 'f' : 'm'}-${index}.webp`;
  const coach = coaches[nickname];
  return {
    ...newPerson(id, wellKnownCellphones[nickname] ?? `139${String(57100000 + index)}`),
    nickname,
    gender,
    sign,
    avatar,
    birthday: {
      year: random.integer(1984, 2003),
      month: random.integer(1, 13),
      day: random.integer(1, 29),
    },
    heightCentimeter: random.integer(0, 14) + (isFemale ? 156 : 168),
    weightGram: (random.integer(0, 16) + (isFemale ? 46 : 60)) * 1000,
    mbti: random.integer(1, 17),
    tags: random.sample(commonTags, random.integer(2, 5)),
    coach: coach && { ...coach, headshot: avatar },
    photos: [
      { id: `avatar-${id}`, path: avatar },
      ...Array.from({ length: random.integer(1, 5) }, (_, photo) => ({
        id: `photo-${id}-${photo}`,
        path: `/pictures/landscape/${id}-${photo}.webp`,
      })),
    ],
    praisedCount: random.integer(0, 90),
  };
}

export function createPeople(): Person[] {
  return women.flatMap(([nickname, sign], index) => {
    const [name, motto] = men[index] as (typeof men)[number];
    return [
      createPerson(index * 2, name, motto, GenderOfPeltra.GENDER_MALE),
      createPerson(index * 2 + 1, nickname, sign, GenderOfPeltra.GENDER_FEMALE),
    ];
  });
}
