/*
 * Turns the provider's fixes into track points and logs what happens on the way. `start` opens a
 * log, waits for the provider and then subscribes to its fixes and errors; each fix is logged,
 * converted and emitted on `points`. `stop` ends both the subscription and the provider's
 * continuous mode. Listeners of `points` stay registered across stops and starts.
 */
import { type FileLogger, formatLogDate, openFileLogger } from '../files/fileLogger';
import { type CurrentLocation, describeLocation, isEmptyCurrentLocation } from './currentLocation';
import { EventBroadcaster } from './eventBroadcaster';
import { type LocationProvider, locationProvider } from './locationProvider';
import { type TrackPoint, toTrackPoint } from './trackPoint';

/** The positions for recorded workouts. Logs each fix. */
export class LocationTracker {
  /**
   * Keeps its latest value after `stop`, so a later start doesn't emit the last known position
   * again.
   */
  readonly points = new EventBroadcaster<TrackPoint>();
  private isStarting = false;
  /**
   * Set only while the tracker follows the provider, so it also tells `stop` whether there is
   * something to end.
   */
  private stopListening: (() => void) | undefined;
  private logger: FileLogger | undefined;

  constructor(private readonly provider: LocationProvider) {}

  get newestPoint(): TrackPoint | undefined {
    return this.points.latestValue;
  }

  /** Emits points until `stop`, but none without the permission. */
  async start(): Promise<void> {
    // Opened anew on each call: a logger from before the logs were deleted writes nothing more.
    this.logger = openFileLogger(`logging/location/${formatLogDate(new Date())}`);
    this.writeLog('begin start');
    if (this.isStarting) {
      this.writeLog('is starting');
      return;
    }
    // Must come before the await, or a second caller would get past the check above.
    this.isStarting = true;
    try {
      if (await this.provider.startContinuousLocation()) this.follow();
    } finally {
      // Also after a failure, otherwise every later start would be turned away.
      this.isStarting = false;
    }
  }

  stop(): void {
    if (!this.stopListening) return;
    this.writeLog('stop');
    this.provider.stopLocation();
    this.stopListening();
    this.stopListening = undefined;
  }

  private follow(): void {
    this.writeLog('start successed');
    // A start while already following replaces the listeners. Without this, each fix would be
    // emitted twice.
    this.stopListening?.();
    const { currentLocation, currentLocationStream, locationErrorStream } = this.provider;
    // Emit the last known position, so that the map has a place to show before the first fix.
    if (!this.newestPoint && !isEmptyCurrentLocation(currentLocation)) this.take(currentLocation);
    const stops = [
      currentLocationStream.listen((fix) => this.take(fix)),
      locationErrorStream.listen(({ code, message }) =>
        this.writeLog(`【一起】定位错误 code ${code} message ${message}`),
      ),
    ];
    this.stopListening = () => {
      for (const stop of stops) stop();
    };
  }

  private take(fix: CurrentLocation): void {
    this.writeLog(`onLocationChanged: ${describeLocation(fix)}`);
    this.points.emit(toTrackPoint(fix));
  }

  /**
   * Does nothing before the first `start`, which opens the logger.
   */
  writeLog(message: string): void {
    this.logger?.write(message);
  }
}

export const locationTracker = new LocationTracker(locationProvider);
