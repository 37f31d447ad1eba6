/*
 * Renders all onboarding questions at once and lets the user work on one of them at a time. The
 * `stepIndex` of the view model decides which section takes input, how far the progress bar is and
 * whether the skip button is shown. The steps share this one model: they save through it, and its
 * notification renders the page again at the new index.
 */
import { type ComponentType, useRef } from 'react';
import { useBackGuard } from '#/navigation/pageHooks';
import { useKeyboardRoom } from '#/platform/keyboard/keyboardInset';
import { usePageViewModel } from '#/widgets/viewModel/hooks';
import { AvatarPreviewStep, AvatarUploadStep } from './AvatarSteps';
import { BirthdayStep } from './BirthdayStep';
import { CompleteProfileViewModel } from './CompleteProfileViewModel';
import { GenderStep } from './GenderStep';
import { NicknameStep } from './NicknameStep';
import styles from './onboarding.module.css';
import { type OnboardingStep, onboardingSteps } from './steps';

export interface StepProps {
  model: CompleteProfileViewModel;
}

/**
 * The `Record` type makes the compiler ask for a view as soon as a name is added to
 * `onboardingSteps`.
 */
const stepViews: Record<OnboardingStep, ComponentType<StepProps>> = {
  nickname: NicknameStep,
  gender: GenderStep,
  birthday: BirthdayStep,
  avatarUpload: AvatarUploadStep,
  avatarPreview: AvatarPreviewStep,
};

/** Asks a new user for the profile, one question at a time. The back button leads to the previous question. */
export default function CompleteProfilePage() {
  const model = usePageViewModel(() => new CompleteProfileViewModel());
  const { stepIndex } = model;
  const page = useRef<HTMLElement>(null);
  useKeyboardRoom(page);
  // Off at index 0, where there is no earlier question to go back to.
  useBackGuard(model.goToPreviousStep, stepIndex > 0);
  return (
    <main ref={page} className={styles.page} style={{ '--step': stepIndex }}>
      <progress
        className={styles.progress}
        aria-label="完善个人信息"
        value={stepIndex}
        max={onboardingSteps.length - 1}
      />
      {onboardingSteps[stepIndex] === 'avatarUpload' && (
        <button type="button" className={styles.skip} onClick={model.skipAvatar}>
          跳过
        </button>
      )}
      <div className={styles.pager}>
        {onboardingSteps.map((step, index) => {
          // The other steps stay mounted, so a typed answer survives going back. `inert` keeps
          // focus and clicks out of them.
          const Step = stepViews[step];
          return (
            <section key={step} className={styles.step} inert={index !== stepIndex}>
              <Step model={model} />
            </section>
          );
        })}
      </div>
    </main>
  );
}
