/** An item in a backpack. */
export interface PetItem {
  /**
   * The key under which a backpack counts the item, so a changed id would orphan the counts that
   * are already stored.
   */
  id: string;
  name: string;
  description: string;
  /** From 1 to 3. */
  rarity: number;
  /** Only for food. */
  food?: {
    /**
     * The short name that findFood looks up and that a species lists among its favorite foods. It
     * must be unique, since the search stops at the first match.
     */
    type: string;
    /** The vitality that a pet gains. */
    restores: number;
    tips: readonly string[];
  };
}

const foods: readonly PetItem[] = [
  {
    id: '018e55f1-d962-ede7-48cf-86d93ce1cb88',
    name: '橘子',
    description: '剥开就有一屋子的香气',
    rarity: 1,
    food: {
      type: 'orange',
      restores: 1,
      tips: ['爬山带两个橘子，解渴又不占地方。', '橘子皮晒干收好，过几年就是陈皮。'],
    },
  },
  {
    id: '018e55f1-d95d-a7ea-0689-2e131c7d9ab9',
    name: '苹果',
    description: '脆生生的，咬一口就有精神',
    rarity: 1,
    food: {
      type: 'apple',
      restores: 1,
      tips: ['苹果和香蕉放在一起，香蕉会熟得更快。', '切开的苹果泡一下淡盐水，就不容易变黄。'],
    },
  },
  {
    id: '018e55f1-d962-01d0-b112-ac5bec5800db',
    name: '草莓',
    description: '要趁新鲜，两口一个',
    rarity: 2,
    food: {
      type: 'strawberry',
      restores: 2,
      tips: ['草莓表面的小点才是它真正的果实。', '草莓吃之前再洗，放得更久。'],
    },
  },
  {
    id: '018e55f1-d962-46d6-c6c6-e15f3ef69f6a',
    name: '西瓜',
    description: '抱着有点沉，吃完浑身凉快',
    rarity: 2,
    food: {
      type: 'watermelon',
      restores: 3,
      tips: ['西瓜九成以上是水，出过汗吃一块正好。', '西瓜切开以后要放冰箱，当天吃完。'],
    },
  },
  {
    id: '018e55f1-d962-80a7-be93-f4e6a3934927',
    name: '香蕉',
    description: '自带包装，最适合放在背包侧袋',
    rarity: 1,
    food: {
      type: 'banana',
      restores: 1,
      tips: ['出发前半小时吃一根香蕉，路上不容易饿。', '长了小黑点的香蕉最甜。'],
    },
  },
];

/**
 * Has no food part and isn't in the list of foods, so findFood can't return it. Backpacks add it
 * by its id instead.
 */
export const rope: PetItem = {
  id: '018e55f1-d963-a191-6364-180c968a149a',
  name: '捆仙绳',
  description: '遇见幻兽时用得上。别担心，绳子很软，不会弄疼它',
  rarity: 3,
};

export const petItems: readonly PetItem[] = [...foods, rope];

/**
 * Throws for an unknown type instead of returning undefined. The fixed backpacks in pets.ts are
 * packed while that module loads, so a misspelled food there fails right at the start.
 */
export function findFood(type: string): PetItem {
  const item = foods.find(({ food }) => food?.type === type);
  if (!item) throw new Error(`There is no food called ${type}`);
  return item;
}
