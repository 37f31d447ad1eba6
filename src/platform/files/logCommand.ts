export const logFolder = 'together';

/** The messages to the log worker. `forget` without a path deletes all logs. */
export type LogCommand =
  { kind: 'append'; path: string; line: string } | { kind: 'forget'; path?: string };
