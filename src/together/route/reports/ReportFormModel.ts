/*
 * Holds the input of a new report and sends it. On start, the model looks for the user's position
 * at the route and connects the input to a stored draft. Submitting collects the ids of the
 * photos, posts the report through the sender, and after a success sends the rating and forgets
 * the draft. Draft and sender are linked by the time when the input was begun, so a restored form
 * can still recognise a report that had already arrived.
 */
import { timestampMs } from '@bufbuild/protobuf/wkt';
import { routeClient } from '#/data/clients';
import { onceOnlyTimeoutMs } from '#/data/postRpc';
import { wrapAsViewState } from '#/data/viewState';
import { toWgs84Message } from '#/platform/location/datum';
import type { Coordinates } from '#/platform/location/geoPoint';
import { locationProvider } from '#/platform/location/locationProvider';
import type { PickedPlace } from '#/platform/map/searchPoiAround';
import { tellChange } from '#/services/changes';
import { getService } from '#/services/locator';
import { UserProfileStore } from '#/services/userProfileStore';
import { awaitViewStateWithToast } from '#/widgets/toast/awaitViewStateWithToast';
import { sendInBackground } from '#/widgets/toast/sendInBackground';
import { showTextToast } from '#/widgets/toast/toasts';
import { MediaUploadListModel } from '#/widgets/upload/MediaUploadListModel';
import { BaseViewModel } from '#/widgets/viewModel/BaseViewModel';
import { collectPhotos } from '../shared/adding/collectPhotos';
import { OnceSender } from '../shared/adding/OnceSender';
import { RouteFormDraft } from '../shared/adding/RouteFormDraft';
import { fetchRouteOnMap } from '../shared/fetchRouteOnMap';
import { usedRoute } from '../shared/routeChoice';
import { isAtRoute } from './isAtRoute';

/**
 * The photos are missing here because the draft gets their model directly, in the constructor.
 */
type ReportInput = Pick<ReportFormModel, 'content' | 'place' | 'stars'>;

interface Report {
  routeId: string;
  content: string;
  objectIds: readonly string[];
  place: PickedPlace | undefined;
  /** The position of the chosen place, or else of the user. */
  position: Coordinates | undefined;
}

const callOptions = { timeoutMs: onceOnlyTimeoutMs };

/** The form of a new report. Its input is stored until the backend has accepted it. */
export class ReportFormModel extends BaseViewModel {
  readonly photos = this.track(new MediaUploadListModel('comment'));
  content = '';
  place: PickedPlace | undefined;
  /** The user's position, if they are at the route. Used until they choose a place. */
  ownPosition: Coordinates | undefined;
  /**
   * Set by `findPosition`, even if the user is elsewhere. It stays undefined if the track is
   * empty.
   */
  routeStart: Coordinates | undefined;
  /** 0 for no rating. */
  stars = 1;
  /**
   * Makes `hasInput` false after a success. The fields are still filled then, but must count
   * neither as unsaved nor as input for the draft.
   */
  isSent = false;
  private readonly sender = new OnceSender(sendReport, hasReportArrived);
  private readonly draft: RouteFormDraft<ReportInput>;

  constructor(private readonly routeId: string) {
    super();
    // The key contains the route's id, so a draft for one route doesn't turn up in the form of
    // another.
    this.draft = new RouteFormDraft(`report ${routeId}`, this.photos);
  }

  override onStart(): void {
    // The photos are a model of their own. Without this, a change in them wouldn't redraw what
    // depends on `canSubmit`.
    this.photos.subscribe(() => this.notify());
    void this.findPosition();
    void this.draft.follow(
      this,
      () => this.input,
      (begunAt) => {
        // The restored input may have been sent without an answer. With this time set, the next
        // `send` first asks the backend whether the report is there.
        this.sender.unansweredSince = begunAt;
      },
    );
  }

  /** True if closing the page would lose input. */
  get hasInput(): boolean {
    return this.canSubmit && !this.isSent;
  }

  /**
   * Text or a photo is required. Spaces alone don't count, nor does a place or a rating without
   * either.
   */
  get canSubmit(): boolean {
    return this.content.trim() !== '' || this.photos.entries.length > 0;
  }

  /**
   * The setters are arrow functions, so they keep `this` when a component passes them on as
   * handlers.
   */
  readonly setContent = (content: string): void => {
    this.content = content;
    this.notify();
  };

  readonly setPlace = (place: PickedPlace | undefined): void => {
    this.place = place;
    this.notify();
  };

  readonly setStars = (stars: number): void => {
    this.stars = stars;
    this.notify();
  };

  readonly forget = (): Promise<void> => this.draft.forget();

  /** Resolves with true if the report was sent. */
  async submit(): Promise<boolean> {
    const objectIds = await collectPhotos(this.photos);
    // An empty list of ids is truthy, so a report without photos goes on. The draft can end while
    // the photos are collected, and then nothing may be sent.
    if (!objectIds || this.draft.isOver) return false;
    // Read before sending, so the rating belongs to this report even if the stars change while the
    // request runs.
    const { routeId, place, stars } = this;
    // A chosen place wins. Without one, `ownPosition` is set only at the route, so from elsewhere
    // the report goes out with no position.
    const position = place ?? this.ownPosition;
    const report = { routeId, content: this.content.trim(), objectIds, place, position };
    const sending = this.whileSubmitting(wrapAsViewState(this.sender.send(report)));
    const { state } = await awaitViewStateWithToast(sending);
    // Told after a failure too: if just the answer was lost, the backend has the report and other
    // views are out of date.
    tellChange('route', routeId);
    if (state !== 'success') return false;
    // Comes after the check for success, so a report that failed leaves no rating behind. With 0
    // stars there is nothing to send.
    if (stars > 0) void sendRating(routeId, stars);
    await this.forget();
    this.isSent = true;
    this.notify();
    showTextToast('提交成功');
    return true;
  }

  private async findPosition(): Promise<void> {
    // Started before the track is fetched and awaited after it, so the two waits overlap.
    const locating = locationProvider.getCachedCurrentLocation();
    const track = await this.findTrack();
    this.routeStart = track[0];
    const person = await locating;
    // `submit` sends `ownPosition` without another check, so this condition alone keeps a position
    // away from the route out of the report.
    if (isAtRoute(person, track)) this.ownPosition = person;
    this.notify();
  }

  /** Returns the track of the used route without a request, since there may be no network. */
  private async findTrack(): Promise<readonly Coordinates[]> {
    const { routeId } = this;
    const used = usedRoute.getValue();
    if (used?.id === routeId) return used.track;
    // A failed request leads to an empty track. Nobody counts as being at such a route, so the
    // user's position isn't used then.
    const { data: route } = await wrapAsViewState(fetchRouteOnMap(routeId));
    return route?.track ?? [];
  }

  /**
   * Undefined for an empty form and after sending, when there is nothing to store.
   */
  private get input(): ReportInput | undefined {
    const { content, place, stars } = this;
    return this.hasInput ? { content, place, stars } : undefined;
  }
}

/**
 * `place` and `position` are taken out of the rest because the request has them in another form:
 * the place as its `uid`, the position converted to WGS-84. Without them, both fields stay
 * undefined.
 */
const sendReport = ({ place, position, ...report }: Report) =>
  routeClient().callCreateIntelligence(
    {
      ...report,
      objectIds: [...report.objectIds],
      locationWgs84: position && toWgs84Message(position),
      choice: place && { case: 'amapId', value: place.uid },
    },
    callOptions,
  );

/** Not awaited: the report is published, even if this fails. */
async function sendRating(routeId: string, difficulty: number): Promise<void> {
  const rate = () => routeClient().callCreateRouteRating({ routeId, difficulty });
  // The change is told a second time because `submit` did so before the rating was stored.
  if (await sendInBackground(rate, '难度打分没有提交成功')) tellChange('route', routeId);
}

/**
 * Recognises a report by its author, time, text and photos, since the sender has no id for it. The
 * ids are compared in order: "a,b" matches "a,b" but not "b,a". The text was trimmed before the
 * first try as well, so both sides are alike.
 */
async function hasReportArrived(
  { routeId, content, objectIds }: Report,
  earliest: number,
): Promise<boolean> {
  const { items } = await routeClient().callListIntelligence({ routeId });
  const ownId = getService(UserProfileStore).getCurrentUserProfile()?.id;
  return items.some(
    ({ intelligence: report }) =>
      report?.createTime &&
      timestampMs(report.createTime) >= earliest &&
      report.creator?.id === ownId &&
      report.content === content &&
      report.media.map(({ id }) => id).join() === objectIds.join(),
  );
}
