import { metresBetween, type Position } from '../map/ground.ts';
import { newBlock } from '../world/follows.ts';
import type { WorldDatabase } from '../world/index.ts';
import { hours } from '../world/time.ts';

/** Where somebody was last, as their phone has told it. */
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
const farthestMetres = 5000;
const mostPeopleNearby = 50;
/** A phone that has said nothing for so long is somewhere else by now. */
const longestSilence = hours(1 / 4);

/**
 * Where everybody is, whether a phone tells it or a walker of the sandbox. It ends with the process: who
 * is still there tells it again.
 */
export class Positions {
  private readonly places = new Map<string, Whereabouts>();
  /** By the person who is in it. */
  private readonly workouts = new Map<string, string>();
  private readonly followers = new Set<(personId: string) => void>();

  constructor(private readonly database: Pick<WorldDatabase, 'blocks'>) {}

  place(personId: string, whereabouts: Whereabouts): void {
    this.places.set(personId, whereabouts);
    this.tell(personId);
  }

  /** For somebody who no longer wants to be seen, or has left. */
  forget(personId: string): void {
    if (this.places.delete(personId)) this.tell(personId);
  }

  find(personId: string, now = Date.now()): Whereabouts | undefined {
    const whereabouts = this.places.get(personId);
    return whereabouts && now - whereabouts.time <= longestSilence ? whereabouts : undefined;
  }

  beginWorkout(personId: string, workoutId: string): void {
    this.workouts.set(personId, workoutId);
    this.tell(personId);
  }

  endWorkout(personId: string): void {
    if (this.workouts.delete(personId)) this.tell(personId);
  }

  /** Its id is the phone's own. */
  findWorkout(personId: string): string | undefined {
    return this.workouts.get(personId);
  }

  /** Strangers see each other only while both are in a workout and tell where they are. The nearest come first. */
  listPeopleNear(personId: string, now = Date.now()): PersonNearby[] {
    const own = this.find(personId, now);
    if (!own || !this.workouts.has(personId)) return [];
    return [...this.workouts.keys()]
      .flatMap((id) => {
        const isHidden = id === personId || this.haveParted(id, personId);
        const other = isHidden ? undefined : this.find(id, now);
        return other ? { ...other, personId: id, metres: metresBetween(own.at, other.at) } : [];
      })
      .filter(({ metres }) => metres <= farthestMetres)
      .sort((one, other) => one.metres - other.metres)
      .slice(0, mostPeopleNearby);
  }

  /** One of them has blocked the other. */
  private haveParted(one: string, other: string): boolean {
    const { blocks } = this.database;
    return Boolean(
      blocks.get(newBlock(one, other, 0).id) ?? blocks.get(newBlock(other, one, 0).id),
    );
  }

  /** Calls whenever somebody has moved, come or gone, until the function that it answers is called. */
  follow(listener: (personId: string) => void): () => void {
    this.followers.add(listener);
    return () => this.followers.delete(listener);
  }

  private tell(personId: string): void {
    for (const listener of [...this.followers]) listener(personId);
  }
}

const allPositions = new WeakMap<object, Positions>();

/** Those of a world. */
export function positionsOf(database: WorldDatabase): Positions {
  const positions = allPositions.get(database) ?? new Positions(database);
  allPositions.set(database, positions);
  return positions;
}
