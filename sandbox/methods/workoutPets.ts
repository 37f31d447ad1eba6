/*
 * Adds pets to a workout: what the caught ones brought, where they were found, and one "shy" pet
 * that got away. Places aren't stored with the pets but worked out from the location events by
 * comparing times. The summary and the added event both ask hasShyPet, so the number of pets met
 * agrees with the events shown.
 */
import { create, type MessageInitShape } from '@bufbuild/protobuf';
import { timestampMs } from '@bufbuild/protobuf/wkt';
import type { PetActivitySummarySchema } from '#/proto/gen/pet_pb';
import { type Event, EventSchema } from '#/proto/gen/together_pb';
import type { Call } from '../call.ts';
import { describePosition } from '../map/ground.ts';
import { seededRandom } from '../random.ts';
import { countExperience } from '../rules/pets.ts';
import { listCaughtPets } from '../rules/workouts.ts';
import { species } from '../world/petSpecies.ts';
import { fullVitality } from '../world/pets.ts';
import { toTimestamp } from '../world/time.ts';
import type { Workout } from '../world/workouts.ts';
import { describePet, describeSpecies } from './pets.ts';
import { toPosition } from './routes.ts';

/** The gains of the pet that came along, and the pets that the person found, each with its place. */
export function describePetSummary(
  workout: Workout,
  events: readonly Event[],
  call: Call,
): MessageInitShape<typeof PetActivitySummarySchema> {
  const steps = listSteps(events);
  const caught = listCaughtPets(call.database, workout);
  // Takes the last step at or before the given time, which needs steps in order of time. With
  // steps at 10, 20 and 30, a pet caught at 25 gets the place of step 20. One caught at 5, before
  // the first step, gets that of step 10. Without steps there is no place.
  const findPlace = (time: number) => steps.findLast((step) => step.time <= time) ?? steps[0];
  // Gains stored with the workout win, even if they are 0. Otherwise they are derived from the
  // caught pets, with vitality capped at fullVitality. Two caught pets make three encounters if
  // there is a shy one.
  return {
    // Pets are only found by people who carry one.
    experienceGained:
      workout.petExperience ?? (caught.length > 0 ? countExperience(workout.meters) : 0),
    vitalityGained: workout.petVitality ?? Math.min(caught.length, fullVitality),
    encounteredPetCount: caught.length + (hasShyPet(workout, call) ? 1 : 0),
    capturedPets: caught.map((pet) => ({
      pet: describePet(pet, call),
      captureLocationGcj02: findPlace(pet.obtainedAt)?.place,
    })),
  };
}

/** Recorded workouts don't say which pets were missed. Only the sandbox's own workouts have one. */
const hasShyPet = (workout: Workout, { database }: Call): boolean =>
  !workout.recording && listCaughtPets(database, workout).length > 0;

/** Adds the event of a pet that the person passed but didn't catch. */
export function addShyPet(workout: Workout, events: readonly Event[], call: Call): Event[] {
  if (!hasShyPet(workout, call)) return [...events];
  // The seed contains the workout's id, so the same workout shows the same shy pet at the same
  // place whenever it is opened.
  const random = seededRandom(`shy pet ${workout.id}`);
  const steps = listSteps(events);
  // Picks from the first third of the steps, rounded up: the first 4 of 10.
  const { time, place } = random.pick(steps.slice(0, Math.ceil(steps.length / 3)));
  const caught = listCaughtPets(call.database, workout).map(({ speciesId }) => speciesId);
  // Leaves out the caught species, so the pet that got away is of a kind not caught on this
  // workout.
  const petSpecies = random.pick(species.filter(({ id }) => !caught.includes(id)));
  const petRefreshPoint = {
    id: `shy-${workout.id}`,
    locationGcj02: place,
    choice: {
      case: 'revealed' as const,
      value: { petSpecies: describeSpecies(petSpecies, call) },
    },
  };
  const points = [{ choice: { case: 'petRefreshPoint' as const, value: petRefreshPoint } }];
  const meeting = create(EventSchema, {
    timestamp: toTimestamp(time),
    choice: { case: 'attachablePoints', value: { points } },
  });
  // The new event has the time of a location event. The sort is stable, so it lands behind that
  // event.
  return [...events, meeting].toSorted((one, other) => timeOf(one) - timeOf(other));
}

/**
 * Events without a timestamp count as 0 and come first when sorted.
 */
const timeOf = ({ timestamp }: Event) => (timestamp ? timestampMs(timestamp) : 0);

/**
 * Keeps only the location events that have a position; other events yield nothing.
 */
const listSteps = (events: readonly Event[]) =>
  events.flatMap((event) => {
    const { choice } = event;
    const record = choice.case === 'locationUpdated' ? choice.value.record : undefined;
    const at = toPosition(record?.locationWgs84);
    return at ? [{ time: timeOf(event), place: describePosition(at) }] : [];
  });
