/*
 * Checks pets, the coin shop, activities and pictures through the sandbox's services. Each test
 * logs in with phone numbers whose prepared data suits its case, such as a newcomer with 20 coins
 * or a collector with more than 60 pets. One login feeds four clients, so what is bought through
 * one service can be checked through another.
 */
import { expect, it } from 'vitest';
import { PeltraService } from '#/proto/gen/peltra/peltra_pb';
import { PetService } from '#/proto/gen/pet_pb';
import { ShelvesService, Status } from '#/proto/gen/shelves_pb';
import { TogetherService } from '#/proto/gen/together_pb';
import { clientOf, logIn } from './testClient.ts';
import { provideSandbox } from './testSandbox.ts';

const sandbox = provideSandbox();

async function enterZoo(cellphone: string) {
  const { sessionId } = await logIn(sandbox.url, cellphone);
  return {
    peltra: clientOf(sandbox.url, PeltraService, sessionId),
    pets: clientOf(sandbox.url, PetService, sessionId),
    shop: clientOf(sandbox.url, ShelvesService, sessionId),
    together: clientOf(sandbox.url, TogetherService, sessionId),
  };
}

type Zoo = Awaited<ReturnType<typeof enterZoo>>;

/**
 * The amount is a string, hence the comparisons with '0' and '200'.
 */
const readCoins = async ({ shop }: Zoo) => (await shop.callGetWallet()).wallet?.amount?.value;

/**
 * Maps the name of an item type to its number, so a whole backpack can be compared at once.
 */
const countItems = async ({ pets }: Zoo) =>
  Object.fromEntries(
    (await pets.callListBackpackItems()).items.map(({ itemType, number }) => [
      itemType?.name,
      number,
    ]),
  );

it('sells no more than the coins cover, also for fast taps', async () => {
  const newcomer = await enterZoo('13700000001');
  expect((await newcomer.pets.callListMyPets()).pets).toEqual([]);
  const before = await countItems(newcomer);
  const { shelvesGoods } = await newcomer.shop.callListShelvesGoods();
  // At a price of 10, the newcomer's 20 coins cover two of the six purchases below.
  const goods = shelvesGoods.find(({ bundlePrice }) => bundlePrice?.value === '10');
  const item = goods?.choice.case === 'itemType' ? goods.choice.value.name : '';

  // All six requests start before the first answer is awaited, so they compete for the same coins.
  const taps = Array.from({ length: 6 }, () =>
    newcomer.shop.callCreateGoodsExchange({ shelvesGoodsId: goods?.id, count: 1 }),
  );
  // Four of the purchases have to fail, and Promise.all would reject at the first of them.
  const results = await Promise.allSettled(taps);
  expect(results.filter(({ status }) => status === 'fulfilled')).toHaveLength(2);
  expect(await readCoins(newcomer)).toBe('0');
  // Two purchases of five pieces each add 10. Comparing the whole backpack also shows that no
  // other item has changed.
  expect(await countItems(newcomer)).toEqual({ ...before, [item]: (before[item] ?? 0) + 10 });
});

it('adds the coins after the payment, and only once', async () => {
  const buyer = await enterZoo('13700000002');
  const { plans } = await buyer.shop.callListPeltraCoinExchangePlans();
  const planId = plans.find(({ peltraCoinCount }) => peltraCoinCount === 180)?.id;
  const { orderId } = await buyer.shop.callCreatePeltraCoinPurchaseOrder({ planId });
  const link = await buyer.peltra.callPayOrder({
    orderId,
    choice: { case: 'alipayH5', value: {} },
  });
  expect(link.choice.value).toMatchObject({ alipayH5Url: expect.stringContaining(orderId) });
  const stranger = await enterZoo('13700000003');
  // An order of somebody else is answered like one that doesn't exist.
  await expect(stranger.peltra.callPayOrder({ orderId })).rejects.toMatchObject({ status: 404 });

  // These requests carry no session: the order id alone names the payment.
  const ask = (name: string) =>
    fetch(`${sandbox.url}/pages/${name}`, { method: 'POST', body: JSON.stringify({ orderId }) });
  expect(await (await ask('due-payment')).json()).toMatchObject({ price: '16.20' });
  expect(await readCoins(buyer)).toBe('20');
  // The second payment is sent after the answer to the first. It gets a 409 and the balance stays
  // at 20 + 180 = 200, not 380.
  expect([(await ask('payment')).status, (await ask('payment')).status]).toEqual([200, 409]);
  expect(await readCoins(buyer)).toBe('200');
});

it('refuses another pet until the open workout is cancelled', async () => {
  const { pets, together } = await enterZoo('13800000004');
  const { pets: all } = await pets.callListMyPets();
  const equipped = (await pets.callGetEquippedPet()).pet;
  // The equipped pet is left out, so that the update asks for a real change.
  const petId = all.find(({ id }) => id !== equipped?.id)?.id;
  await expect(pets.callUpdateEquippedPet({ petId })).rejects.toMatchObject({ status: 412 });

  const activityId = (await together.callGetCurrentActivity()).activity?.id;
  await together.callCancelActivity({ activityId });
  // The phone may have missed the answer.
  await together.callCancelActivity({ activityId });
  expect((await together.callGetCurrentActivity()).activity).toBeUndefined();
  expect((await pets.callUpdateEquippedPet({ petId })).petEquipped?.id).toBe(petId);
  expect((await pets.callGetEquippedPet()).pet?.id).toBe(petId);
  // An empty id takes the pet off without equipping another.
  expect((await pets.callUpdateEquippedPet({ petId: '' })).petEquipped).toBeUndefined();
  expect((await pets.callGetEquippedPet()).pet).toBeUndefined();
});

it('has data for every state of the pages', async () => {
  const [owner, collector] = [await enterZoo('13800000002'), await enterZoo('13800000005')];
  const { pets } = await owner.pets.callListMyPets();
  const moods = new Set(pets.map(({ vitality }) => vitality));
  expect([0, 1, 3, 5].every((vitality) => moods.has(vitality))).toBe(true);
  expect(pets.filter(({ isNew }) => isNew)).toHaveLength(1);

  const pagination = { cursor: '', limit: 50 };
  const first = await collector.pets.callListMyPets({ pagination });
  // More than 60 pets don't fit on a page of 50, so this cursor has to work. The set of ids shows
  // that no pet is on both pages.
  const second = await collector.pets.callListMyPets({
    pagination: { cursor: first.nextCursor, limit: 50 },
  });
  const ids = [...first.pets, ...second.pets].map(({ id }) => id);
  expect(new Set(ids).size).toBe(ids.length);
  expect(ids.length).toBeGreaterThan(60);

  const { shelvesGoods } = await owner.shop.callListShelvesGoods();
  const states = new Set(shelvesGoods.map(({ status }) => status));
  expect(states).toEqual(new Set([Status.RELEASED, Status.PREPARING, Status.OFF_SHELF]));
});

it('draws every picture that it names', async () => {
  const owner = await enterZoo('13800000002');
  const answers = [
    await owner.pets.callListPetCompendium(),
    (await owner.together.callGetConfig()).petConfig,
    await owner.shop.callListPeltraCoinExchangePlans(),
  ];
  // Searching the JSON text finds the addresses at any depth of the answers, and the set keeps
  // each from being fetched twice.
  const addresses = [...new Set(JSON.stringify(answers).match(/http[^"]+\/pictures\/[^"]+/g))];
  // Without this minimum, a pattern that finds nothing would let the test pass with no picture
  // checked.
  expect(addresses.length).toBeGreaterThan(100);
  const missing = [];
  for (const address of addresses) if (!(await fetch(address)).ok) missing.push(address);
  expect(missing).toEqual([]);
});
