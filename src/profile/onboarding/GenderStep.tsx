/*
 * Asks for the gender with two picture radio buttons and saves the choice as one onboarding step.
 * The choice lives in local state until the form is submitted, and only then reaches the model.
 */
import { useState } from 'react';
import { PageTitle } from '#/navigation/PageTitle';
import { GenderOfPeltra } from '#/proto/gen/peltra/person_pb';
import femaleUrl from '../assets/gender_female.svg';
import maleUrl from '../assets/gender_male.svg';
import type { StepProps } from './CompleteProfilePage';
import styles from './onboarding.module.css';
import { StepForm } from './StepForm';

/**
 * The order here is the order on the page. Only `value` is sent to the backend, `name` is just the
 * label.
 */
const choices = [
  { value: GenderOfPeltra.GENDER_FEMALE, name: '甜酷girl', pictureUrl: femaleUrl },
  { value: GenderOfPeltra.GENDER_MALE, name: '奇迹boy', pictureUrl: maleUrl },
];

export function GenderStep({ model }: StepProps) {
  // An unspecified gender matches neither choice, so no radio button is checked and the form can't
  // be sent until the user picks one.
  const [gender, setGender] = useState(model.profile.gender);
  return (
    <StepForm
      canGoOn={gender !== GenderOfPeltra.GENDER_UNSPECIFIED}
      onSubmit={() => model.submitOnboardingStep({ gender })}
    >
      <PageTitle className={styles.title}>你是女生还是男生？</PageTitle>
      <p className={styles.subtitle}>推荐更适合你的潮酷活动</p>
      <div className={styles.genders}>
        {choices.map(({ value, name, pictureUrl }) => (
          <label key={value} className={styles.gender}>
            <input
              type="radio"
              name="gender"
              checked={gender === value}
              onChange={() => setGender(value)}
            />
            <img src={pictureUrl} width={108} height={112} alt="" />
            {name}
          </label>
        ))}
      </div>
    </StepForm>
  );
}
