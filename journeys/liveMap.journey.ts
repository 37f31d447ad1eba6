/*
 * Checks who sees a person in a workout, and which browser tab holds the live link. The other
 * person has no browser: a sandbox log-in gives the session for an MQTT client, which reports one
 * position and keeps the latest list of names nearby. The first test polls that list while the
 * page starts, stops and resumes sharing. The second one watches WebSockets open and close while
 * two tabs of one context take turns.
 */
import { create, fromBinary, toBinary } from '@bufbuild/protobuf';
import { timestampNow } from '@bufbuild/protobuf/wkt';
import type { Page } from '@playwright/test';
import { connectAsync } from 'mqtt';
import { EventSchema, RecordSchema } from '#/proto/gen/together_pb';
import { logIn as enterSandbox } from '../sandbox/testClient.ts';
import { drawLegs } from '../sandbox/walker/madeWalk.ts';
import { expect, test } from './journey.ts';
import { logIn, member, organiser, showTab } from './steps.ts';
import { carryAlong, useFirstRoute } from './walk.ts';

// Granted in advance, so that no permission prompt holds up the walk.
test.use({ permissions: ['geolocation', 'accelerometer', 'gyroscope'] });

/** Another person in a workout at the lake. Returns a function that lists the names of the people they see. */
async function meetStranger(url: string): Promise<() => string[]> {
  const { sessionId, profile } = await enterSandbox(url, organiser);
  const id = profile?.id ?? '';
  // Replaces the first match, which turns http into ws and https into wss.
  const client = await connectAsync(`${url.replace('http', 'ws')}/mqtt/zadad`, {
    protocolVersion: 5,
    clientId: `client-id-${id}`,
    username: id,
    password: sessionId,
    keepalive: 0,
  });
  // A message replaces this list and doesn't add to it, so an update without people empties it.
  let names: string[] = [];
  client.on('message', (_, payload) => {
    const { choice } = fromBinary(EventSchema, payload);
    // Both subscriptions below feed this one handler, so other kinds of events have to be skipped.
    if (choice.case !== 'nearbyUserUpdated') return;
    names = choice.value.nearbyUsers.map(({ profile }) => profile?.nickname ?? '');
  });
  // Subscribes before the position is published; an update sent in answer to it could otherwise be
  // missed.
  await client.subscribeAsync([
    `downlink/together/user/${id}/nearby`,
    'downlink/together/activity/of-the-stranger/events',
  ]);
  const record = create(RecordSchema, {
    timestamp: timestampNow(),
    locationWgs84: { latitude: 30.25, longitude: 120.14 },
  });
  const payload = Buffer.from(toBinary(RecordSchema, record));
  // With qos 2 the promise settles after the full handshake, so the broker has the position when
  // this function returns.
  await client.publishAsync(`uplink/common/user/${id}/location/update`, payload, { qos: 2 });
  return () => names;
}

test('strangers see a person in a workout, until the person stops sharing the position', async ({
  page,
  sandbox,
}) => {
  test.slow();
  const button = (name: string) => page.getByRole('button', { name, exact: true });
  const sharing = page.getByRole('switch', { name: '共享位置' });
  const notice = page.getByText('附近的人和队友能看到你在哪');
  const listSeen = await meetStranger(sandbox.url);
  // Names arrive by message some time after the page has acted, hence the polling for up to 15
  // seconds.
  const expectSeen = (names: string[]) => expect.poll(listSeen, { timeout: 15_000 }).toEqual(names);
  await logIn(page, member);
  // The walk starts 0.0011 degrees of latitude, about 120 m, south of the stranger at 30.25.
  await carryAlong(page, { line: drawLegs([120.14, 30.2489], [[40, 9000]]), speed: 2 });
  await showTab(page, '路线');
  await useFirstRoute(page);
  await button('GO!').click();
  await expect(notice).toBeVisible();
  await expectSeen(['林小满']);

  await expect(sharing).toBeChecked();
  await sharing.click();
  await expect(page.getByText('别人看不到你了')).toBeVisible();
  await expect(notice).toBeHidden();
  await expectSeen([]);

  await page.reload();
  await button('GO!').click();
  await button('继续运动').click();
  await expect(sharing).not.toBeChecked();
  // Read once, without polling: the resumed workout must not have shown the person again before
  // the switch is pressed.
  expect(listSeen()).toEqual([]);
  await sharing.click();
  await expectSeen(['林小满']);
  await expect(notice).toBeHidden();
});

test('of several browser tabs, the last used one has the live link', async ({ page, context }) => {
  // Draws three maps, one after the other.
  test.slow();
  const awaitLink = (tab: Page) =>
    tab.waitForEvent('websocket', (socket) => socket.url().includes('/mqtt/'));
  await logIn(page, member);
  // The wait for the socket has to start before the tap that opens it, or the event could be gone
  // already.
  const [first] = await Promise.all([awaitLink(page), showTab(page, '路线')]);
  const other = await context.newPage();
  await Promise.all([awaitLink(other), other.goto('/?tabIndex=1')]);
  // The second tab's link must end the first tab's socket, although the first page stays open.
  await expect.poll(() => first.isClosed()).toBe(true);

  await showTab(page, '消息');
  // Coming back to the map in the first tab must open a new socket, since its old one is closed.
  await Promise.all([awaitLink(page), showTab(page, '路线')]);
});
