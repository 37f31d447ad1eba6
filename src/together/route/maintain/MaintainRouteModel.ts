/*
 * Holds the input of the maintenance form: photos, a star rating and label changes. The route's
 * labels are loaded once as a starting point, and the user's changes are kept apart from them as
 * wishes, so the labels on screen and the suggestion to send are both derived when read. A draft
 * follows the input from onStart until it is forgotten. Submitting collects the photos, publishes
 * them one by one, sends the suggestion last and then drops the draft.
 */
import { routeClient } from '#/data/clients';
import { AppException } from '#/data/errors';
import { onceOnlyTimeoutMs } from '#/data/postRpc';
import { wrapAsViewState } from '#/data/viewState';
import type { Route_Label } from '#/proto/gen/route_pb';
import { tellChange } from '#/services/changes';
import { awaitViewStateWithToast } from '#/widgets/toast/awaitViewStateWithToast';
import { MediaUploadListModel } from '#/widgets/upload/MediaUploadListModel';
import { PagedListViewModel } from '#/widgets/viewModel/PagedListViewModel';
import { collectPhotos } from '../shared/adding/collectPhotos';
import { findNewPhotos } from '../shared/adding/findNewPhotos';
import { RouteFormDraft } from '../shared/adding/RouteFormDraft';
import { fetchRouteConfig } from '../shared/routeConfig';
import {
  applyWishes,
  type LabelWishes,
  type OfferedLabels,
  offerLabels,
  type RouteLabels,
  readRouteLabels,
  suggestLabels,
} from './routeLabels';

interface MaintainedRoute {
  offered: readonly OfferedLabels[];
  /** Labels written by users that have an id in the backend. */
  ownLabels: readonly Route_Label[];
  /**
   * The labels as loaded. They stay unchanged, since suggestions are worked out by comparison with
   * them.
   */
  before: RouteLabels;
}

type MaintenanceInput = Pick<MaintainRouteModel, 'stars' | 'wishes'>;

/**
 * Used until the route is loaded, so the getters work before that.
 */
const noLabels: RouteLabels = { ids: [], ownTexts: [] };
const callOptions = { timeoutMs: onceOnlyTimeoutMs };

/** The form for changes to a route. The input is kept until the backend has all of it. */
export class MaintainRouteModel extends PagedListViewModel<MaintainedRoute> {
  protected override readonly hasFailureToast = true;
  readonly photos = this.track(new MediaUploadListModel('route_media'));
  /** 0 for no rating. */
  stars = 0;
  /**
   * Maps a label to true (wanted) or false (unwanted). Labels the user hasn't touched have no
   * entry.
   */
  wishes: Readonly<Record<keyof RouteLabels, LabelWishes>> = { ids: {}, ownTexts: {} };
  isSent = false;
  /** After a failed try, some photos may already be in the album. */
  private isRetry = false;
  private readonly draft: RouteFormDraft<MaintenanceInput>;

  constructor(private readonly routeId: string) {
    super();
    this.draft = new RouteFormDraft(`maintenance ${routeId}`, this.photos);
  }

  override onStart(): void {
    super.onStart();
    // Photos have a model of their own. Passing on its changes updates canSubmit and whatever else
    // depends on them.
    this.photos.subscribe(() => this.notify());
    // The draft reads the input through a function, so it gets the current values each time. The
    // last callback makes the next send look for photos that have already been added.
    void this.draft.follow(
      this,
      () => this.input,
      () => {
        this.isRetry = true;
      },
    );
  }

  get labels(): RouteLabels {
    const { ids, ownTexts } = this.viewState.data?.before ?? noLabels;
    return {
      ids: applyWishes(ids, this.wishes.ids),
      ownTexts: applyWishes(ownTexts, this.wishes.ownTexts),
    };
  }

  /** True while there is unsent input. */
  get hasInput(): boolean {
    return this.canSubmit && !this.isSent;
  }

  get canSubmit(): boolean {
    return this.photos.entries.length > 0 || this.hasSuggestion;
  }

  /** Suggestions are reviewed, photos are published at once. */
  get hasSuggestion(): boolean {
    return this.stars > 0 || this.suggestion.isChanged;
  }

  protected async load(): Promise<MaintainedRoute> {
    const [{ route }, config] = await Promise.all([
      routeClient().callGetRoute({ id: this.routeId }),
      fetchRouteConfig(),
    ]);
    if (!route) throw new AppException('没有找到这条路线');
    // Labels written by users sit in categories of their own. Those with an id can be toggled like
    // offered ones; those without are left out of this list.
    const own = route.categories.filter(({ choice }) => choice.case === 'userCustom');
    return {
      offered: offerLabels(config, route),
      ownLabels: own.flatMap(({ labels }) => labels).filter(({ id }) => id),
      before: readRouteLabels(route),
    };
  }

  /**
   * An arrow function, because the page passes it on as a bare callback. The same goes for
   * `forget`.
   */
  readonly setStars = (stars: number): void => {
    this.stars = stars;
    this.notify();
  };

  toggleLabel(id: string): void {
    // Asks for the opposite of what is shown now, so a second tap takes back the first.
    this.wish('ids', id, !this.labels.ids.includes(id));
  }

  addOwnLabel(text: string): void {
    this.wish('ownTexts', text, true);
  }

  removeOwnLabel(text: string): void {
    this.wish('ownTexts', text, false);
  }

  readonly forget = (): Promise<void> => this.draft.forget();

  /** Resolves with true when everything was sent. */
  async submit(): Promise<boolean> {
    const objectIds = await collectPhotos(this.photos);
    // Without collected photos, or if the draft has ended in the meantime, nothing is sent.
    if (!objectIds || this.draft.isOver) return false;
    const sending = this.whileSubmitting(wrapAsViewState(this.send(objectIds)));
    const { state } = await awaitViewStateWithToast(sending);
    // Told after a failure as well, since some photos may have been published before it.
    tellChange('route', this.routeId);
    if (state !== 'success') return false;
    // Only after full success. A failed try returns earlier and keeps the draft for the next one.
    await this.forget();
    this.isSent = true;
    this.notify();
    return true;
  }

  private async send(objectIds: readonly string[]): Promise<void> {
    const { routeId } = this;
    // On a first try all photos are new. Later ones are compared with the route's photos, so that
    // those already added aren't added twice.
    const newPhotos = this.isRetry ? await findNewPhotos(routeId, objectIds) : objectIds;
    // Set before the loop: if the second of three photos fails, the next try must know that the
    // first may be there.
    this.isRetry = true;
    for (const objectId of newPhotos) {
      await routeClient().callCreateMedia({ routeId, objectId }, callOptions);
    }
    // Photos alone need no suggestion. As it is sent last, a failed photo also holds it back.
    if (!this.hasSuggestion) return;
    const { isChanged, ...labels } = this.suggestion;
    // The difficulty is 0 if only labels were changed.
    const suggestion = { routeId, difficulty: this.stars, ...labels };
    await routeClient().callCreateRouteSuggestion(suggestion, callOptions);
  }

  private get suggestion() {
    return suggestLabels(this.viewState.data?.before ?? noLabels, this.labels);
  }

  private get input(): MaintenanceInput | undefined {
    const { stars, wishes } = this;
    // Keep the wishes until the route is loaded: its labels show whether they change anything.
    return this.canSubmit || !this.viewState.data ? { stars, wishes } : undefined;
  }

  private wish(kind: keyof RouteLabels, label: string, isWanted: boolean): void {
    // Replaces the objects instead of changing them. The latest wish for a label wins: adding "x"
    // and then removing it leaves { x: false }.
    this.wishes = { ...this.wishes, [kind]: { ...this.wishes[kind], [label]: isWanted } };
    this.notify();
  }
}
