import { timestampMs } from '@bufbuild/protobuf/wkt';
import { routeClient } from '#/data/clients';
import { wrapAsViewState } from '#/data/viewState';
import { toWgs84Message } from '#/platform/location/datum';
import type { PickedPlace } from '#/platform/map/searchPoiAround';
import { tellChange } from '#/services/changes';
import { getService } from '#/services/locator';
import { UserProfileStore } from '#/services/userProfileStore';
import { awaitViewStateWithToast } from '#/widgets/toast/awaitViewStateWithToast';
import { showTextToast } from '#/widgets/toast/toasts';
import { MediaUploadListModel } from '#/widgets/upload/MediaUploadListModel';
import { BaseViewModel } from '#/widgets/viewModel/BaseViewModel';
import { collectPhotos } from '../shared/adding/collectPhotos';
import { OnceSender } from '../shared/adding/OnceSender';

interface Report {
  routeId: string;
  content: string;
  objectIds: readonly string[];
  place: PickedPlace | undefined;
}

/** What somebody is about to tell of a route. It stays until the backend has it. */
export class ReportFormModel extends BaseViewModel {
  readonly photos = this.track(new MediaUploadListModel('comment'));
  content = '';
  place: PickedPlace | undefined;
  /** 0 gives no rating. */
  stars = 1;
  private readonly sender = new OnceSender(sendReport, hasReportArrived);

  constructor(private readonly routeId: string) {
    super();
  }

  override onStart(): void {
    this.photos.subscribe(() => this.notify());
  }

  get canSubmit(): boolean {
    return this.content.trim() !== '' || this.photos.entries.length > 0;
  }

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

  /** True once the report is there. */
  async submit(): Promise<boolean> {
    const objectIds = await collectPhotos(this.photos);
    if (!objectIds) return false;
    const { routeId, place, stars } = this;
    const report = { routeId, content: this.content.trim(), objectIds, place };
    const { state } = await awaitViewStateWithToast(wrapAsViewState(this.sender.send(report)));
    if (state !== 'success') return false;
    if (stars > 0) {
      await wrapAsViewState(routeClient().callCreateRouteRating({ routeId, difficulty: stars }));
    }
    tellChange('route', routeId);
    showTextToast('提交成功');
    return true;
  }
}

const sendReport = ({ place, ...report }: Report) =>
  routeClient().callCreateIntelligence({
    ...report,
    objectIds: [...report.objectIds],
    locationWgs84: place && toWgs84Message(place),
    choice: place && { case: 'amapId', value: place.uid },
  });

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
