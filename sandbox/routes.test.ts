/*
 * Exercises the route features through typed clients and plain fetches, as calls to a running
 * sandbox. `enter` logs a person in and binds the clients to that session, so a test with two
 * people calls it twice. Files go up through `sendFile` first, and later calls name them by the
 * object id that it returns. Lists are read in pages, where an empty cursor asks for the first
 * page and, in an answer, means that nothing follows.
 */
import { expect, test } from 'vitest';
import { gcj02ToWgs84 } from '#/platform/location/datum';
import { distanceKm } from '#/platform/location/distance';
import { FavoriteTargetType } from '#/proto/gen/peltra/campaign_reading_pb';
import { CommentTargetType } from '#/proto/gen/peltra/comment_pb';
import { PeltraService } from '#/proto/gen/peltra/peltra_pb';
import { RouteService } from '#/proto/gen/route_pb';
import { TargetType, ThumbUpService } from '#/proto/gen/thumbup_pb';
import { TogetherService } from '#/proto/gen/together_pb';
import { WeatherService } from '#/proto/gen/weather_pb';
import { decodeTrack } from '#/together/route/shared/track';
import { clientOf, logIn, sendFile } from './testClient.ts';
import { provideSandbox } from './testSandbox.ts';

const sandbox = provideSandbox();
const minutesAgo = (count: number) => new Date(Date.now() - count * 60_000).toISOString();
const lake = { latitude: 30.25, longitude: 120.16 };

async function enter(cellphone = '13800000002') {
  const { sessionId, profile } = await logIn(sandbox.url, cellphone);
  return {
    nickname: profile?.nickname,
    peltra: clientOf(sandbox.url, PeltraService, sessionId),
    routes: clientOf(sandbox.url, RouteService, sessionId),
    thumbs: clientOf(sandbox.url, ThumbUpService, sessionId),
    together: clientOf(sandbox.url, TogetherService, sessionId),
    weather: clientOf(sandbox.url, WeatherService, sessionId),
  };
}

test('lists each route once, nearest first, also when the person moves between two pages', async () => {
  const { routes } = await enter();
  const titles: string[] = [];
  let [cursor, latitude] = ['', lake.latitude];
  do {
    const answer = await routes.callListRoutes({
      pagination: { cursor, limit: 20 },
      categoryId: 'hiking',
      currentLocationWgs84: { ...lake, latitude },
    });
    titles.push(...answer.routes.map(({ title }) => title));
    cursor = answer.nextCursor;
    // Moves about 22 km north before the next page. If each page were sorted by the position sent
    // with it, routes could appear twice or be left out.
    latitude += 0.2;
  } while (cursor);
  // More titles than the limit of 20 prove that the loop has read at least two pages.
  expect(titles.length).toBeGreaterThan(20);
  expect(new Set(titles).size).toBe(titles.length);
  // The last title must be the farthest route as seen from the first position, not from the moved
  // one.
  expect(titles.at(-1)).toContain('千岛湖');
});

test.each([
  ['九溪', 'jiuxi'],
  ['竹林 德清', 'mogan'],
  ['没有这条路', undefined],
])('searches for %s', async (keyword, id) => {
  const { routes } = await enter();
  expect((await routes.callListRoutes({ keyword })).routes[0]?.id).toBe(id);
});

test('sends tracks that the app can draw, with the length that the route has', async () => {
  const { routes } = await enter();
  const list = await routes.callListRoutes({ pagination: { cursor: '', limit: 100 } });
  // Without this check, the loop below would also pass on an empty or very short list.
  expect(list.routes.length).toBeGreaterThan(30);
  for (const { id, title, totalMileageMeter } of list.routes) {
    const track = decodeTrack((await routes.callGetRoute({ id })).trackJson);
    const { points } = await routes.callListRoutePoints({ routeId: id });
    for (const { locationGcj02 } of points) {
      const { latitude = 0, longitude = 0 } = locationGcj02 ?? {};
      // Measures to the nearest point of the track, not to the line between two points, so each
      // route point needs a track point close by.
      const nearest = Math.min(...track.map((at) => distanceKm(at, { latitude, longitude })));
      // Distances are in kilometres, so this allows 5 metres. The title is shown when the check
      // fails.
      expect(nearest, title).toBeLessThan(0.005);
    }
    // `slice(1)` shifts the index by one, so `track[index]` is the point before `at`: for the
    // second point, `index` is 0. The fallback to `at` would add a distance of 0.
    const length = track
      .slice(1)
      .reduce((sum, at, index) => sum + distanceKm(at, track[index] ?? at), 0);
    // The tolerance is 30 metres plus 10 metres for each kilometre. A track of 8 km may differ
    // from the stated length by 110 metres.
    expect(Math.abs(length * 1000 - totalMileageMeter), title).toBeLessThan(30 + length * 10);
  }
});

test('other people see a report, and can reply to it and mark it as useful', async () => {
  const [writer, reader] = [await enter(), await enter('13800000003')];
  const photo = await sendFile(writer.peltra, 'a photo', 'image/jpeg');
  const places = await fetch(`${sandbox.url}/map/places?latitude=30.2263&longitude=120.1147`);
  const [place] = (await places.json()) as { uid: string; name: string }[];
  const at = { latitude: 30.2263, longitude: 120.1147 };
  // The request wants WGS-84, while the position of the place is in GCJ-02. The answer is compared
  // in GCJ-02 again, so the test covers the way there and back.
  const { latitude, longitude } = gcj02ToWgs84(at);
  const sent = {
    routeId: 'jiuxi',
    objectIds: [photo],
    content: '溪边有长凳了',
    locationWgs84: { latitude, longitude },
    choice: { case: 'amapId' as const, value: place?.uid ?? '' },
  };
  // The photo was uploaded by the writer. The same report succeeds below when the writer sends it,
  // so the sender alone makes the difference.
  await expect(reader.routes.callCreateIntelligence(sent)).rejects.toMatchObject({ status: 400 });
  for (const place of [{ latitude: Number.NaN }, { latitude: 91 }, { longitude: -Infinity }]) {
    // Replaces one coordinate and keeps the other one valid, so each refusal comes from a single
    // bad number: not a number, beyond 90 degrees, or infinite.
    const nowhere = { ...sent, locationWgs84: { ...sent.locationWgs84, ...place } };
    await expect(writer.routes.callCreateIntelligence(nowhere)).rejects.toMatchObject({
      code: 'BAD_NUMBER',
    });
  }
  await writer.routes.callCreateIntelligence(sent);

  // Reads with the session of the reader, so `hasThumbUp` tells whether the reader has marked the
  // report. It is called again later to get the new counts.
  const findReport = async () =>
    (await reader.routes.callListIntelligence({ routeId: 'jiuxi' })).items[0];
  const { intelligence } = (await findReport()) ?? {};
  expect(intelligence).toMatchObject({ content: sent.content, poiName: place?.name });
  expect(intelligence?.creator?.nickname).toBe(writer.nickname);
  expect(intelligence?.media).toHaveLength(1);
  // Four decimals allow a difference below 0.00005 degrees, about 5 metres, which leaves room for
  // the rounding of the conversion.
  expect(intelligence?.locationGcj02?.latitude).toBeCloseTo(at.latitude, 4);
  expect(intelligence?.locationGcj02?.longitude).toBeCloseTo(at.longitude, 4);

  const targetId = intelligence?.id ?? '';
  const target = { targetType: CommentTargetType.ROUTE_INTELLIGENCE, targetId };
  const { comment } = await reader.peltra.callCreateComment({ ...target, content: '太好了' });
  // A reply counts as a comment, so the report has two comments and this one is the latest. In the
  // threads it stands below the first comment, which leaves one item there.
  await writer.peltra.callCreateComment({ ...target, content: '是的', replyTo: comment?.id });
  await reader.thumbs.callCreateThumbUp({ targetType: TargetType.ROUTEINTEL, targetId });
  expect(await findReport()).toMatchObject({
    thumbUpCount: 1,
    hasThumbUp: true,
    commentCount: 2,
    latestComment: '是的',
  });
  const { items } = await writer.peltra.callListThreads(target);
  expect(items).toMatchObject([
    { comment: { content: '太好了' }, replies: [{ repliedUserNickname: reader.nickname }] },
  ]);
});

test('an uploaded track belongs to its route and to the person', async () => {
  // A person without recorded workouts.
  const { peltra, routes, together } = await enter('13800000003');
  const before = await together.callListActivitiesByRoute({ routeId: 'jiuxi' });
  // KML puts longitude before latitude. The track goes 0.01 degrees north, about 1112 metres, in
  // the 60 minutes between its two times. The single point in the Placemark must not become a part
  // of it.
  const kml = `<kml><Placemark><Point><coordinates>120.1,30.2</coordinates></Point></Placemark>
    <gx:Track><when>${minutesAgo(70)}</when><when>${minutesAgo(10)}</when>
    <gx:coord>120.11 30.21 20</gx:coord><gx:coord>120.11 30.22 80</gx:coord></gx:Track></kml>`;
  const objectId = await sendFile(peltra, kml, 'file/kml');
  const { activity } = await together.callUploadActivityFile({ routeId: 'jiuxi', objectId });
  // A precision of -1 allows a difference of less than 5 metres.
  expect(activity?.summary?.totalDistanceMeters).toBeCloseTo(1112, -1);
  // The seconds of a Protobuf duration are 64-bit, so they arrive as a bigint.
  expect(activity?.summary?.duration?.seconds).toBe(3600n);

  const all = [];
  let cursor = '';
  do {
    const pagination = { cursor, limit: 10 };
    const answer = await together.callListActivitiesByRoute({ routeId: 'jiuxi', pagination });
    all.push(...answer.items);
    cursor = answer.nextCursor;
  } while (cursor);
  // More than ten activities existed before the upload, so the loop had to follow the cursor past
  // its first page of ten.
  expect(before.items.length).toBeGreaterThan(10);
  const own = all.find((item) => item.activity?.id === activity?.id);
  expect(decodeTrack(own?.trackJson ?? new Uint8Array())).toHaveLength(2);
  const { items } = await together.callListActivitiesByUser({});
  expect(items.map((item) => item.activity?.id)).toContain(activity?.id);

  // This is well-formed XML without a track, so the upload of the file works and only its use as
  // an activity is refused.
  const empty = await sendFile(peltra, '<kml/>', 'file/kml');
  await expect(
    together.callUploadActivityFile({ routeId: 'jiuxi', objectId: empty }),
  ).rejects.toMatchObject({ code: 'NO_TRACK' });
  await peltra.callCreateFavorite({ targetType: FavoriteTargetType.ROUTE, targetId: 'jiuxi' });
  expect((await routes.callGetRoute({ id: 'jiuxi' })).route?.interestedUserCount).toBeGreaterThan(
    5,
  );
});

test('the album takes photos and shows the newest first, in pages', async () => {
  const { peltra, routes } = await enter();
  const objectId = await sendFile(peltra, 'another photo', 'image/jpeg');
  await routes.callCreateMedia({ routeId: 'jiuxi', objectId });
  const pagination = { cursor: '', limit: 30 };
  const first = await routes.callListMedia({ routeId: 'jiuxi', pagination });
  expect(first.items[0]?.media?.id).toBe(objectId);
  expect(first.items).toHaveLength(30);
  // The page is full and has a cursor, so more photos follow.
  expect(first.nextCursor).not.toBe('');
});

test('an offline copy lists only pictures that exist', async () => {
  const { routes } = await enter();
  const copy = await routes.callDownloadOfflineRoute({ routeId: 'canal' });
  const images = copy.requireCaching?.image ?? [];
  expect(images).toEqual(expect.arrayContaining([copy.route?.cover?.url, copy.creator?.avatarUrl]));
  const answers = await Promise.all(images.map((image) => fetch(image)));
  // Comparing the failed answers with an empty list, instead of counting them, shows which
  // pictures are missing.
  expect(answers.filter(({ ok }) => !ok)).toEqual([]);
});

test('finds people and the weather around a position', async () => {
  const { nickname, together, weather } = await enter();
  const near = await together.callListNearbyUser({ centerWgs84: lake, distance: 9999, limit: 10 });
  const names = near.users.map(({ user }) => user?.nickname);
  expect(names.length).toBeGreaterThan(3);
  expect(names.length).toBeLessThanOrEqual(10);
  // The person who asks is not listed among the people nearby.
  expect(names).not.toContain(nickname);
  const { liveWeather } = await weather.callGetLiveWeatherByLocation({ locationWgs84: lake });
  expect(liveWeather?.skyCond?.desc).not.toBe('');
});
