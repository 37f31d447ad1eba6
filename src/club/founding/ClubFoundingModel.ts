import { peltraClient } from '#/data/clients';
import { wrapAsViewState } from '#/data/viewState';
import { tellChange } from '#/services/changes';
import { getService } from '#/services/locator';
import { UserProfileStore } from '#/services/userProfileStore';
import { UserStateService } from '#/services/userState';
import { openCityPage } from '#/together/location/routes';
import { showTextToast } from '#/widgets/toast/toasts';
import { uploadPickedPictures } from '#/widgets/upload/uploadPickedPictures';
import { BaseViewModel } from '#/widgets/viewModel/BaseViewModel';
import { type ClubForm, emptyClubForm, findMissing } from './clubForm';

export class ClubFoundingModel extends BaseViewModel {
  form = emptyClubForm;
  /** There is a new club, and the person acts for it. */
  isFounded = false;
  private readonly leaving = new AbortController();

  constructor() {
    super();
    this.track(() => this.leaving.abort());
  }

  readonly change = (changes: Partial<ClubForm>): void => {
    this.form = { ...this.form, ...changes };
    this.notify();
  };

  readonly pickLogo = async (): Promise<void> => {
    const [logo] = await uploadPickedPictures('avatar', { signal: this.leaving.signal });
    if (logo) this.change({ logo });
  };

  readonly pickCity = async (): Promise<void> => {
    const city = await openCityPage();
    if (city?.name) this.change({ city });
  };

  readonly submit = async (): Promise<void> => {
    const { form, isFounded } = this;
    if (isFounded) return;
    const missing = findMissing(form);
    if (missing) return showTextToast(missing);

    const { state, data, message } = await wrapAsViewState(
      peltraClient().callApplyClub({
        logoId: form.logo.objectId,
        name: form.name.trim(),
        regionCode: form.city?.division?.code,
        cellphone: form.cellphone.trim(),
      }),
    );
    if (state !== 'success') return showTextToast(message || '创建失败，请重试');

    // Nobody waits for it: the club is there, whatever comes of this.
    void getService(UserStateService).actForNewClub(data.clubId);
    tellChange('club', data.clubId);
    const ownId = getService(UserProfileStore).getCurrentUserProfile()?.id;
    if (ownId) tellChange('person', ownId);
    this.isFounded = true;
    this.notify();
  };
}
