/*
 * Tests TrackDrawer and CameraFollower on a real MapViewController, with a small play model made
 * of notifiers and a broadcaster. The tests change the status, send points or positions, and then
 * read the lines or the camera from the map. Timers are fake, so waiting times pass at once.
 * Latitudes serve as the names of points, which keeps the expected values short.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { EventBroadcaster } from '#/platform/location/eventBroadcaster';
import { GeoPoint } from '#/platform/location/geoPoint';
import { createEmptyTrackPoint, type TrackPoint } from '#/platform/location/trackPoint';
import { MapViewController } from '#/platform/map/MapViewController';
import { ValueNotifier } from '#/services/notifier';
import type { RecordingStatus } from '../recorder/recordingStatus';
import type { TogetherPlayViewModel } from '../recorder/TogetherPlayViewModel';
import { CameraFollower } from './CameraFollower';
import { TrackDrawer } from './TrackDrawer';

const pointAt = (latitude: number): TrackPoint => ({
  ...createEmptyTrackPoint(new Date(0)),
  latitude,
  longitude: 120,
});

function createPlay(status: RecordingStatus, way: TrackPoint[][] = []) {
  return {
    status: new ValueNotifier<RecordingStatus>(status),
    position: new ValueNotifier(pointAt(1)),
    acceptedPoints: new EventBroadcaster<TrackPoint>(),
    routePreview: new ValueNotifier(false),
    readWay: async () => way,
  };
}

/** Records each line as the latitudes of its points. */
function watchLines(map: MapViewController) {
  // The spy still calls the real addLine, so its results are the lines on the map. Their points
  // are read anew at each call and include what was appended later.
  const addLine = vi.spyOn(map, 'addLine');
  return () =>
    addLine.mock.results.map(({ value }) =>
      value.points.map(({ latitude }: TrackPoint) => latitude),
    );
}

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test('draws the track only while the map is visible, and completes it afterwards', async () => {
  const map = new MapViewController();
  const readLines = watchLines(map);
  const play = createPlay('none', [[pointAt(1), pointAt(2)]]);
  const drawer = new TrackDrawer(map, play);
  drawer.onStart();
  drawer.setShown(true);
  const walk = (latitude: number) => play.acceptedPoints.emit(pointAt(latitude));

  play.status.setValue('readying');
  // Lets the promise of readWay settle, so that the stored section is drawn before the workout
  // goes on.
  await vi.runAllTimersAsync();
  play.status.setValue('ongoing');
  walk(3);
  drawer.setShown(false);
  walk(4);
  walk(5);
  // 4 and 5 came while the map was hidden and are still waiting.
  expect(readLines()).toEqual([[1, 2], [3]]);
  drawer.setShown(true);
  expect(readLines()).toEqual([
    [1, 2],
    [3, 4, 5],
  ]);

  play.status.setValue('suspend');
  // The phone knows only now where the person has paused.
  walk(6);
  // Closes the old line only now, so 6 has joined 3, 4 and 5, and 7 begins a new line.
  play.status.setValue('ongoing');
  walk(7);
  expect(readLines()).toEqual([[1, 2], [3, 4, 5, 6], [7]]);
});

test('a page that opens during a workout continues its track', async () => {
  const map = new MapViewController();
  const readLines = watchLines(map);
  const play = createPlay('ongoing', [[pointAt(1)], [pointAt(2), pointAt(3)]]);
  const drawer = new TrackDrawer(map, play);
  drawer.onStart();
  drawer.setShown(true);
  // Comes while readWay is still pending. It has to wait, and is then added to the last stored
  // section, because the status was 'ongoing' when the reading began.
  play.acceptedPoints.emit(pointAt(4));
  await vi.runAllTimersAsync();
  expect(readLines()).toEqual([[1], [2, 3, 4]]);
});

test('the camera follows the user, and pauses for ten seconds after they move the map', () => {
  const map = new MapViewController();
  const play = createPlay('readying');
  const follower = new CameraFollower(map, play as unknown as TogetherPlayViewModel);
  follower.onStart();
  follower.setShown(true);
  const findLatitude = () => map.cameraPosition.target.latitude;
  const walkTo = (latitude: number) => play.position.setValue(pointAt(latitude));

  play.status.setValue('ongoing');
  expect(map.cameraPosition.zoom).toBe(19);
  walkTo(2);
  expect(findLatitude()).toBe(2);

  map.restCamera();
  map.moveCamera({ zoom: 12 });
  walkTo(3);
  vi.advanceTimersByTime(9000);
  // The second move starts the ten seconds again. 18 seconds after the first move the camera still
  // rests at 2; one second later it goes to 3, and keeps the zoom the user chose.
  map.moveCamera({ zoom: 13 });
  vi.advanceTimersByTime(9000);
  expect(findLatitude()).toBe(2);
  vi.advanceTimersByTime(1000);
  expect(findLatitude()).toBe(3);
  expect(map.cameraPosition.zoom).toBe(13);

  // During the route preview the camera stays at 3 although the person walks to 4, until
  // returnToPerson is called.
  play.routePreview.setValue(true);
  walkTo(4);
  expect(findLatitude()).toBe(3);
  follower.returnToPerson();
  expect(findLatitude()).toBe(4);
  map.moveCamera({ target: new GeoPoint(9, 120) });
  // The end of the workout brings the camera back to the person once. After that, walking to 5 no
  // longer moves it.
  play.status.setValue('none');
  expect(findLatitude()).toBe(4);
  walkTo(5);
  expect(findLatitude()).toBe(4);
});
