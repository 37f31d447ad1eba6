import { ApiCallError } from '#/data/errors';

const causeMark = 'cause:';

/** Why the papers were refused. Undefined for any other failure. */
export function readRefusal(error: unknown): string | undefined {
  if (!(error instanceof ApiCallError)) return undefined;
  const { message, httpStatus } = error;
  if (message.includes(causeMark)) return message.split(causeMark)[1];
  return httpStatus === 400 || httpStatus === 422 ? message : undefined;
}
