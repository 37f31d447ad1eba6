import type { Coordinates } from '#/platform/location/geoPoint';
import type { CameraPosition } from '#/platform/map/camera';
import type { MapViewController } from '#/platform/map/MapViewController';
import type { ScreenPoint } from '#/platform/map/mapEngine';
import { BaseViewModel } from '#/widgets/viewModel/BaseViewModel';
import {
  hidesSights,
  type ItemGroups,
  type MapItemRegroupReason,
  type PlacedItem,
  reclusterMapItems,
} from './grouping';
import { describeItem, type TogetherMapItem } from './mapItems';

/** The interval of updates while the map moves. */
const regroupPauseMs = 300;
/** In pixels. A finger moves the map by about this distance between two updates. */
const screenMargin = 200;

export interface MapItemCluster {
  item: TogetherMapItem;
  /** The item whose marker represents the group. */
  representativeId: string;
  groupSize: number;
  /** True if only a dot is shown, so that the things around it stay visible. */
  isBare: boolean;
  /** The offset to the marker of the group. Undefined for the representative itself. */
  away: ScreenPoint | undefined;
}

/** Merges markers that would cover each other. */
export class MapItemGroups extends BaseViewModel {
  /** The items on the screen and close to it. */
  clusters: readonly MapItemCluster[] = [];
  private items: readonly TogetherMapItem[] = [];
  private standAloneId: string | undefined;
  private tracks: readonly (readonly Coordinates[])[] = [];
  private faces: readonly Coordinates[] = [];
  private groups: ItemGroups = new Map();
  private seenCamera: CameraPosition | undefined;
  private pause: ReturnType<typeof setTimeout> | undefined;

  constructor(private readonly map: MapViewController) {
    super();
  }

  override onStart(): void {
    const { map } = this;
    this.track(map.cameraMoves.listen(() => this.followCamera()));
    // Positions have screen points only while a map is drawn.
    this.track(map.drawings.listen((isDrawn) => isDrawn && this.regroup('refresh')));
    this.track(() => clearTimeout(this.pause));
  }

  show(items: readonly TogetherMapItem[], standAloneId: string | undefined): void {
    this.items = items;
    this.standAloneId = standAloneId;
    this.regroup('refresh');
  }

  /** Sets the routes and people that the cards of campaigns must not cover. */
  giveWay(tracks: readonly (readonly Coordinates[])[], faces: readonly Coordinates[]): void {
    this.tracks = tracks.map(thin);
    this.faces = faces;
    this.regroup(undefined);
  }

  private followCamera(): void {
    const { seenCamera, map } = this;
    if (this.pause !== undefined || !seenCamera || seenCamera === map.cameraPosition) return;
    const zoomedBy = map.cameraPosition.zoom - seenCamera.zoom;
    this.regroup(zoomedBy === 0 ? undefined : zoomedBy > 0 ? 'zoomIn' : 'zoomOut');
    this.pause = setTimeout(() => {
      this.pause = undefined;
      this.followCamera();
    }, regroupPauseMs);
  }

  /** Without a reason, keeps the groups and updates only what is on the screen. */
  private regroup(reason: MapItemRegroupReason | undefined): void {
    const { items, groups, standAloneId, map } = this;
    const offsets = map.toScreenPoints(items.map(({ position }) => position));
    // No map is drawn. The next one groups again.
    if (offsets.length < items.length) return;
    const placed = items.map((item, index): PlacedItem => {
      const { id, kind } = item;
      return { id, kind, ...describeItem(item).size, offset: offsets[index] as ScreenPoint };
    });
    this.seenCamera = map.cameraPosition;
    if (reason) {
      const { zoom } = map.cameraPosition;
      this.groups = reclusterMapItems({ items: placed, groups, zoom, standAloneId }, reason);
    }
    const clusters = this.describeClusters(placed);
    const isSame =
      clusters.length === this.clusters.length &&
      clusters.every((cluster, index) => cluster === this.clusters[index]);
    if (isSame) return;
    this.clusters = clusters;
    this.notify();
  }

  /** Reuses the objects of unchanged markers, so that only changed ones render. */
  private describeClusters(placed: readonly PlacedItem[]): MapItemCluster[] {
    const offsets = new Map(placed.map(({ id, offset }) => [id, offset]));
    const known = new Map(this.clusters.map((cluster) => [cluster.item, cluster]));
    const sights = {
      lines: this.tracks.map((track) => this.map.toScreenPoints(track)),
      faces: this.map.toScreenPoints(this.faces),
    };
    const bareIds = new Set(
      placed
        .filter((item) => item.kind === 'post' && hidesSights(item, sights))
        .map(({ id }) => id),
    );
    const representatives = new Map(
      [...this.groups].flatMap(([id, group]) => [...group].map((member) => [member, id] as const)),
    );
    return this.items.flatMap((item) => {
      const representativeId = representatives.get(item.id) ?? item.id;
      const from = offsets.get(item.id);
      const to = offsets.get(representativeId);
      if (!from || !to || !isOnScreen(to)) return [];
      const groupSize = this.groups.get(representativeId)?.size ?? 1;
      const isBare = bareIds.has(item.id);
      const before = known.get(item);
      const isSame =
        before?.representativeId === representativeId &&
        before.groupSize === groupSize &&
        before.isBare === isBare;
      if (isSame) return before;
      const isAway = representativeId !== item.id;
      const away = isAway ? { x: to.x - from.x, y: to.y - from.y } : undefined;
      return { item, representativeId, groupSize, isBare, away };
    });
  }
}

const maxPoints = 100;

/** Reduces the points of a track, since it is measured often while the map moves. */
const thin = (track: readonly Coordinates[]): readonly Coordinates[] => {
  const step = Math.ceil(track.length / maxPoints);
  return track.filter((_, index) => index % step === 0 || index === track.length - 1);
};

const isOnScreen = ({ x, y }: ScreenPoint): boolean =>
  x > -screenMargin &&
  y > -screenMargin &&
  x < window.innerWidth + screenMargin &&
  y < window.innerHeight + screenMargin;
