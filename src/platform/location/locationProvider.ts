import { getPlatformPermissionStatus } from '../permissions/permissions';
import {
  type CurrentLocation,
  emptyCurrentLocation,
  isEmptyCurrentLocation,
  parseCurrentLocation,
  speedSpanMs,
} from './currentLocation';
import { EventBroadcaster } from './eventBroadcaster';

export interface LocationError {
  code: string;
  message: string;
}

type LocationMode = 'once' | 'continuous';

/** Throttle: a second start in the same mode within this time does nothing. */
const startGuardMs = 15_000;
/** The phone goes on searching afterwards, and listeners get the late fix. */
const fixTimeoutMs = 5_000;
/** Max age of a cached fix. */
const maxFixAgeMs = 180_000;

/** The position of the phone. Never asks for the permission. */
export class LocationProvider {
  readonly currentLocationStream = new EventBroadcaster<CurrentLocation>();
  readonly locationErrorStream = new EventBroadcaster<LocationError>();
  private readonly waiting = new Set<() => void>();
  private lastStart: { mode: LocationMode; time: number } | undefined;
  private watchId: number | undefined;
  /** Not the time of the fix, which may come from another clock. */
  private foundAt = Number.NEGATIVE_INFINITY;
  /** The fixes of the last seconds, for the computed speed, and always the newest one. */
  private fixes: readonly CurrentLocation[] = [];

  /** The last known position, or the empty one. Doesn't wait. */
  get currentLocation(): CurrentLocation {
    return this.currentLocationStream.latestValue ?? emptyCurrentLocation;
  }

  /**
   * Requests a new fix. Returns a recent one at once, otherwise waits a few seconds. Without a fix, returns the last
   * known position or the empty one.
   */
  async getCurrentLocation(): Promise<CurrentLocation> {
    if (!(await this.checkLocationPermission())) return emptyCurrentLocation;
    this.start('once');
    if (!this.isRecent) await this.waitForFix();
    return this.currentLocation;
  }

  /** Like `getCurrentLocation`, but requests a new fix only when there is no recent one. */
  async getCachedCurrentLocation(): Promise<CurrentLocation> {
    return this.isRecent ? this.currentLocation : this.getCurrentLocation();
  }

  /** Emits fixes until `stopLocation`. Returns false without the permission. */
  async startContinuousLocation(): Promise<boolean> {
    if (!(await this.checkLocationPermission())) return false;
    this.start('continuous');
    return true;
  }

  stopLocation(): void {
    this.lastStart = undefined;
    if (this.watchId !== undefined) navigator.geolocation.clearWatch(this.watchId);
    this.watchId = undefined;
  }

  async checkLocationPermission(): Promise<boolean> {
    return (await getPlatformPermissionStatus('geolocation')) === 'granted';
  }

  private get isRecent(): boolean {
    const age = Date.now() - this.foundAt;
    return age >= 0 && age < maxFixAgeMs;
  }

  private start(mode: LocationMode): void {
    // Continuous fixes also answer single requests: don't restart them.
    if (mode === 'once' && this.watchId !== undefined) return;
    const now = performance.now();
    const isGuarded = this.lastStart?.mode === mode && now - this.lastStart.time < startGuardMs;
    if (isGuarded) return;

    this.stopLocation();
    this.lastStart = { mode, time: now };
    const { geolocation } = navigator;
    if (mode === 'once') {
      const options = { maximumAge: 10_000, timeout: startGuardMs };
      geolocation.getCurrentPosition(this.handleLocation, this.handleError, options);
    } else {
      const options = { enableHighAccuracy: true };
      this.watchId = geolocation.watchPosition(this.handleLocation, this.handleError, options);
    }
  }

  private readonly handleLocation = (position: GeolocationPosition): void => {
    const location = parseCurrentLocation(position, this.fixes);
    if (isEmptyCurrentLocation(location)) return;
    const start = location.time.getTime() - speedSpanMs;
    this.fixes = [...this.fixes.filter(({ time }) => time.getTime() >= start), location];
    this.foundAt = Date.now();
    this.currentLocationStream.emit(location);
    this.endWaiting();
  };

  private readonly handleError = (error: GeolocationPositionError): void => {
    // Continuous fixes go on after a timeout, such as in a tunnel, but not without the permission.
    if (this.watchId === undefined) this.lastStart = undefined;
    else if (error.code === error.PERMISSION_DENIED) this.stopLocation();
    this.locationErrorStream.emit({ code: String(error.code), message: error.message });
    this.endWaiting();
  };

  private waitForFix(): Promise<void> {
    return new Promise((resolve) => {
      const timer = setTimeout(end, fixTimeoutMs);
      const { waiting } = this;
      waiting.add(end);
      function end(): void {
        clearTimeout(timer);
        waiting.delete(end);
        resolve();
      }
    });
  }

  private endWaiting(): void {
    for (const end of [...this.waiting]) end();
  }
}

export const locationProvider = new LocationProvider();
