/** What people do on one page changes what others show. */
export type Subject = 'campaign' | 'club' | 'order' | 'person';

const counts = new Map<Subject, number>();

export const countChanges = (subject: Subject): number => counts.get(subject) ?? 0;

/** For an action that the backend has agreed to: pages beneath ask anew when the person is back. */
export function tellChange(subject: Subject): void {
  counts.set(subject, countChanges(subject) + 1);
}
