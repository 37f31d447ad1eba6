/*
 * Holds the state of the onboarding: the current step, the avatar and the profile from which the
 * answers start. A submitted step goes to the repository first, and the index moves only after a
 * success. An avatar is uploaded before it takes the same path, with its object id as the change.
 */
import { create } from '@bufbuild/protobuf';
import { navigation } from '#/navigation/navigator';
import { UserBaseProfileSchema } from '#/proto/gen/peltra/person_pb';
import { getService } from '#/services/locator';
import { skipProfileCompletion } from '#/services/profileCompletion';
import { UserProfileStore } from '#/services/userProfileStore';
import { awaitViewStateWithToast } from '#/widgets/toast/awaitViewStateWithToast';
import { showLoadingWhile } from '#/widgets/toast/toasts';
import { uploadPickedPictures } from '#/widgets/upload/uploadPickedPictures';
import { BaseViewModel } from '#/widgets/viewModel/BaseViewModel';
import { type ProfileChanges, updateProfile } from '../profileRepository';
import { findOpenStep, onboardingSteps } from './steps';

export class CompleteProfileViewModel extends BaseViewModel {
  /** The profile at the time when the page was opened. */
  readonly profile =
    getService(UserProfileStore).getCurrentUserProfile() ?? create(UserBaseProfileSchema);
  /**
   * Fields are initialised from top to bottom, so `profile` must be declared above. With a
   * nickname and a gender but no birth year, this starts at index 2.
   */
  stepIndex = onboardingSteps.indexOf(findOpenStep(this.profile));
  avatarUrl = this.profile.avatarUrl;
  private readonly leaving = new AbortController();

  constructor() {
    super();
    this.track(() => this.leaving.abort());
  }

  /** Saves one step. A failure shows a toast and keeps the step open. */
  async submitOnboardingStep(changes: ProfileChanges, { goNext = true } = {}): Promise<boolean> {
    const answer = await showLoadingWhile('更新中...', updateProfile(changes));
    // The page may have closed during the request. The result is then false even if the backend
    // has saved the changes.
    if (this.isDisposed) return false;
    await awaitViewStateWithToast(answer, () => goNext && this.goToNextOnboardingStep());
    return answer.state === 'success';
  }

  async changeAvatar({ goNext }: { goNext: boolean }): Promise<void> {
    const [upload] = await uploadPickedPictures('avatar', { signal: this.leaving.signal });
    // Nothing was uploaded, so the step stays as it is.
    if (!upload) return;
    const { objectId, remoteUrl } = upload;
    if (!(await this.submitOnboardingStep({ avatarObjectId: objectId }, { goNext }))) return;
    // Set only after the profile has accepted the picture, so a failed save leaves the old avatar
    // in place.
    this.avatarUrl = remoteUrl;
    this.notify();
  }

  /**
   * Needs an index above 0, which the page ensures with its back guard. An arrow function, because
   * it is passed on without its object.
   */
  readonly goToPreviousStep = (): void => {
    this.stepIndex -= 1;
    this.notify();
  };

  readonly skipAvatar = async (): Promise<void> => {
    // Must succeed before the page is left: if it rejects, the navigation doesn't run.
    await skipProfileCompletion();
    await this.enterMainPage();
  };

  /** Closes all other pages, so that the back button leaves the app. */
  readonly enterMainPage = (): Promise<void> => navigation.popAllAndGo('/');

  private goToNextOnboardingStep(): void {
    this.stepIndex += 1;
    this.notify();
  }
}
