/** The kinds of data whose changes pages tell each other. */
export type Subject =
  'campaign' | 'club' | 'merchant' | 'order' | 'person' | 'pet' | 'route' | 'workout';

interface Change {
  subject: Subject;
  id: string;
}

const changes: Change[] = [];
const followers = new Set<(change: Change) => void>();

export const countChanges = (): number => changes.length;

/** The ids of the items that have changed since `countChanges` returned this count. */
export const listChangesSince = (count: number, subject: Subject): string[] => [
  ...new Set(
    changes.slice(count).flatMap((change) => (change.subject === subject ? change.id : [])),
  ),
];

/**
 * Refreshes the pages below that show the item. Call it after each attempt, also a failed one: without an answer, the
 * change may still have happened. `id` is that of the post, club, order, person, pet, route or workout. A merchant has
 * the id of the person.
 */
export function tellChange(subject: Subject, id: string): void {
  const change = { subject, id };
  changes.push(change);
  for (const follow of followers) follow(change);
}

/** For caches. Pages use `useRefreshAfterChange`. Returns the function that removes the listener. */
export function followChanges(follow: (change: Change) => void): () => void {
  followers.add(follow);
  return () => {
    followers.delete(follow);
  };
}
