const second = 1000;
const shakes = 40;

/**
 * Moves the phone of a window along a walk: replaces its position and motion sensors, by the window's own clock. The
 * app has no code for this.
 */
// biome-ignore lint/correctness/noUnusedVariables: called by the pages and journeys that load this file
function carryPhone(phone, walk) {
  const isCarried = phone.walk !== undefined;
  phone.walk = walk;
  if (isCarried) return;

  const elapsed = () => Math.max(0, (phone.Date.now() - phone.walk.startedAt) / second);
  const readAt = (time) =>
    phone.walk.readings[Math.min(Math.floor(time), phone.walk.readings.length - 1)];

  function tell(success, error) {
    const reading = readAt(elapsed());
    if (reading) success({ coords: reading, timestamp: phone.Date.now() });
    else error?.({ code: 3, PERMISSION_DENIED: 1, TIMEOUT: 3, message: 'No position here' });
  }

  const geolocation = {
    getCurrentPosition: (success, error) => void phone.setTimeout(tell, 0, success, error),
    watchPosition(success, error) {
      phone.setTimeout(tell, 0, success, error);
      return phone.setInterval(tell, second, success, error);
    },
    clearWatch: (id) => phone.clearInterval(id),
  };
  const { permissions } = phone.navigator;
  const query = permissions.query.bind(permissions);
  permissions.query = (wanted) =>
    wanted.name === 'geolocation' ? Promise.resolve({ state: 'granted' }) : query(wanted);
  Object.defineProperty(phone.navigator, 'geolocation', { value: geolocation, configurable: true });

  /** Each step shakes the phone once. */
  phone.setInterval(() => {
    const now = elapsed();
    const [before, after] = [readAt(now), readAt(now + 1)];
    const made = before && after ? after.steps - before.steps : 0;
    const force = made && 3 * Math.sin(2 * Math.PI * (before.steps + made * (now % 1)));
    // Safari can't construct a DeviceMotionEvent.
    phone.dispatchEvent(
      Object.assign(new phone.Event('devicemotion'), {
        acceleration: { x: 0, y: force, z: 0 },
        accelerationIncludingGravity: { x: 0, y: 9.8 + force, z: 0 },
        interval: shakes,
      }),
    );
  }, shakes);
}
