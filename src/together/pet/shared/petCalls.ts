import { petClient } from '#/data/clients';
import { tellChange } from '#/services/changes';
import { buildPetSpeciesView, type PetSpeciesView } from './petViews';
import { loadPetConfig } from './togetherConfig';

/** Without an answer no pet counts as taken along. */
export async function findEquippedPetId(): Promise<string> {
  try {
    const { pet } = await petClient().callGetEquippedPet();
    return pet?.id ?? '';
  } catch (error) {
    console.debug('nobody knows which pet is taken along:', error);
    return '';
  }
}

/** Nobody waits for it: who misses it sees the mark again, and the next look takes it away. */
export async function markPetAsOld(petId: string): Promise<void> {
  try {
    await petClient().callUpdatePet({ petId, markAsOld: true });
    tellChange('pet', petId);
  } catch (error) {
    console.debug('the pet stays new:', error);
  }
}

export interface Compendium {
  items: PetSpeciesView[];
  collectedCount: number;
  totalCount: number;
}

export async function loadCompendium(): Promise<Compendium> {
  const [config, answer] = await Promise.all([
    loadPetConfig(),
    petClient().callListPetCompendium(),
  ]);
  return {
    items: answer.petSpecies.map((species) =>
      buildPetSpeciesView(species, config, answer.collectedPetSpeciesIds),
    ),
    collectedCount: answer.collectedPetSpeciesCount,
    totalCount: answer.totalPetSpeciesCount,
  };
}
