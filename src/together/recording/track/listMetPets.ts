import { type Coordinates, coordinateFromLatLngMessage } from '#/platform/location/geoPoint';
import type { PetActivitySummary, PetSpecies } from '#/proto/gen/pet_pb';
import type { Event } from '#/proto/gen/together_pb';
import { findShareAt } from './cutWay';

/** A pet that the person met during the workout. */
export interface MetPet {
  id: string;
  name: string;
  picture: string;
  position: Coordinates;
  /** The share of the track before the pet. */
  share: number;
}

type Meeting = Omit<MetPet, 'share'> & { rarity: number };

/** Caught pets, and pets that were only seen. */
export function listMetPets(
  events: readonly Event[],
  summary: PetActivitySummary | undefined,
  way: readonly Coordinates[][],
): MetPet[] {
  const caught = (summary?.capturedPets ?? []).flatMap(({ pet, captureLocationGcj02: at }) => {
    const { id = '', species, nickname } = pet ?? {};
    return species && at ? describeMeeting(id, species, at, nickname) : [];
  });
  const free = listFreePets(events).sort((one, other) => other.rarity - one.rarity);
  // The events repeat a pet many times. Keep one pet for each place, the rarest.
  const others = free.filter((pet, index) =>
    [...caught, ...free.slice(0, index)].every((other) => !isSame(pet, other)),
  );
  return (
    [...others, ...caught]
      // Pets further south are drawn in front.
      .sort((one, other) => other.position.latitude - one.position.latitude)
      .map(({ rarity: _, ...pet }) => ({ ...pet, share: findShareAt(way, pet.position) }))
  );
}

const listFreePets = (events: readonly Event[]): Meeting[] =>
  events
    .flatMap(({ choice }) => (choice.case === 'attachablePoints' ? choice.value.points : []))
    .flatMap(({ choice }) => {
      if (choice.case !== 'petRefreshPoint') return [];
      const { id, locationGcj02: at, choice: state } = choice.value;
      const species = state.case === 'revealed' ? state.value.petSpecies : undefined;
      return species && at ? describeMeeting(id, species, at) : [];
    });

const describeMeeting = (
  id: string,
  { name, rarity, assets }: PetSpecies,
  at: Parameters<typeof coordinateFromLatLngMessage>[0],
  nickname = name,
): Meeting => ({
  id,
  rarity,
  name: nickname,
  picture: assets?.pictureOnMap ?? '',
  position: coordinateFromLatLngMessage(at),
});

const isSame = (one: Meeting, { id, position }: Meeting): boolean =>
  one.id === id ||
  (one.position.latitude === position.latitude && one.position.longitude === position.longitude);
