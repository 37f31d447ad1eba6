import { petClient } from '#/data/clients';
import { tellChange } from '#/services/changes';
import { buildPetSpeciesView, type PetSpeciesView } from './petViews';
import { loadPetConfig } from './togetherConfig';

/** The id of the equipped pet. Empty without one, and after a failure. */
export async function findEquippedPetId(): Promise<string> {
  try {
    const { pet } = await petClient().callGetEquippedPet();
    return pet?.id ?? '';
  } catch (error) {
    console.debug('failed to load the equipped pet:', error);
    return '';
  }
}

/** Removes the "new" mark of a pet. A failure is ignored: the mark stays until the pet is opened again. */
export async function markPetAsOld(petId: string): Promise<void> {
  try {
    await petClient().callUpdatePet({ petId, markAsOld: true });
    tellChange('pet', petId);
  } catch (error) {
    console.debug('failed to remove the "new" mark:', error);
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
