export const logFolder = 'together';

/** What the page asks of the thread that writes. */
export type LogOrder = { kind: 'append'; path: string; line: string } | { kind: 'forget' };
