import { petClient } from '#/data/clients';
import { tellChange } from '#/services/changes';

/** Nobody waits for it: who misses it sees the mark again, and the next look takes it away. */
export async function markPetAsOld(petId: string): Promise<void> {
  try {
    await petClient().callUpdatePet({ petId, markAsOld: true });
    tellChange('pet', petId);
  } catch (error) {
    console.debug('the pet stays new:', error);
  }
}
