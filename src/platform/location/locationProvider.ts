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

/** Starts in the same mode that follow each other sooner than this are one. */
const startGuardMs = 15_000;
/** Nobody waits longer for a fix. The phone goes on looking, and a late fix reaches the listeners. */
const longestWaitMs = 5_000;
/** An older fix may be of another place. */
const recentMs = 180_000;

/** Tells where the phone is. It never asks for the permission to know. */
export class LocationProvider {
  readonly currentLocationStream = new EventBroadcaster<CurrentLocation>();
  readonly locationErrorStream = new EventBroadcaster<LocationError>();
  private readonly waiting = new Set<() => void>();
  private lastStart: { mode: LocationMode; time: number } | undefined;
  private watchId: number | undefined;
  /** By the phone's own clock, which may differ from the one that dates the fixes. */
  private foundAt = Number.NEGATIVE_INFINITY;
  /** Those that the next one's speed is computed from, and the last one in any case. */
  private fixes: readonly CurrentLocation[] = [];

  /** The last known position without waiting, or the empty one. */
  get currentLocation(): CurrentLocation {
    return this.currentLocationStream.latestValue ?? emptyCurrentLocation;
  }

  /**
   * Answers a recent fix at once and waits a few seconds for one otherwise. When none comes, the
   * answer is the last known position, or the empty one.
   */
  async getCurrentLocation(): Promise<CurrentLocation> {
    if (!(await this.checkLocationPermission())) return emptyCurrentLocation;
    this.start('once');
    if (!this.isRecent) await this.waitForNews();
    return this.currentLocation;
  }

  /** For whoever can do with a position of the last minutes: asks the phone only when there is none. */
  async getCachedCurrentLocation(): Promise<CurrentLocation> {
    return this.isRecent ? this.currentLocation : this.getCurrentLocation();
  }

  /** Fixes follow each other until `stopLocation`. False without the permission. */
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
    return age >= 0 && age < recentMs;
  }

  private start(mode: LocationMode): void {
    // Continuous fixes serve whoever wants one, and go on undisturbed.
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
    // Continuous fixes outlive a tunnel, but not the end of the permission.
    if (this.watchId === undefined) this.lastStart = undefined;
    else if (error.code === error.PERMISSION_DENIED) this.stopLocation();
    this.locationErrorStream.emit({ code: String(error.code), message: error.message });
    this.endWaiting();
  };

  private waitForNews(): Promise<void> {
    return new Promise((resolve) => {
      const timer = setTimeout(end, longestWaitMs);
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
