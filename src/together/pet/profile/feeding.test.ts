/*
 * Checks the rules of feeding: which favourites are offered, which of them counts as chosen, and
 * what the feeding button leads to. The backpack is built from a map of food type to count, so
 * each case shows only the numbers that matter to it.
 */
import { expect, it } from 'vitest';
import type { MyPetView } from '../shared/petViews';
import { type Food, type FoodChoice, findChosenFood, listFavorites, planFeeding } from './feeding';

/**
 * The item id gets "a " in front of the type, so code that mixes up item ids and food type ids
 * fails here.
 */
const store = (number: Record<string, number>): Food[] =>
  Object.entries(number).map(([type, count]) => ({
    itemTypeId: `a ${type}`,
    foodTypeId: type,
    name: type,
    iconUrl: '',
    number: count,
    restored: 1,
  }));

function describePet(vitality: number, ...favorites: string[]) {
  // The cast allows a pet with just the fields that feeding reads; the others are undefined at run
  // time.
  const favoriteFoods = favorites.map((name) => ({ foodTypeId: name, name, iconUrl: '' }));
  return { vitality, species: { favoriteFoods } } as MyPetView;
}

it('offers the favourite foods that are in the backpack, the last in the list first', () => {
  const foods = store({ 苹果: 2, 西瓜: 4, 橘子: 1, 香蕉: 0 });
  // The reversed favourites are 苹果, 香蕉 and 橘子. 香蕉 drops out because its count is 0, and 西瓜 is no
  // favourite.
  const names = listFavorites(describePet(2, '橘子', '香蕉', '苹果'), foods).map(
    ({ name }) => name,
  );
  expect(names).toEqual(['苹果', '橘子']);
});

it.each<[string, FoodChoice, string | undefined]>([
  ['the first food without a choice', undefined, 'a 苹果'],
  ['the chosen food', 'a 橘子', 'a 橘子'],
  ['the first food when the chosen one is used up', 'a 西瓜', 'a 苹果'],
  ['nothing after the choice is cleared', '', undefined],
])('selects %s', (_, choice, chosen) => {
  expect(findChosenFood(store({ 苹果: 2, 橘子: 1 }), choice)?.itemTypeId).toBe(chosen);
});

const isFull = 'ta已经活力满满咯~';
it.each<[string, MyPetView, Food[], FoodChoice, object]>([
  ['feeds a hungry pet', describePet(4, '苹果'), store({ 苹果: 1 }), undefined, { kind: 'feed' }],
  [
    "doesn't feed a pet with full vitality",
    describePet(5, '苹果'),
    store({ 苹果: 1 }),
    undefined,
    { kind: 'leave', message: isFull },
  ],
  [
    'asks for a choice',
    describePet(0, '苹果'),
    store({ 苹果: 1 }),
    '',
    { kind: 'ask', message: '选择要喂养的食物' },
  ],
  [
    'names the missing foods',
    describePet(0, '苹果', '橘子'),
    [],
    undefined,
    { kind: 'leave', message: '背包里没有ta喜欢的苹果和橘子哦~' },
  ],
])('%s', (_, pet, favorites, choice, step) => {
  expect(planFeeding(pet, favorites, choice)).toMatchObject(step);
});
