import { expect, it } from 'vitest';
import { PetService } from '#/proto/gen/pet_pb';
import { ShelvesService } from '#/proto/gen/shelves_pb';
import { TogetherService } from '#/proto/gen/together_pb';
import { clientOf, logIn } from './testClient.ts';
import { provideSandbox } from './testSandbox.ts';

const sandbox = provideSandbox();

async function enterZoo(cellphone: string) {
  const { sessionId } = await logIn(sandbox.url, cellphone);
  const open = <Service extends Parameters<typeof clientOf>[1]>(service: Service) =>
    clientOf(sandbox.url, service, sessionId);
  return { pets: open(PetService), shop: open(ShelvesService), together: open(TogetherService) };
}

it('refuses another pet until every open workout is cancelled', async () => {
  const { pets, together } = await enterZoo('13800000004');
  const all = (await pets.callListMyPets()).pets;
  const equipped = (await pets.callGetEquippedPet()).pet;
  const other = all.find(({ id }) => id !== equipped?.id);
  const petId = other?.id ?? '';
  await expect(pets.callUpdateEquippedPet({ petId })).rejects.toMatchObject({ status: 412 });

  const activityId = (await together.callGetCurrentActivity()).activity?.id ?? '';
  await together.callCancelActivity({ activityId });
  // The phone may have missed the answer.
  await together.callCancelActivity({ activityId });
  expect((await together.callGetCurrentActivity()).activity).toBeUndefined();
  expect((await pets.callUpdateEquippedPet({ petId })).petEquipped?.id).toBe(petId);
  expect((await pets.callGetEquippedPet()).pet?.id).toBe(petId);
});
