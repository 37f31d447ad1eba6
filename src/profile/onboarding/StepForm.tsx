/*
 * Gives the onboarding questions a common form, which runs the step's `onSubmit` and shows on the
 * button that it is busy.
 */
import type { FormEvent, ReactNode } from 'react';
import { NextButton } from '#/widgets/controls/NextButton';
import { useBusyAction } from '#/widgets/controls/useBusyAction';
import styles from './onboarding.module.css';

interface StepFormProps {
  children: ReactNode;
  canGoOn: boolean;
  onSubmit: () => Promise<unknown>;
}

/** A form with one question and a button to continue. */
export function StepForm({ children, canGoOn, onSubmit }: StepFormProps) {
  const [run, isBusy] = useBusyAction(onSubmit);

  function submit(event: FormEvent) {
    // Otherwise the browser would load the page anew and the onboarding state would be lost.
    event.preventDefault();
    // Checked here as well, so the rule doesn't rest on the disabled button alone.
    if (canGoOn) run();
  }

  return (
    <form onSubmit={submit}>
      {children}
      <NextButton className={styles.next} disabled={!canGoOn} isBusy={isBusy} />
    </form>
  );
}
