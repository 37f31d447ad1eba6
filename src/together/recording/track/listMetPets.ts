import { type Coordinates, coordinateFromLatLngMessage } from '#/platform/location/geoPoint';
import type { PetActivitySummary, PetSpecies } from '#/proto/gen/pet_pb';
import type { Event } from '#/proto/gen/together_pb';
import { findShareAt } from './cutWay';

/** A pet that somebody met on their way. */
export interface MetPet {
  id: string;
  name: string;
  picture: string;
  position: Coordinates;
  /** How much of the way was behind them. */
  share: number;
}

type Meeting = Omit<MetPet, 'share'> & { rarity: number };

/** Those that were caught, and those that stayed where they were. */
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
  // The phone hears of a pet many times, and only one has room at a place: the rarest.
  const others = free.filter((pet, index) =>
    [...caught, ...free.slice(0, index)].every((other) => !isSame(pet, other)),
  );
  return (
    [...others, ...caught]
      // Whoever stands further down stands in front.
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
