import { type Timestamp, timestampFromMs } from '@bufbuild/protobuf/wkt';

/** Times are counted in milliseconds; messages carry them as time stamps. */
export const hours = (count: number) => Math.round(count * 3_600_000);
export const days = (count: number) => hours(count * 24);

export const toTimestamp = (milliseconds: number): Timestamp => timestampFromMs(milliseconds);
