import { petClient } from '#/data/clients';
import { wrapAsViewState } from '#/data/viewState';
import type { Pet } from '#/proto/gen/pet_pb';
import type { PetProfileSource } from '../routes';
import {
  buildCompendiumEntryView,
  buildMyPetView,
  buildPetSpeciesView,
  type MyPetView,
} from '../shared/petViews';
import { loadPetConfig } from '../shared/togetherConfig';

const pageSize = 50;

/** The pets to choose from, with the wanted one among them if there is such a pet at all. */
export async function loadPets(source: PetProfileSource, wantedId: string): Promise<MyPetView[]> {
  if (source === 'myPets') return loadMyPets(wantedId);
  return source === 'compendium' ? loadCompendium() : [];
}

async function loadMyPets(wantedId: string): Promise<MyPetView[]> {
  const [config, equipped, pets] = await Promise.all([
    loadPetConfig(),
    wrapAsViewState(petClient().callGetEquippedPet({})),
    fetchPetsUpTo(wantedId),
  ]);
  const equippedId = equipped.data?.pet?.id ?? '';
  return pets.map((pet) => buildMyPetView(pet, config, equippedId));
}

async function fetchPetsUpTo(wantedId: string): Promise<Pet[]> {
  const pets: Pet[] = [];
  let cursor = '';
  do {
    const pagination = { cursor, limit: pageSize };
    const page = await petClient().callListMyPets({ pagination });
    pets.push(...page.pets);
    cursor = page.nextCursor;
  } while (cursor && !pets.some(({ id }) => id === wantedId));
  return pets;
}

async function loadCompendium(): Promise<MyPetView[]> {
  const [config, { petSpecies, collectedPetSpeciesIds }] = await Promise.all([
    loadPetConfig(),
    petClient().callListPetCompendium({}),
  ]);
  return petSpecies.map((species) =>
    buildCompendiumEntryView(buildPetSpeciesView(species, config, collectedPetSpeciesIds)),
  );
}
