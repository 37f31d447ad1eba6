import { type Timestamp, timestampMs } from '@bufbuild/protobuf/wkt';

/** So long before the start nobody moves up from the waiting list any more. */
const waitingEndsBeforeMs = 3 * 3_600_000;

/** A start that isn't known ends no waiting. */
export const hasWaitingEnded = (startTime: Timestamp | undefined, now: Date): boolean =>
  startTime !== undefined && timestampMs(startTime) - waitingEndsBeforeMs <= now.getTime();
