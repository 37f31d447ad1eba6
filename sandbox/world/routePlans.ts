import type { Motif } from '../pictures/scene.ts';
import type { RouteCategoryId } from './routeLabels.ts';

/** `motifs` names the pictures that show it. With "～" before its name, a path of its own kind begins. */
type StopPlan = [
  name: string,
  latitude: number,
  longitude: number,
  motifs: string,
  description?: string,
];

/** Replies are written as "甲：你好"; "乙@甲：你好" answers what the first one said last. */
type ReportPlan = [
  by: string,
  percentOfWay: number,
  content: string,
  motifs: string,
  ...replies: string[],
];

export interface RoutePlan {
  id: string;
  kind: RouteCategoryId;
  title: string;
  by: string;
  about: string;
  address: string;
  cover: Motif;
  labels: string;
  ownLabels?: string;
  stops: StopPlan[];
  reports: ReportPlan[];
  /** How many people have put into the album. */
  photos?: number;
}

export const routePlans: readonly RoutePlan[] = [
  {
    id: 'jiuxi',
    kind: 'hiking',
    title: '九溪十八涧 · 踩着溪水去龙井',
    by: '宋晚晴',
    about:
      '从江边走进山里，一路和溪水同行。水不深，石墩子一个接一个，孩子们会走得比大人快。过了林海亭开始爬坡，茶园一层一层铺开，走到龙井村正好坐下来喝一杯。雨后第二天来最好：水大，路也干了。',
    address: '杭州市西湖区之江路九溪',
    cover: 'brook',
    labels: '溪流 茶园 石板路 雨后湿滑 公交直达 茶馆 厕所 新手 带娃',
    ownLabels: '可以玩水 夏天凉快',
    photos: 68,
    stops: [
      ['九溪公交站', 30.2036, 120.1139, 'path brook', '下车往北，闻到水汽就对了。'],
      [
        '～溪边石墩路',
        30.2105,
        120.1135,
        'brook waterfall woods',
        '九个石墩子，最后一个有点晃。雨天请走旁边的桥。',
      ],
      ['林海亭', 30.2155, 120.1165, 'woods', '一半路程。亭子里总有人在分橘子。'],
      ['茶园观景台', 30.2215, 120.1165, 'terraces overlook', '回头看，刚才走过的山谷都在脚下。'],
      [
        '龙井村口',
        30.2263,
        120.1147,
        'teaTable terraces',
        '第三家的阿姨泡茶最实在，十五块一杯，续到你走。',
      ],
    ],
    reports: [
      [
        '叶青禾',
        22,
        '前天下过雨，石墩子露出水面两指高，穿防滑鞋没问题。孩子玩了一小时不肯走。',
        'brook waterfall',
        '何田田：请问有地方换鞋吗？',
        '叶青禾@何田田：亭子旁边有长凳，带一双干袜子就好',
        '白桃乌龙：周六就去！',
      ],
      [
        '老K',
        55,
        '林海亭后面在修台阶，要绕一小段土路，多走五分钟。',
        'woods',
        '周野：谢谢提醒，周日带队改走左边',
      ],
      ['唐糖', 90, '村口的龙井虾仁面到下午两点就卖完，早点上山。', 'teaTable'],
    ],
  },
  {
    id: 'baoshi',
    kind: 'hiking',
    title: '宝石山看日出',
    by: '温酒',
    about:
      '城里最近的一座山，半小时到顶，整个西湖在脚下醒过来。日出前四十分钟出发，带一件外套，山顶的风比你想的大。',
    address: '杭州市西湖区北山街 65 号',
    cover: 'overlook',
    labels: '日出 湖景 台阶多 地铁直达 新手 一个人',
    photos: 12,
    stops: [
      ['北山街登山口', 30.2629, 120.1487, 'path'],
      ['蛤蟆峰', 30.2655, 120.147, 'overlook summit', '位子不多，先到先得。给后来的人让一让。'],
      ['初阳台', 30.268, 120.1455, 'summit', '看日出的老地方。'],
      ['黄龙洞', 30.2684, 120.1342, 'woods'],
    ],
    reports: [
      [
        '徐来',
        35,
        '今天日出前十分钟上面已经有二十来个人，想要第一排请早到。',
        'overlook',
        '阿栀：拍到了吗拍到了吗',
        '徐来@阿栀：拍到了，云海都有',
      ],
    ],
  },
  {
    id: 'canal',
    kind: 'cityWalk',
    title: '小河直街到拱宸桥 · 沿着运河吃过去',
    by: '章台柳',
    about: '白墙、青瓦、晾在河边的腊肉。不赶路，两公里可以走一个下午。走累了就坐水上巴士回去。',
    address: '杭州市拱墅区小河路',
    cover: 'canal',
    labels: '老房子 小店 咖啡 桥 夜景 地铁直达 带狗',
    ownLabels: '适合饿着来',
    photos: 34,
    stops: [
      ['小河直街牌坊', 30.3119, 120.1327, 'canal', '从这里开始慢下来。'],
      ['河边茶馆', 30.3165, 120.1355, 'teaTable canal'],
      ['拱宸桥', 30.3225, 120.1385, 'canal pagoda', '走上桥心，看一条船从脚下过去。'],
    ],
    reports: [
      [
        '程可可',
        60,
        '桥西的葱包桧摊又出来了，排队十分钟，值得。',
        'canal',
        '唐糖：地址给我',
        '程可可@唐糖：过桥左手第二个巷口',
      ],
    ],
  },
];
