/*
 * Loads the pets for the strip of a profile, either the user's own or the species of the
 * compendium. For own pets, the configuration, the equipped pet and the pages of pets are
 * requested at the same time and then joined into views.
 */
import { petClient } from '#/data/clients';
import type { Pet } from '#/proto/gen/pet_pb';
import type { PetProfileSource } from '../routes';
import { findEquippedPetId, loadCompendium } from '../shared/petCalls';
import { buildCompendiumEntryView, buildMyPetView, type MyPetView } from '../shared/petViews';
import { loadPetConfig } from '../shared/togetherConfig';

const pageSize = 50;

/** Loads the pets of the strip. For the user's own pets, it loads pages until `wantedId` is found. */
export async function loadPets(source: PetProfileSource, wantedId: string): Promise<MyPetView[]> {
  if (source === 'myPets') return loadMyPets(wantedId);
  if (source === 'other') return [];
  return (await loadCompendium()).items.map(buildCompendiumEntryView);
}

async function loadMyPets(wantedId: string): Promise<MyPetView[]> {
  // A failure of the configuration or of a page rejects the whole load, but a failed search for
  // the equipped pet gives "".
  const [config, equippedPetId, pets] = await Promise.all([
    loadPetConfig(),
    findEquippedPetId(),
    fetchPetsUpTo(wantedId),
  ]);
  return pets.map((pet) => buildMyPetView(pet, config, equippedPetId));
}

async function fetchPetsUpTo(wantedId: string): Promise<Pet[]> {
  const pets: Pet[] = [];
  let cursor = '';
  // The first request has an empty cursor, and an empty next cursor ends the loop. An id that none
  // of the pets has loads all pages.
  do {
    const pagination = { cursor, limit: pageSize };
    const page = await petClient().callListMyPets({ pagination });
    pets.push(...page.pets);
    cursor = page.nextCursor;
  } while (cursor && !pets.some(({ id }) => id === wantedId));
  return pets;
}
