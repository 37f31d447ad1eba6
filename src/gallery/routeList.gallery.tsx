/*
 * Shows route cards from a nearly empty one to one with oversized texts and numbers. All cards are
 * variants of one plain route. The card in use depends on shared state, which is set when the
 * module is imported, so that the choice exists before the cards are drawn.
 */
import { create } from '@bufbuild/protobuf';
import { wgs84ToGcj02 } from '#/platform/location/datum';
import { LabelCategorySchema } from '#/proto/gen/route_pb';
import { RouteCard } from '#/together/route/shared/list/RouteCard';
import { RouteCardsSkeleton } from '#/together/route/shared/list/RouteCardsSkeleton';
import type { RouteCardItem } from '#/together/route/shared/RouteCardItem';
import { usedRoute } from '#/together/route/shared/routeChoice';
import { showTextToast } from '#/widgets/toast/toasts';
import { pictures } from './samples';

const newLabels = (...texts: string[]) =>
  create(LabelCategorySchema, { labels: texts.map((text) => ({ text })) });

/**
 * The 8,100 seconds come to 2 hours 15 minutes, and the start is converted from WGS-84 to GCJ-02
 * coordinates.
 */
const plain: RouteCardItem = {
  id: 'plain',
  coverUrl: pictures.wide,
  title: '九溪十八涧',
  lengthMetres: 6130,
  start: wgs84ToGcj02({ latitude: 30.2, longitude: 120.11 }),
  isRecentlyUsed: false,
  totalSeconds: 8100,
  avatarUrls: [pictures.face, pictures.face, pictures.face],
  userCount: 32,
  difficulty: 2,
  climbMetres: 208,
  maintainerCount: 12,
  categories: [newLabels('溪流', '茶园'), newLabels('雨后湿滑')],
};

/**
 * The walked and used cards have identical data apart from their ids, so the shared choice alone
 * tells them apart. The long card's 360,000 seconds make 100 hours.
 */
const cards: Record<string, RouteCardItem> = {
  'RouteCard: a route': plain,
  'RouteCard: walked lately': { ...plain, id: 'walked', isRecentlyUsed: true },
  'RouteCard: in use': { ...plain, id: 'used', isRecentlyUsed: true },
  'RouteCard: next to nothing is known': {
    ...plain,
    coverUrl: '',
    start: undefined,
    totalSeconds: 0,
    avatarUrls: [],
    userCount: 0,
    difficulty: 0,
    climbMetres: 0,
    maintainerCount: 0,
    categories: [],
  },
  'RouteCard: long texts': {
    ...plain,
    title: '从灵隐寺出发翻过北高峰再沿着古道一路走到龙井村喝茶',
    lengthMetres: 128_400,
    totalSeconds: 360_000,
    climbMetres: 12_345.6,
    difficulty: 5,
    userCount: 123_456,
    maintainerCount: 12_345,
    categories: [newLabels(...Array.from({ length: 12 }, (_, index) => `第${index + 1}个标签`))],
  },
};

// The id must equal that of the card in use. This writes to the app-wide choice, so other code
// reading usedRoute after the import sees this route too.
usedRoute.setValue({
  id: 'used',
  title: plain.title,
  lengthMetres: plain.lengthMetres,
  track: [],
  points: [],
  intelligence: [],
});

/**
 * Each heading becomes the key of both the example and its element.
 */
export const examples = {
  ...Object.fromEntries(
    Object.entries(cards).map(([heading, route]) => [
      heading,
      <RouteCard key={heading} route={route} onTap={() => showTextToast(route.title)} />,
    ]),
  ),
  RouteCardsSkeleton: <RouteCardsSkeleton />,
};
