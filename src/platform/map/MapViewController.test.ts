/*
 * Checks `MapViewController` with a fake map engine: how camera moves combine, what waits for a
 * map to be drawn, and which line gets a tap. The tests play the engine's part too, reporting
 * camera steps with `followCamera`, the end of a move with `restCamera`, and touches with `tap`.
 */
import { expect, it, vi } from 'vitest';
import { type Coordinates, GeoPoint } from '../location/geoPoint';
import type { CameraPosition } from './camera';
import { MapViewController } from './MapViewController';
import type { MapEngine } from './mapEngine';

const lake = new GeoPoint(30.25, 120.14);
const hill = new GeoPoint(30.23, 120.11);
const padding = { top: 1, right: 2, bottom: 3, left: 4 };

/** A fake engine. Its camera moves until `restCamera` is called. */
function createEngine(controller: MapViewController) {
  const engine = {
    isMoving: false,
    moveCamera: vi.fn((_: CameraPosition, durationMs: number) => {
      // The controller reads `isMoving` right after this call and keeps the target only if it is
      // true. A jump with duration 0 has none.
      engine.isMoving = durationMs > 0;
    }),
    showAll: vi.fn(),
    // 0.001 degrees are 10 pixels.
    project: ({ latitude, longitude }: Coordinates) => ({
      x: longitude * 10_000,
      y: latitude * 10_000,
    }),
    addLine: vi.fn(),
    drawPieces: vi.fn(),
    removeLine: vi.fn(),
  };
  // Attaching already moves the camera once, with duration 0, so the mock has one call before the
  // test begins.
  controller.attach(engine as Partial<MapEngine> as MapEngine);
  return engine;
}

it('adds a second camera move to the target of the running one', () => {
  const controller = new MapViewController({ target: lake, zoom: 12 });
  const engine = createEngine(controller);
  controller.moveCamera({ zoom: 19 }, 500);
  // A step halfway through the move: the camera is at 15, the target still 19. The next move must
  // build on 19, or the zoom would stop where it happened to be.
  controller.followCamera({ ...controller.cameraPosition, zoom: 15 });
  controller.moveCamera({ target: hill });
  expect(engine.moveCamera).toHaveBeenLastCalledWith(
    expect.objectContaining({ target: hill, zoom: 19 }),
    250,
  );

  // The user has moved the map meanwhile.
  controller.restCamera();
  // With the move ended, the current zoom of 16 is the base, no longer the old target.
  controller.followCamera({ ...controller.cameraPosition, zoom: 16 });
  controller.moveCamera({ target: lake });
  expect(engine.moveCamera).toHaveBeenLastCalledWith(
    expect.objectContaining({ target: lake, zoom: 16 }),
    250,
  );
});

it('applies a view from before the map was drawn, once', () => {
  const controller = new MapViewController();
  controller.showAll([lake, hill], padding);
  // The duration is 0 instead of the default 250: a view that waited for the map is shown without
  // an animation.
  expect(createEngine(controller).showAll).toHaveBeenCalledWith([lake, hill], padding, 0);
  controller.attach(undefined);
  expect(createEngine(controller).showAll).not.toHaveBeenCalled();
});

it('emits the zoom level only when its whole part changes', () => {
  const controller = new MapViewController({ zoom: 14.2 });
  const levels: number[] = [];
  controller.zoomLevels.listen((level) => levels.push(level));
  // From level 14, 14.9 changes nothing, 15 emits 15, 15.4 stays in it, and 14.9 falls back to 14.
  for (const zoom of [14.9, 15, 15.4, 14.9]) {
    controller.followCamera({ ...controller.cameraPosition, zoom });
  }
  expect(levels).toEqual([15, 14]);
});

it('passes a tap to the nearest line in reach, otherwise to the map', () => {
  const controller = new MapViewController();
  createEngine(controller);
  const taps: string[] = [];
  controller.taps.listen(() => taps.push('map'));
  const addLine = (latitude: number, onTap?: () => void) => {
    const ends = [new GeoPoint(latitude, 120.1), new GeoPoint(latitude, 120.2)];
    return controller.addLine({ color: '--color-track', width: 4 }, ends, onTap);
  };
  addLine(30.25, () => taps.push('south'));
  const north = addLine(30.253, () => taps.push('north'));
  // Without a listener this line never takes a tap, even one exactly on it.
  addLine(30.252);

  // The reach is 22 pixels. 30.2512 is 12 from south and 18 from north; 30.252 is 20 from south
  // and 10 from north; 30.256 is 30 from north, so the map gets it.
  for (const latitude of [30.2512, 30.252, 30.256]) controller.tap(new GeoPoint(latitude, 120.15));
  north.remove();
  // Only 5 pixels from the removed line, but 25 from south.
  controller.tap(new GeoPoint(30.2525, 120.15));
  // At south's latitude, but 0.004 degrees or 40 pixels past its end: the distance is measured to
  // the line's end, not to its extension.
  controller.tap(new GeoPoint(30.25, 120.204));
  expect(taps).toEqual(['south', 'north', 'map', 'map', 'map']);
});
