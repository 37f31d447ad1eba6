/*
 * Asks for the nickname and saves it without outer spaces. The field keeps the text as typed,
 * while the check and the submission use the trimmed form.
 */
import { useRef, useState } from 'react';
import { PageTitle } from '#/navigation/PageTitle';
import { useFocusAtRest } from '#/navigation/pageHooks';
import { TextField } from '#/widgets/input/TextField';
import type { StepProps } from './CompleteProfilePage';
import styles from './onboarding.module.css';
import { StepForm } from './StepForm';

/**
 * Applies to the text in the field, so outer spaces count too.
 */
const maxNicknameLength = 11;

export function NicknameStep({ model }: StepProps) {
  const [text, setText] = useState(model.profile.nickname);
  const field = useRef<HTMLInputElement>(null);
  useFocusAtRest(field);
  // Derived on each render: " 小山 " is sent as "小山", and spaces alone become '', which blocks the
  // form.
  const nickname = text.trim();
  return (
    <StepForm canGoOn={nickname !== ''} onSubmit={() => model.submitOnboardingStep({ nickname })}>
      <PageTitle className={styles.title}>
        嗨～！
        <br />
        你叫什么名字？
      </PageTitle>
      <p className={styles.subtitle}>完善个人信息</p>
      <TextField
        ref={field}
        className={styles.nickname}
        aria-label="昵称"
        autoComplete="nickname"
        enterKeyHint="next"
        maxLength={maxNicknameLength}
        value={text}
        onChange={setText}
      />
    </StepForm>
  );
}
