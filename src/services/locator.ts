/** The app's long-lived services, found by key. So a feature can use another one without an import of its files. */
export interface ServiceKey<T> {
  readonly name: string;
  /** Carries the type of the service. Never set. */
  readonly type?: T;
}

const factories = new Map<string, () => unknown>();
const instances = new Map<string, unknown>();

export function serviceKey<T>(name: string): ServiceKey<T> {
  return { name };
}

/** The first `getService` calls the factory; later calls get the same object. */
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

/** For tests, which register their own services. */
export function clearServices(): void {
  factories.clear();
  instances.clear();
}
