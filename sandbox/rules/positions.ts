import { metresBetween, type Position } from '../map/ground.ts';
import { newBlock } from '../world/follows.ts';
import type { WorldDatabase } from '../world/index.ts';
import { hours } from '../world/time.ts';

/** The last position that a person's phone has sent. */
export interface Whereabouts {
  readonly at: Position;
  readonly time: number;
  readonly elevationMeter: number;
  /** Metres per second. */
  readonly speed: number;
}

interface PersonNearby extends Whereabouts {
  readonly personId: string;
  readonly metres: number;
}

/** Strangers further away don't see each other. */
const maxMetres = 5000;
const maxPeopleNearby = 50;
/** An older position counts as unknown. */
const maxPositionAge = hours(1 / 4);

/**
 * The positions of people and of the sandbox's walkers. They are only in memory: after a restart, phones send theirs
 * again.
 */
export class Positions {
  private readonly places = new Map<string, Whereabouts>();
  /** Workout ids by person. */
  private readonly workouts = new Map<string, string>();
  private readonly followers = new Set<(personId: string) => void>();

  constructor(private readonly database: Pick<WorldDatabase, 'blocks'>) {}

  place(personId: string, whereabouts: Whereabouts): void {
    this.places.set(personId, whereabouts);
    this.tell(personId);
  }

  /** For people who hide or have left. */
  forget(personId: string): void {
    if (this.places.delete(personId)) this.tell(personId);
  }

  find(personId: string, now = Date.now()): Whereabouts | undefined {
    const whereabouts = this.places.get(personId);
    return whereabouts && now - whereabouts.time <= maxPositionAge ? whereabouts : undefined;
  }

  beginWorkout(personId: string, workoutId: string): void {
    this.workouts.set(personId, workoutId);
    this.tell(personId);
  }

  endWorkout(personId: string): void {
    if (this.workouts.delete(personId)) this.tell(personId);
  }

  /** Returns the id that the phone gave the workout. */
  findWorkout(personId: string): string | undefined {
    return this.workouts.get(personId);
  }

  /** Nearest first. People see strangers only while both are in a workout and share their position. */
  listPeopleNear(personId: string, now = Date.now()): PersonNearby[] {
    const own = this.find(personId, now);
    if (!own || !this.workouts.has(personId)) return [];
    return [...this.workouts.keys()]
      .flatMap((id) => {
        const isHidden = id === personId || this.hasBlock(id, personId);
        const other = isHidden ? undefined : this.find(id, now);
        return other ? { ...other, personId: id, metres: metresBetween(own.at, other.at) } : [];
      })
      .filter(({ metres }) => metres <= maxMetres)
      .sort((one, other) => one.metres - other.metres)
      .slice(0, maxPeopleNearby);
  }

  /** Whether one of them has blocked the other. */
  private hasBlock(one: string, other: string): boolean {
    const { blocks } = this.database;
    return Boolean(
      blocks.get(newBlock(one, other, 0).id) ?? blocks.get(newBlock(other, one, 0).id),
    );
  }

  /** Calls the listener when a person moves, comes or goes. Returns a function that removes it. */
  follow(listener: (personId: string) => void): () => void {
    this.followers.add(listener);
    return () => this.followers.delete(listener);
  }

  private tell(personId: string): void {
    for (const listener of [...this.followers]) listener(personId);
  }
}

const allPositions = new WeakMap<object, Positions>();

/** One instance for each database. */
export function positionsOf(database: WorldDatabase): Positions {
  const positions = allPositions.get(database) ?? new Positions(database);
  allPositions.set(database, positions);
  return positions;
}
