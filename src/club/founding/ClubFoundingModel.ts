import { create } from '@bufbuild/protobuf';
import { peltraClient } from '#/data/clients';
import { isRefusal } from '#/data/errors';
import { onceOnlyTimeoutMs } from '#/data/postRpc';
import { PersonalDraft } from '#/data/stores/PersonalDraft';
import { wrapAsViewState } from '#/data/viewState';
import { ClubStuffRole } from '#/proto/gen/club_stuff_role_pb';
import { StuffClubSchema } from '#/proto/gen/peltra/club_stuff_pb';
import { tellChange } from '#/services/changes';
import type { City } from '#/services/cityAndTags';
import { getService } from '#/services/locator';
import { UserProfileStore } from '#/services/userProfileStore';
import { UserStateService } from '#/services/userState';
import { openCityPage } from '#/together/location/routes';
import { hideLoadingToast, showTextToast, showWaitForResult } from '#/widgets/toast/toasts';
import { uploadPickedPictures } from '#/widgets/upload/uploadPickedPictures';
import { BaseViewModel } from '#/widgets/viewModel/BaseViewModel';
import { type ClubForm, emptyClubForm, findMissing } from './clubForm';

interface KeptForm {
  form: ClubForm;
  olderClubIds?: readonly string[] | undefined;
  sentAt?: number | undefined;
}

const pauseMs = 2000;

export class ClubFoundingModel extends BaseViewModel {
  form = emptyClubForm;
  /** True when the club exists and is the current one. */
  isFounded = false;
  /** The user's clubs before a request that got no answer. If a newer one exists, that request has succeeded. */
  private olderClubIds: readonly string[] | undefined;
  /** When the running request was sent. Restored, it belongs to an app that was closed. */
  private sentAt: number | undefined;
  private readonly draft = new PersonalDraft<KeptForm>('club_form', '');
  private readonly leaving = new AbortController();

  constructor() {
    super();
    this.track(() => this.leaving.abort());
  }

  override onStart(): void {
    void this.restore();
  }

  readonly change = (changes: Partial<ClubForm>): void => {
    this.form = { ...this.form, ...changes };
    this.notify();
    void this.keep();
  };

  /** Deletes the draft and stops saving it, even if a request is still running. */
  readonly forget = (): Promise<void> => {
    this.leaving.abort();
    return this.draft.forget();
  };

  readonly pickLogo = async (): Promise<void> => {
    const [logo] = await uploadPickedPictures('avatar', { signal: this.leaving.signal });
    if (logo) this.change({ logo });
  };

  readonly pickCity = async (): Promise<void> => {
    const city = await openCityPage();
    if (city) this.chooseCity(city);
  };

  readonly chooseCity = (city: City): void => {
    if (city.name) this.change({ city });
  };

  readonly submit = async (): Promise<void> => {
    const { form, isFounded } = this;
    if (isFounded) return;
    const missing = findMissing(form);
    if (missing) return showTextToast(missing);

    const ownId = getService(UserProfileStore).getCurrentUserProfile()?.id ?? '';
    const { state, data: clubId, message } = await wrapAsViewState(this.foundOnce(ownId));
    if (ownId) tellChange('person', ownId);
    if (state !== 'success') return showTextToast(message || '创建失败，请重试');
    if (!clubId) return;

    void this.forget();
    const { name, logo } = form;
    const club = { clubId, name: name.trim(), avatarUrl: logo.remoteUrl, role: ClubStuffRole.BOSS };
    await getService(UserStateService).actForNewClub(create(StuffClubSchema, club));
    tellChange('club', clubId);
    this.isFounded = true;
    this.notify();
  };

  /** Resolves with undefined if the user has left before the request was sent. */
  private async foundOnce(ownId: string): Promise<string | undefined> {
    await this.awaitEarlierRequest(ownId);
    if (this.leaving.signal.aborted) return undefined;
    this.sentAt = Date.now();
    try {
      return await this.whileSubmitting(this.foundClub(ownId));
    } finally {
      this.sentAt = undefined;
      await this.keep();
    }
  }

  /** A request from before a restart of the app may still arrive. */
  private async awaitEarlierRequest(ownId: string): Promise<void> {
    const { olderClubIds, sentAt } = this;
    if (!olderClubIds || !sentAt) return;
    const hasArrived = async () =>
      (await listOwnClubs(ownId)).some((id) => !olderClubIds.includes(id));
    if (await hasArrived()) return;
    showWaitForResult('申请');
    try {
      while (Math.abs(Date.now() - sentAt) < onceOnlyTimeoutMs && !this.leaving.signal.aborted) {
        await new Promise((resolve) => setTimeout(resolve, pauseMs));
        if (await hasArrived()) return;
      }
    } finally {
      hideLoadingToast();
    }
  }

  /** The request is not idempotent: after a lost answer, look for the new club before sending it again. */
  private async foundClub(ownId: string): Promise<string> {
    const { form, olderClubIds } = this;
    const division = form.city?.division;
    const facts = {
      logoId: form.logo.objectId,
      name: form.name.trim(),
      cellphone: form.cellphone.trim(),
    };
    const ownClubIds = await listOwnClubs(ownId);
    const lostId = olderClubIds && ownClubIds.find((id) => !olderClubIds.includes(id));
    if (lostId) {
      // The user may have changed the form meanwhile.
      const options = { clubId: lostId, timeoutMs: onceOnlyTimeoutMs };
      await peltraClient().callUpdateClubInfo({ ...facts, division }, options);
      return lostId;
    }
    // Save this before the request: the phone may close the app before the answer arrives.
    this.olderClubIds ??= ownClubIds;
    await this.keep();
    try {
      const { clubId } = await peltraClient().callApplyClub(
        { ...facts, regionCode: division?.code },
        { timeoutMs: onceOnlyTimeoutMs },
      );
      return clubId;
    } catch (error) {
      if (isRefusal(error)) {
        this.olderClubIds = olderClubIds;
        void this.keep();
      }
      throw error;
    }
  }

  /** Keeps input that is newer than the draft, such as the city of a page that was open when the app was closed. */
  private async restore(): Promise<void> {
    const kept = await this.draft.read();
    if (!kept) return;
    const newer = listInput(this.form);
    this.form = { ...kept.form, ...Object.fromEntries(newer) };
    this.olderClubIds ??= kept.olderClubIds;
    this.sentAt ??= kept.sentAt;
    this.notify();
    if (newer.length > 0) await this.keep();
  }

  private async keep(): Promise<void> {
    const { form, olderClubIds, sentAt, leaving } = this;
    if (!leaving.signal.aborted) await this.draft.keep({ form, olderClubIds, sentAt });
  }
}

const listInput = (form: ClubForm) =>
  Object.entries(form).filter(([name, value]) => value !== emptyClubForm[name as keyof ClubForm]);

async function listOwnClubs(stuffId: string): Promise<string[]> {
  const { stuffClubs } = await peltraClient().callListStuffClubs({ stuffId });
  return stuffClubs.filter(({ role }) => role === ClubStuffRole.BOSS).map(({ clubId }) => clubId);
}
