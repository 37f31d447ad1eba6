import { type Timestamp, timestampMs } from '@bufbuild/protobuf/wkt';

/** From this long before the start, nobody moves up from the waiting list. */
const waitingEndsBeforeMs = 3 * 3_600_000;

/** False if the start isn't known. */
export const hasWaitingEnded = (startTime: Timestamp | undefined, now: Date): boolean =>
  startTime !== undefined && timestampMs(startTime) - waitingEndsBeforeMs <= now.getTime();
