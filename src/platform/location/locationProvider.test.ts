/*
 * Runs `LocationProvider` against a fake phone and a fake clock, to check when it sends a request,
 * how long it waits and what its callers get. A call on the provider first checks the permission,
 * then hands its callbacks to the phone, where they stay until `find` or `fail` calls them. A test
 * therefore starts a call without awaiting it, lets the permission check finish, answers as the
 * phone, and only then awaits the result. The tests share the fake phone, so its calls and
 * permission are reset around each one.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { emptyCurrentLocation } from './currentLocation';
import { wgs84ToGcj02 } from './datum';
import { LocationProvider } from './locationProvider';

/**
 * In WGS-84, as a phone reports it. The provider's answers are in GCJ-02, so compare them only
 * after a conversion.
 */
const hangzhou = { latitude: 30.2489, longitude: 120.2052 };

/** A phone whose GPS answers when the test says so. */
const phone = {
  permission: 'granted',
  getCurrentPosition: vi.fn<Geolocation['getCurrentPosition']>(),
  watchPosition: vi.fn<Geolocation['watchPosition']>(() => 7),
  clearWatch: vi.fn<Geolocation['clearWatch']>(),
};

beforeEach(() => {
  vi.useFakeTimers();
  phone.permission = 'granted';
  vi.stubGlobal('navigator', {
    geolocation: phone,
    permissions: { query: async () => ({ state: phone.permission }) },
  });
});
afterEach(() => {
  // Clears the recorded calls but keeps the implementations: `watchPosition` goes on returning 7,
  // the id that `clearWatch` must get.
  vi.clearAllMocks();
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

function find({ latitude, longitude } = hangzhou): void {
  // A phone at rest has no heading and reports NaN. The first test expects 0 for both the missing
  // speed and the heading.
  const coords = { latitude, longitude, accuracy: 20, speed: null, heading: Number.NaN };
  const [onFound] = newestRequest();
  // The phone's clock is an hour ahead of the GPS time.
  onFound({ coords, timestamp: Date.now() - 3_600_000 } as GeolocationPosition);
}

/**
 * The error carries its own `PERMISSION_DENIED` because the provider compares the code with that
 * field. So 1 means a refusal, and 2 is another failure.
 */
function fail(code: number): void {
  const [, onError] = newestRequest();
  onError?.({ code, message: 'no position', PERMISSION_DENIED: 1 } as GeolocationPositionError);
}

function newestRequest() {
  // A watch wins over a single request, even over a later one, because it is the one that goes on
  // delivering fixes.
  const call = phone.watchPosition.mock.lastCall ?? phone.getCurrentPosition.mock.lastCall;
  if (!call) throw new Error('the phone was asked for nothing');
  return call;
}

/**
 * The permission check is asynchronous, so the phone gets the request some promise steps after the
 * call. Advancing by 0 ms runs those steps without letting a timeout pass.
 */
const afterChecks = () => vi.advanceTimersByTimeAsync(0);

it('answers all waiting callers with one fix, in the datum of the app', async () => {
  const provider = new LocationProvider();
  const answers = Promise.all([provider.getCurrentLocation(), provider.getCurrentLocation()]);
  await afterChecks();
  find();
  const [first, second] = await answers;
  expect(first).toMatchObject({ ...wgs84ToGcj02(hangzhou), speed: 0, bearing: 0 });
  // The same object, not just an equal one: both callers read the latest value of the stream.
  expect(second).toBe(first);
  expect(phone.getCurrentPosition).toHaveBeenCalledTimes(1);
});

it('caches a fix for three minutes and then waits for a new one', async () => {
  const provider = new LocationProvider();
  void provider.getCachedCurrentLocation();
  await afterChecks();
  find();
  // Age counts from the arrival of the fix. By its own timestamp, an hour behind, it would be too
  // old already.
  await vi.advanceTimersByTimeAsync(179_000);
  expect(await provider.getCachedCurrentLocation()).toBe(provider.currentLocation);
  expect(phone.getCurrentPosition).toHaveBeenCalledTimes(1);

  // Now the age is exactly 180,000 ms, which is no longer recent: the limit itself is excluded.
  await vi.advanceTimersByTimeAsync(1000);
  const answer = provider.getCachedCurrentLocation();
  await afterChecks();
  find({ latitude: 31.2989, longitude: 120.5853 });
  expect((await answer).latitude).toBeGreaterThan(31);
});

// Distances are metres north of the start, so only the latitude changes. The null altitudes must
// repeat the last known one: 80 until 95 arrives.
it('computes a missing speed and keeps the last altitude', async () => {
  const provider = new LocationProvider();
  await provider.startContinuousLocation();
  const walked: [seconds: number, metres: number, altitude: number | null][] = [
    [0, 0, 80],
    [4, 6, null],
    [8, 12, null],
    [14, 24, 95],
    [60, 90, null],
  ];
  const start = Date.now();
  const fixes = walked.map(([seconds, metres, altitude]) => {
    // A degree of latitude is about 111,195 metres.
    const latitude = hangzhou.latitude + metres / 111_195;
    const coords = { ...hangzhou, latitude, accuracy: 5, speed: null, heading: null, altitude };
    const [onFound] = newestRequest();
    // The callback handles the fix synchronously, so `currentLocation` can be read right after it.
    onFound({ coords, timestamp: start + seconds * 1000 } as GeolocationPosition);
    const { speed, altitude: height } = provider.currentLocation;
    return [Math.round(speed * 10) / 10, height];
  });
  // 6 m in 4 s give 1.5. The 1.8 is 18 m in 10 s, counted from the fix at 4 s; from the first one
  // it would be 24 / 14, about 1.7. The last fix comes 46 s after the one before, too late to
  // compute a speed from, hence 0.
  expect(fixes).toEqual([
    [0, 80],
    [1.5, 80],
    [1.5, 80],
    [1.8, 95],
    [0, 95],
  ]);
});

it('stops waiting after a timeout or an error, and asks again right after an error', async () => {
  const provider = new LocationProvider();
  const errors = vi.fn();
  provider.locationErrorStream.listen(errors);

  const slow = provider.getCurrentLocation();
  await vi.advanceTimersByTimeAsync(5000);
  expect(await slow).toBe(emptyCurrentLocation);

  const failing = provider.getCurrentLocation();
  await afterChecks();
  fail(2);
  expect(await failing).toBe(emptyCurrentLocation);
  expect(errors).toHaveBeenCalledWith({ code: '2', message: 'no position' });
  // The second call sent no request of its own, since it came 5 s after the first, within the 15 s
  // guard. The failure answered the first request and ended the second wait.
  expect(phone.getCurrentPosition).toHaveBeenCalledTimes(1);

  // The error has lifted the guard, so this call reaches the phone although no time has passed.
  void provider.getCurrentLocation();
  await afterChecks();
  expect(phone.getCurrentPosition).toHaveBeenCalledTimes(2);
});

it('starts continuous fixes right after a single one, and a single request does not end them', async () => {
  const provider = new LocationProvider();
  void provider.getCurrentLocation();
  await afterChecks();
  // The guard compares modes: a single request doesn't block a continuous start, but the second
  // continuous start below is dropped.
  expect(await provider.startContinuousLocation()).toBe(true);
  await provider.startContinuousLocation();
  void provider.getCurrentLocation();
  await afterChecks();
  expect(phone.watchPosition).toHaveBeenCalledTimes(1);
  expect(phone.getCurrentPosition).toHaveBeenCalledTimes(1);
  expect(phone.clearWatch).not.toHaveBeenCalled();

  provider.stopLocation();
  expect(phone.clearWatch).toHaveBeenCalledWith(7);
  // `stopLocation` also resets the guard, so a restart works at once.
  await provider.startContinuousLocation();
  expect(phone.watchPosition).toHaveBeenCalledTimes(2);

  // Without the permission the watch is useless, so the provider clears it itself. Other errors
  // leave it running.
  fail(1);
  expect(phone.clearWatch).toHaveBeenCalledTimes(2);
});

it('requests no position without the permission', async () => {
  phone.permission = 'prompt';
  const provider = new LocationProvider();
  expect(await provider.getCurrentLocation()).toBe(emptyCurrentLocation);
  expect(await provider.startContinuousLocation()).toBe(false);
  expect(phone.getCurrentPosition).not.toHaveBeenCalled();
});
