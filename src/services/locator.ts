/**
 * The app's long-lived services, found by key. A feature asks here for what another room offers,
 * so that no feature imports another one's files.
 */
export interface ServiceKey<T> {
  readonly name: string;
  /** Carries the service's type; never set. */
  readonly type?: T;
}

const factories = new Map<string, () => unknown>();
const instances = new Map<string, unknown>();

export function serviceKey<T>(name: string): ServiceKey<T> {
  return { name };
}

/** The factory runs at the first `getService`; its object serves from then on. */
export function registerLazyService<T>(key: ServiceKey<T>, factory: () => T): void {
  if (factories.has(key.name)) throw new Error(`service registered twice: ${key.name}`);
  factories.set(key.name, factory);
}

export function registerService<T>(key: ServiceKey<T>, instance: T): void {
  registerLazyService(key, () => instance);
}

export function getService<T>(key: ServiceKey<T>): T {
  const factory = factories.get(key.name);
  if (!factory) throw new Error(`no such service: ${key.name}`);
  if (!instances.has(key.name)) instances.set(key.name, factory());
  return instances.get(key.name) as T;
}

/** For tests, which register their own. */
export function clearServices(): void {
  factories.clear();
  instances.clear();
}
