export const logFolder = 'together';

/** What the page asks of the thread that writes. Without a path everything is forgotten. */
export type LogOrder =
  { kind: 'append'; path: string; line: string } | { kind: 'forget'; path?: string };
