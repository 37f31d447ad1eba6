import type { ListBackpackItemsResponse_Item as BackpackItem } from '#/proto/gen/pet_pb';
import { type MyPetView, maxVitality } from '../shared/petViews';

/** A food in the backpack. */
export interface Food {
  itemTypeId: string;
  foodTypeId: string;
  name: string;
  iconUrl: string;
  number: number;
  /** The vitality that one piece restores. */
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

/** Returns the pet's favourite foods in the backpack. The last favourite comes first. */
export const listFavorites = ({ species }: MyPetView, foods: readonly Food[]): Food[] =>
  species.favoriteFoods
    .toReversed()
    .flatMap(({ foodTypeId }) =>
      foods.filter((food) => food.foodTypeId === foodTypeId && food.number > 0),
    );

/** The chosen item type. Undefined before a choice, "" if the user has cleared it. */
export type FoodChoice = string | undefined;

/** Returns the chosen food. Without a choice, or if the food is used up, returns the first one. */
export function findChosenFood(favorites: readonly Food[], choice: FoodChoice): Food | undefined {
  if (choice === '') return undefined;
  return favorites.find(({ itemTypeId }) => itemTypeId === choice) ?? favorites[0];
}

/** Returns the backpack without one piece of the food. */
export const takeOne = (eaten: Food, foods: readonly Food[] = []): Food[] =>
  foods.map((food) =>
    food.itemTypeId === eaten.itemTypeId ? { ...food, number: eaten.number - 1 } : food,
  );

/** Returns true if the backpack has less of the food than before. */
export const isEaten = ({ itemTypeId, number }: Food, foods: readonly Food[] = []): boolean =>
  !foods.some((food) => food.itemTypeId === itemTypeId && food.number >= number);

type FeedingStep =
  | { kind: 'feed'; food: Food }
  /** "ask" keeps the backpack open, "leave" closes it. */
  | { kind: 'ask' | 'leave'; message: string };

/** Decides what the feeding button does while the backpack is open. */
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
