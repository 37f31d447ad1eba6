import type { MapViewController } from '#/platform/map/MapViewController';
import type { ScreenPoint } from '#/platform/map/mapEngine';
import { BaseViewModel } from '#/widgets/viewModel/BaseViewModel';
import {
  type ItemGroups,
  type MapItemRegroupReason,
  type PlacedItem,
  reclusterMapItems,
  sizeOf,
} from './grouping';
import type { TogetherMapItem } from './mapItems';

/** While the person zooms, groups change so often at most. */
const regroupPauseMs = 300;

export interface MapItemCluster {
  item: TogetherMapItem;
  /** 0 for an item whose marker another one stands for. */
  groupSize: number;
  /** The way to the marker that stands for it. */
  away: ScreenPoint | undefined;
}

/** Lets one marker stand for those that it would cover. */
export class MapItemGroups extends BaseViewModel {
  clusters: readonly MapItemCluster[] = [];
  private items: readonly TogetherMapItem[] = [];
  private standAloneId: string | undefined;
  private groups: ItemGroups = new Map();
  private groupedZoom = 0;
  private pause: ReturnType<typeof setTimeout> | undefined;

  constructor(private readonly map: MapViewController) {
    super();
  }

  override onStart(): void {
    const { map } = this;
    this.track(map.cameraMoves.listen(() => this.followZoom()));
    // Positions have a place on the screen only now.
    this.track(map.drawings.listen((isDrawn) => isDrawn && this.regroup('refresh')));
    this.track(() => clearTimeout(this.pause));
  }

  show(items: readonly TogetherMapItem[], standAloneId: string | undefined): void {
    this.items = items;
    this.standAloneId = standAloneId;
    this.regroup('refresh');
  }

  private followZoom(): void {
    if (this.pause !== undefined) return;
    const { zoom } = this.map.cameraPosition;
    if (zoom === this.groupedZoom || this.items.length === 0) return;
    this.regroup(zoom > this.groupedZoom ? 'zoomIn' : 'zoomOut');
    this.pause = setTimeout(() => {
      this.pause = undefined;
      this.followZoom();
    }, regroupPauseMs);
  }

  private regroup(reason: MapItemRegroupReason): void {
    const { items, groups, standAloneId } = this;
    const { zoom } = this.map.cameraPosition;
    const offsets = this.map.toScreenPoints(items.map(({ position }) => position));
    // Without a drawn map nothing is seen; the next one groups anew.
    if (offsets.length < items.length) return;
    const placed = items.map((item, index): PlacedItem => {
      const { id, kind } = item;
      return { id, kind, ...sizeOf(item), offset: offsets[index] as ScreenPoint };
    });
    this.groupedZoom = zoom;
    this.groups = reclusterMapItems({ items: placed, groups, zoom, standAloneId }, reason);
    this.clusters = this.describeClusters(placed);
    this.notify();
  }

  private describeClusters(placed: readonly PlacedItem[]): MapItemCluster[] {
    const offsets = new Map(placed.map(({ id, offset }) => [id, offset]));
    const representatives = new Map(
      [...this.groups].flatMap(([id, group]) => [...group].map((member) => [member, id] as const)),
    );
    return this.items.map((item) => {
      const representative = representatives.get(item.id) ?? item.id;
      if (representative === item.id) {
        return { item, groupSize: this.groups.get(item.id)?.size ?? 1, away: undefined };
      }
      const [from, to] = [offsets.get(item.id), offsets.get(representative)];
      const away = from && to && { x: to.x - from.x, y: to.y - from.y };
      return { item, groupSize: 0, away };
    });
  }
}
