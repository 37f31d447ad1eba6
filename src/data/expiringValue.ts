/** A cached value that goes stale. */
export interface ExpiringValue<T = unknown> {
  bornTime: Date;
  data: T;
  lifetimeMs: number;
}

export function newExpiringData<T>(
  data: T,
  lifetimeMs: number,
  bornTime = new Date(),
): ExpiringValue<T> {
  return { bornTime, data, lifetimeMs };
}

/** A value from the future counts as expired: the clock was set back, and its age is unknown. */
export function isExpiringDataExpired(value: ExpiringValue, now = new Date()): boolean {
  const age = now.getTime() - value.bornTime.getTime();
  return age < 0 || age >= value.lifetimeMs;
}

export function isExpiringValue(value: unknown): value is ExpiringValue {
  return (
    typeof value === 'object' && value !== null && 'bornTime' in value && 'lifetimeMs' in value
  );
}

/** Stores the local time without a time zone. */
export function expiringValueToJson({ bornTime, data, lifetimeMs }: ExpiringValue): object {
  const localTime = new Date(bornTime.getTime() - bornTime.getTimezoneOffset() * 60_000);
  return { bornTime: localTime.toISOString().slice(0, -1), data, lifetime: lifetimeMs };
}

/** Throws when the stored value has another form. The caller treats it as absent. */
export function parseCacheEntry(json: Record<string, unknown>): ExpiringValue {
  const { bornTime, data, lifetime } = json;
  const born = new Date(typeof bornTime === 'string' ? bornTime : Number.NaN);
  if (Number.isNaN(born.getTime()) || !Number.isInteger(lifetime)) {
    throw new SyntaxError('not an expiring value');
  }
  return { bornTime: born, data, lifetimeMs: lifetime as number };
}
