import type { ListBackpackItemsResponse_Item as BackpackItem } from '#/proto/gen/pet_pb';
import { type MyPetView, maxVitality } from '../shared/petViews';

/** Something in the backpack that pets eat. */
export interface Food {
  itemTypeId: string;
  foodTypeId: string;
  name: string;
  iconUrl: string;
  number: number;
  /** What one of them adds to a pet's vitality. */
  restored: number;
}

export function listFoods(backpack: readonly BackpackItem[]): Food[] {
  return backpack.flatMap(({ itemType, number }) => {
    if (itemType?.choice.case !== 'vitalityItem') return [];
    const { id: itemTypeId, name, iconUrl } = itemType;
    const { foodTypeId, vitalityRestored: restored } = itemType.choice.value;
    return { itemTypeId, foodTypeId, name, iconUrl, number, restored };
  });
}

/** What is there of the pet's favourites; the last one that the pet names comes first. */
export const listFavorites = ({ species }: MyPetView, foods: readonly Food[]): Food[] =>
  species.favoriteFoods
    .toReversed()
    .flatMap(({ foodTypeId }) =>
      foods.filter((food) => food.foodTypeId === foodTypeId && food.number > 0),
    );

/** The item type that the person has chosen, "" for none at all, nothing before they choose. */
export type FoodChoice = string | undefined;

/** Until the person chooses, and when their choice is used up, it is the first food. */
export function findChosenFood(favorites: readonly Food[], choice: FoodChoice): Food | undefined {
  if (choice === '') return undefined;
  return favorites.find(({ itemTypeId }) => itemTypeId === choice) ?? favorites[0];
}

/** The backpack after one of the `eaten` food. */
export const takeOne = (eaten: Food, foods: readonly Food[] = []): Food[] =>
  foods.map((food) =>
    food.itemTypeId === eaten.itemTypeId ? { ...food, number: eaten.number - 1 } : food,
  );

/** There is less of the food in the backpack than before. */
export const isEaten = ({ itemTypeId, number }: Food, foods: readonly Food[] = []): boolean =>
  !foods.some((food) => food.itemTypeId === itemTypeId && food.number >= number);

type FeedingStep =
  | { kind: 'feed'; food: Food }
  /** Nothing is eaten, and the backpack stays open or not. */
  | { kind: 'ask' | 'leave'; message: string };

/** What a tap on the feeding button does while the backpack lies open. */
export function planFeeding(
  pet: MyPetView,
  favorites: readonly Food[],
  choice: FoodChoice,
): FeedingStep {
  if (pet.vitality >= maxVitality) return { kind: 'leave', message: 'ta已经活力满满咯~' };
  if (favorites.length === 0) return { kind: 'leave', message: describeMissingFood(pet) };
  const food = findChosenFood(favorites, choice);
  return food ? { kind: 'feed', food } : { kind: 'ask', message: '选择要喂养的食物' };
}

export function describeMissingFood({ species }: MyPetView): string {
  const names = species.favoriteFoods.map(({ name }) => name).join('和');
  return `背包里没有ta喜欢的${names || '食物'}哦~`;
}
