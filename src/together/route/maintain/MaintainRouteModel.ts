import { routeClient } from '#/data/clients';
import { AppException } from '#/data/errors';
import { wrapAsViewState } from '#/data/viewState';
import type { Route_Label } from '#/proto/gen/route_pb';
import { tellChange } from '#/services/changes';
import { awaitViewStateWithToast } from '#/widgets/toast/awaitViewStateWithToast';
import { MediaUploadListModel } from '#/widgets/upload/MediaUploadListModel';
import { PagedListViewModel } from '#/widgets/viewModel/PagedListViewModel';
import { collectPhotos } from '../shared/adding/collectPhotos';
import { OnceSender } from '../shared/adding/OnceSender';
import { fetchRouteConfig } from '../shared/routeConfig';
import {
  type OfferedLabels,
  offerLabels,
  type RouteLabels,
  readRouteLabels,
  suggestLabels,
  toggle,
} from './routeLabels';

interface MaintainedRoute {
  offered: readonly OfferedLabels[];
  /** Written by people, but known to the backend by an id. */
  ownLabels: readonly Route_Label[];
  before: RouteLabels;
}

interface RoutePhoto {
  routeId: string;
  objectId: string;
}

/** What somebody would like to change about a route. It stays until the backend has all of it. */
export class MaintainRouteModel extends PagedListViewModel<MaintainedRoute> {
  readonly photos = this.track(new MediaUploadListModel('route_media'));
  /** 0 gives no rating. */
  stars = 0;
  private changed: RouteLabels | undefined;
  private readonly photoSender = new OnceSender(sendPhoto, hasPhotoArrived);
  private readonly sentPhotos = new Set<string>();

  constructor(private readonly routeId: string) {
    super();
  }

  override onStart(): void {
    super.onStart();
    this.photos.subscribe(() => this.notify());
  }

  get labels(): RouteLabels {
    return this.changed ?? this.viewState.data?.before ?? { ids: [], ownTexts: [] };
  }

  get canSubmit(): boolean {
    return this.photos.entries.length > 0 || this.hasSuggestion;
  }

  /** Unlike photos, a suggestion waits for its review. */
  get hasSuggestion(): boolean {
    return this.stars > 0 || this.suggestion.isChanged;
  }

  protected async load(): Promise<MaintainedRoute> {
    const [{ route }, config] = await Promise.all([
      routeClient().callGetRoute({ id: this.routeId }),
      fetchRouteConfig(),
    ]);
    if (!route) throw new AppException('没有找到这条路线');
    const own = route.categories.filter(({ choice }) => choice.case === 'userCustom');
    return {
      offered: offerLabels(config, route),
      ownLabels: own.flatMap(({ labels }) => labels).filter(({ id }) => id),
      before: readRouteLabels(route),
    };
  }

  readonly setStars = (stars: number): void => {
    this.stars = stars;
    this.notify();
  };

  toggleLabel(id: string): void {
    this.changeLabels({ ids: toggle(this.labels.ids, id) });
  }

  addOwnLabel(text: string): void {
    const { ownTexts } = this.labels;
    if (!ownTexts.includes(text)) this.changeLabels({ ownTexts: [...ownTexts, text] });
  }

  removeOwnLabel(text: string): void {
    this.changeLabels({ ownTexts: this.labels.ownTexts.filter((other) => other !== text) });
  }

  /** True once all is there. */
  async submit(): Promise<boolean> {
    const objectIds = await collectPhotos(this.photos);
    if (!objectIds) return false;
    const { state } = await awaitViewStateWithToast(wrapAsViewState(this.send(objectIds)));
    if (state === 'success') tellChange('route', this.routeId);
    return state === 'success';
  }

  private async send(objectIds: readonly string[]): Promise<void> {
    const { routeId } = this;
    for (const objectId of objectIds) {
      if (this.sentPhotos.has(objectId)) continue;
      await this.photoSender.send({ routeId, objectId });
      this.sentPhotos.add(objectId);
    }
    if (!this.hasSuggestion) return;
    const { isChanged, ...labels } = this.suggestion;
    await routeClient().callCreateRouteSuggestion({ routeId, difficulty: this.stars, ...labels });
  }

  private get suggestion() {
    const { before } = this.viewState.data ?? {};
    return suggestLabels(before ?? this.labels, this.labels);
  }

  private changeLabels(changes: Partial<RouteLabels>): void {
    this.changed = { ...this.labels, ...changes };
    this.notify();
  }
}

const sendPhoto = (photo: RoutePhoto) => routeClient().callCreateMedia(photo);

async function hasPhotoArrived({ routeId, objectId }: RoutePhoto): Promise<boolean> {
  const { items } = await routeClient().callListMedia({ routeId });
  return items.some(({ media }) => media?.id === objectId);
}
