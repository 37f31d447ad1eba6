import { ApiCallError } from '#/data/errors';

const causeMark = 'cause:';

/** Why the papers were not accepted; nothing when they have never been looked at. */
export function readRefusal(error: unknown): string | undefined {
  if (!(error instanceof ApiCallError)) return undefined;
  const { message, httpStatus } = error;
  if (message.includes(causeMark)) return message.split(causeMark)[1];
  return httpStatus === 400 || httpStatus === 422 ? message : undefined;
}
