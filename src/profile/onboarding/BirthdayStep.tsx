/*
 * Asks for the birthday with date wheels and saves the chosen day as one onboarding step. The
 * wheels start at the stored birthday, or at the current day if none can be read, so the form can
 * be sent at once.
 */
import { useState } from 'react';
import { PageTitle } from '#/navigation/PageTitle';
import { DateTimeWheels } from '#/widgets/input/DateTimeWheels';
import { readBirthday, toBirthday } from '../birthday';
import type { StepProps } from './CompleteProfilePage';
import styles from './onboarding.module.css';
import { StepForm } from './StepForm';

export function BirthdayStep({ model }: StepProps) {
  // Kept in state so that the upper limit of the wheels doesn't move between renders.
  const [today] = useState(() => new Date());
  const [date, setDate] = useState(() => readBirthday(model.profile.birthday) ?? today);
  const birthday = toBirthday(date);
  return (
    <StepForm canGoOn onSubmit={() => model.submitOnboardingStep({ birthday })}>
      <PageTitle className={styles.title}>你的生日是哪天？</PageTitle>
      <p className={styles.subtitle}>推荐更适合你的潮酷活动</p>
      <div className={styles.birthday}>
        <DateTimeWheels mode="date" value={date} onChange={setDate} max={today} />
      </div>
    </StepForm>
  );
}
