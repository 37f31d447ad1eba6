/** What people do on one page changes what others show. */
export type Subject =
  'campaign' | 'club' | 'merchant' | 'order' | 'person' | 'pet' | 'route' | 'workout';

interface Change {
  subject: Subject;
  id: string;
}

const changes: Change[] = [];
const followers = new Set<(change: Change) => void>();

export const countChanges = (): number => changes.length;

/** The ids of what has changed since the count was taken. */
export const listChangesSince = (count: number, subject: Subject): string[] => [
  ...new Set(
    changes.slice(count).flatMap((change) => (change.subject === subject ? change.id : [])),
  ),
];

/**
 * For each try of an action, also a failed one: after a refusal, or without an answer, other pages are out of
 * date just as well. Pages beneath ask anew when the person is back. The id is that of the post, club, order,
 * person, pet, route or workout; a merchant has that of the person.
 */
export function tellChange(subject: Subject, id: string): void {
  const change = { subject, id };
  changes.push(change);
  for (const follow of followers) follow(change);
}

/**
 * For what is kept about a subject; pages use `useRefreshAfterChange`. Returns the way to stop following.
 */
export function followChanges(follow: (change: Change) => void): () => void {
  followers.add(follow);
  return () => {
    followers.delete(follow);
  };
}
