/*
 * Defines the fixed vocabulary of routes: the categories, and the labels that describe a route,
 * sorted by subject. The label words stand in strings that are split at spaces, and their ids come
 * from a subject's id and a position counted from 1. Inserting or moving a word therefore changes
 * the ids of the labels behind it in the same subject.
 */
import { RouteCategoryType } from '#/proto/gen/route_pb';
import type { Theme } from './activities.ts';

interface RouteCategory {
  id: string;
  type: RouteCategoryType;
  name: string;
  shortName: string;
  theme: Theme;
}

/** The app has tabs for the first two. */
export const routeCategories = [
  {
    id: 'hiking',
    type: RouteCategoryType.HIKING,
    name: '徒步',
    shortName: '徒步',
    theme: 'hiking',
  },
  {
    id: 'cityWalk',
    type: RouteCategoryType.CITY_WALK,
    name: '城市漫步',
    shortName: '漫步',
    theme: 'citywalk',
  },
  {
    id: 'sightseeing',
    type: RouteCategoryType.SIGHTSEEING,
    name: '观光',
    shortName: '观光',
    theme: 'paddle',
  },
] as const satisfies readonly RouteCategory[];

/**
 * The union of the three ids. It needs the `as const` above, without which the ids would widen to
 * `string` and a misspelt category would compile.
 */
export type RouteCategoryId = (typeof routeCategories)[number]['id'];

export interface RouteLabel {
  id: string;
  text: string;
  categoryIds: readonly RouteCategoryId[];
  /** Empty for labels without a group. */
  groupId: string;
}

export interface RouteLabelCategory {
  id: string;
  name: string;
  theme: Theme;
  groups: readonly { id: string; name: string }[];
  labels: readonly RouteLabel[];
}

const everywhere = ['hiking', 'cityWalk', 'sightseeing'] as const;

/** Keys are the names of groups. An empty name means no group. */
function createCategory(
  id: string,
  name: string,
  theme: Theme,
  categoryIds: readonly RouteCategoryId[],
  labels: Record<string, string>,
): RouteLabelCategory {
  // The keys of `supply` become `supply-group-1` and `supply-group-2`. An empty name stays an
  // empty id, because `&&` stops at it.
  const groups = Object.entries(labels).map(([groupName, texts], index) => ({
    id: groupName && `${id}-group-${index + 1}`,
    name: groupName,
    texts: texts.split(' '),
  }));
  // Labels are numbered across groups: 陡坡 follows the five words of 路面, so it is `ground-6` in
  // `ground-group-2`. Groups without a name are dropped here, but their labels stay.
  return {
    id,
    name,
    theme,
    groups: groups.filter((group) => group.id),
    labels: groups
      .flatMap((group) => group.texts.map((text) => ({ text, groupId: group.id })))
      .map((label, index) => ({ id: `${id}-${index + 1}`, categoryIds, ...label })),
  };
}

export const labelCategories: readonly RouteLabelCategory[] = [
  createCategory('view', '一路风景', 'peak', everywhere, {
    '': '湖景 江景 溪流 茶园 竹林 古树 日出 日落 夜景 桂花 红叶',
  }),
  createCategory('ground', '脚下的路', 'trail', ['hiking'], {
    路面: '石板路 土路 碎石路 绿道 台阶多',
    要留心: '陡坡 雨后湿滑 岔路多 信号弱 没有树荫',
  }),
  createCategory('street', '街上有什么', 'citywalk', ['cityWalk'], {
    '': '老房子 小店 博物馆 菜场 咖啡 夜市 桥',
  }),
  createCategory('supply', '补给和方便', 'camping', everywhere, {
    吃喝: '小卖部 农家菜 茶馆 热水',
    方便: '地铁直达 公交直达 好停车 厕所 可撤退',
  }),
  createCategory('company', '和谁一起', 'hiking', everywhere, {
    '': '新手 带娃 带狗 一个人 跑步',
  }),
];

/**
 * Routes look labels up here by text and take the first match, so a text should occur only once in
 * all subjects.
 */
export const allLabels = labelCategories.flatMap(({ labels }) => labels);
