/*
 * Runs the view model against a sandbox server, with real requests for loading, feeding, carrying
 * and renaming. Each test logs in, builds its models through open and awaits their loads before it
 * checks anything. The models are collected in one list, so that they can be disposed of after the
 * test.
 */
import 'fake-indexeddb/auto';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { petClient } from '#/data/clients';
import { requestContext } from '#/data/requestContext';
import { getToastState } from '#/widgets/toast/toasts';
import { logIn } from '../../../../sandbox/testClient';
import { provideSandbox } from '../../../../sandbox/testSandbox';
import type { MyPetView } from '../shared/petViews';
import type { Food } from './feeding';
import { PetProfileViewModel } from './PetProfileViewModel';

const sandbox = provideSandbox(beforeEach, afterEach);
let models: PetProfileViewModel[] = [];

async function enterAs(cellphone: string): Promise<void> {
  requestContext.initRequestContext(`${sandbox.url}/api/`);
  requestContext.setApiToken((await logIn(sandbox.url, cellphone)).sessionId);
}

function open(args: Omit<ConstructorParameters<typeof PetProfileViewModel>[0], 'source'>) {
  const model = new PetProfileViewModel({ source: 'myPets', ...args });
  models.push(model);
  return model;
}

/**
 * Waits for both loads before opening, because feed does nothing while the foods are still
 * loading.
 */
async function openBackpack(nickname: string): Promise<PetProfileViewModel> {
  const { pets } = await petClient().callListMyPets({});
  const model = open({ petId: pets.find((pet) => pet.nickname === nickname)?.id ?? '' });
  await Promise.all([model.reloadPets(), model.loadFoods()]);
  model.openBackpack();
  return model;
}

/**
 * Reads the pet anew on each call. The model replaces a changed pet with a copy, so a pet kept in
 * a variable would show old values.
 */
const pet = (model: PetProfileViewModel) => model.selectedPet as MyPetView;
const count = (model: PetProfileViewModel) =>
  Object.fromEntries(model.favorites.map(({ name, number }) => [name, number]));

afterEach(() => {
  for (const model of models) model.dispose();
  models = [];
  vi.restoreAllMocks();
});

it('finds a pet beyond the first page, and keeps the old one if nothing can be loaded', async () => {
  await enterAs('13800000005');
  let cursor = '';
  let lastId = '';
  do {
    const page = await petClient().callListMyPets({ pagination: { cursor, limit: 50 } });
    cursor = page.nextCursor;
    lastId = page.pets.at(-1)?.id ?? '';
  } while (cursor);
  const model = open({ petId: lastId });
  await model.reloadPets();
  expect(model.pets.length).toBeGreaterThan(50);
  expect(model.selectedPet?.petId).toBe(lastId);

  requestContext.initRequestContext('http://127.0.0.1:9/api/');
  // This model can't reach a server, so the pet passed in is all it has. The check with toBe
  // demands the very same object after the failed load.
  const unlucky = open({ petId: lastId, pet: pet(model) });
  await unlucky.reloadPets();
  expect(unlucky.selectedPet).toBe(pet(model));
  expect(unlucky.hasLoadFailed).toBe(true);
});

it('takes the food from the backpack, continues with the next one, and stops when the pet is full', async () => {
  await enterAs('13800000002');
  const model = await openBackpack('火柿子');
  const [melon, orange] = model.favorites as [Food, Food];
  expect(count(model)).toEqual({ 西瓜: 2, 橘子: 12 });
  expect(model.chosenFood).toBe(melon);

  // The choice changes while the meal is under way. The melon is still the one eaten, 2 to 1,
  // because feed picks the food before it waits.
  const meal = model.feed(pet(model));
  model.chooseFood(orange);
  await meal;
  expect(count(model)).toEqual({ 西瓜: 1, 橘子: 12 });
  expect(pet(model).vitality).toBe(4);

  // The last melon goes from 1 to 0 and leaves the favourites, so the orange becomes the chosen
  // food.
  model.chooseFood(melon);
  await model.feed(pet(model));
  expect(count(model)).toEqual({ 橘子: 12 });
  expect(model.chosenFood?.name).toBe('橘子');
  expect(pet(model).portraitUrl).toContain('happy');

  await model.feed(pet(model));
  expect(model.isFeeding).toBe(false);
  expect(getToastState().toast?.text).toBe('ta已经活力满满咯~');
});

it('finds out the result after a lost answer', async () => {
  await enterAs('13800000002');
  const model = await openBackpack('火柿子');
  const toast = () => getToastState().toast?.text;
  const { fetch } = globalThis;
  const line = { isCut: false };
  vi.spyOn(globalThis, 'fetch').mockImplementation(async (...request) => {
    // With the line intact, an action reaches the server and only its answer is lost. With the
    // line cut, it is not even sent. Loads pass through in both cases, so the model can look up
    // what happened.
    const isAction = /FeedPet|Update/.test(String(request[0]));
    const answer = isAction && line.isCut ? undefined : await fetch(...request);
    if (isAction || !answer) throw new TypeError('no answer');
    return answer;
  });
  await model.feed(pet(model));
  expect(model.meal?.name).toBe('西瓜');
  // The reloaded backpack already holds one melon when the model subtracts the meal. Still 1 here
  // means that the piece isn't taken off twice.
  expect(count(model)).toEqual({ 西瓜: 1, 橘子: 12 });
  expect(pet(model).vitality).toBe(4);

  expect(await model.carry(pet(model))).toBe(true);
  expect(await model.rename(pet(model), '小火球')).toBe(true);
  expect(toast()).toBe('更改成功');

  line.isCut = true;
  await model.feed(pet(model));
  expect(toast()).toBe('喂养失败');
  expect(count(model)).toEqual({ 西瓜: 1, 橘子: 12 });
  expect(await model.carry(pet(model))).toBe(false);
  expect(await model.rename(pet(model), '火柿子')).toBe(false);
  // A successful removal makes carry resolve with false as well, so only isEquipped proves that
  // nothing has changed.
  expect(pet(model)).toMatchObject({ nickname: '小火球', isEquipped: true });
});
