import type { Coordinates } from '#/platform/location/geoPoint';
import { gatherMarkers } from '#/widgets/map/gatherMarkers';
import { toMapPixels } from '#/widgets/map/toMapPixels';

interface NamedPoint {
  id: string;
  name: string;
  position: Coordinates;
}

interface PointSurroundings {
  photos: readonly Coordinates[];
  people: readonly Coordinates[];
  /** The end of the line, if it has a `RouteLabel`. */
  label?: Coordinates | undefined;
}

/** Pixels from a position to the edges of its marker. Negative values are to the left and up. */
interface Frame {
  left: number;
  top: number;
  right: number;
  bottom: number;
}

const dotFrame: Frame = { left: -6, top: -6, right: 6, bottom: 6 };
const photoFrame: Frame = { left: -12, top: 2, right: 12, bottom: 31 };
const faceFrame: Frame = { left: -18, top: -32, right: 18, bottom: 32 };
const labelFrame: Frame = { left: -60, top: -94, right: 60, bottom: -46 };

/** An estimate from the length of the name, within the limits of the style sheet. */
function findNameFrame(name: string, textScale: number): Frame {
  const half = (Math.min(96, Math.max(48, [...name].length * 12 + 8)) / 2) * textScale;
  return { left: -half, top: -12 - 24 * textScale, right: half, bottom: -12 };
}

/**
 * The ids of the points whose names fit on the map. A name that would cover a photo, a face, another point, an earlier
 * name or the route's label is left out. `textScale` is the user's setting, from 1 to 1.3.
 */
export function choosePointNames(
  points: readonly NamedPoint[],
  { photos, people, label }: PointSurroundings,
  zoom: number,
  textScale = 1,
): ReadonlySet<string> {
  const place = (position: Coordinates, frame: Frame, id = '') => {
    const { x, y } = toMapPixels(position, zoom);
    const { left, top, right, bottom } = frame;
    return { id, left: x + left, top: y + top, right: x + right, bottom: y + bottom };
  };
  const obstacles = [
    ...photos.map((position) => place(position, photoFrame)),
    ...people.map((position) => place(position, faceFrame)),
    ...points.map(({ id, position }) => place(position, dotFrame, id)),
    ...(label ? [place(label, labelFrame)] : []),
  ];
  const names = points.map(({ id, name, position }) =>
    place(position, findNameFrame(name, textScale), id),
  );
  const groups = gatherMarkers(
    names,
    (one, other) =>
      one.id !== other.id &&
      one.left < other.right &&
      other.left < one.right &&
      one.top < other.bottom &&
      other.top < one.bottom,
    obstacles,
  );
  return new Set(groups.slice(obstacles.length).map(([{ id }]) => id));
}
