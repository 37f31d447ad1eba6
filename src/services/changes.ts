/** What people do on one page changes what others show. */
export type Subject = 'campaign' | 'club' | 'order' | 'person';

interface Change {
  subject: Subject;
  id: string;
}

const changes: Change[] = [];

export const countChanges = (): number => changes.length;

/** The ids of what has changed since the count was taken. */
export const listChangesSince = (count: number, subject: Subject): string[] => [
  ...new Set(
    changes.slice(count).flatMap((change) => (change.subject === subject ? change.id : [])),
  ),
];

/**
 * For an action that the backend has agreed to: pages beneath ask anew when the person is back. The
 * id is that of the post, club, order or person.
 */
export function tellChange(subject: Subject, id: string): void {
  changes.push({ subject, id });
}
