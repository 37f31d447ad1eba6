/*
 * Provides a configuration of elements and item types that needs no request. It is a plain
 * initialiser, which `create` turns into a message, as the tests of the pet views do. The `case`
 * of an item's choice tells its kind: listFoods keeps the items with "vitalityItem", so the one
 * with "captureItem" never appears as a food.
 */
import type { MessageInitShape } from '@bufbuild/protobuf';
import { Element } from '#/proto/gen/pet_pb';
import type { GetConfigResponseSchema } from '#/proto/gen/together_pb';

/**
 * The foods differ in their ids, names and tips only. `id` names the item in the backpack, while
 * `foodTypeId` is what the favourites of a pet are compared with.
 */
function describeFood(id: string, foodTypeId: string, name: string, tips: string[]) {
  // The "x1" in this text repeats the value of vitalityRestored below, so the two must change
  // together.
  const description = `菜市场随处都可以买到的${name}喂给幻兽可恢复♥x1`;
  const value = { vitalityRestored: 1, foodTypeId, tips };
  // Without `as const` the case would widen to string and no longer fit the union of choices.
  return { id, name, description, choice: { case: 'vitalityItem' as const, value } };
}

/** The fallback until the phone has loaded the configuration once. */
export const builtInConfig: MessageInitShape<typeof GetConfigResponseSchema> = {
  locationUpdateInterval: { seconds: 1n },
  petConfig: {
    elements: [
      { element: Element.GRASS, name: '草', colorHex: '1FFD91' },
      { element: Element.MOUNTAIN, name: '山', colorHex: 'FFE60F' },
      { element: Element.WIND, name: '风', colorHex: '97DCFB' },
      { element: Element.FOREST, name: '林', colorHex: '0AC896' },
      { element: Element.FIRE, name: '火', colorHex: 'FF8C00' },
      { element: Element.EARTH, name: '土' },
      { element: Element.WATER, name: '水', colorHex: '00CAFD' },
    ],
    itemTypes: [
      {
        id: '018e55f1-d963-a191-6364-180c968a149a',
        name: '捆仙绳',
        choice: { case: 'captureItem', value: {} },
      },
      describeFood('018e55f1-d962-ede7-48cf-86d93ce1cb88', 'orange', '橘子', [
        '一个橘子的热量约为70卡路里哦~',
        '橘子富含维生素C和柠檬酸，具有美容和消除疲劳的作用。',
        '3个橘子就可以满足人体每日维生素C摄取量。',
      ]),
      describeFood('018e55f1-d95d-a7ea-0689-2e131c7d9ab9', 'apple', '苹果', [
        '一个苹果的热量约为85卡路里哦~',
        '吃苹果可以预防龋齿。',
        '苹果有很多品种，每天吃一个新品种要花20多年才能吃完。',
      ]),
      describeFood('018e55f1-d962-01d0-b112-ac5bec5800db', 'strawberry', '草莓', [
        '草莓的热量是每100克约32卡路里哦~',
        '草莓富含多种营养成分，包含大量维生素、糖类、有机酸。',
        '一颗草莓上大约有200颗草莓籽。',
      ]),
      describeFood('018e55f1-d962-46d6-c6c6-e15f3ef69f6a', 'watermelon', '西瓜', [
        '西瓜的热量是每100克约30卡路里哦~',
        '西瓜含有丰富的钾元素，可以迅速补充出汗流失的钾。',
        '中国产了全世界70%的西瓜，然后吃掉了60%。',
      ]),
      describeFood('018e55f1-d962-80a7-be93-f4e6a3934927', 'banana', '香蕉', [
        '一根香蕉的热量约为82卡路里哦~',
        '全世界每年会吃掉1000亿根香蕉。',
        '香蕉是色氨酸和维生素B6的超级来源。',
      ]),
    ],
  },
};
