/*
 * Collects the name, the number and, for a passport, the gender and birth date of a person, and
 * hands the finished document to `send`. One input object in the view model holds all values: the
 * rows replace parts of it, and each render derives from it the visible rows and the first
 * problem. Submitting shows that problem as a toast or else sends the document, and only success
 * answers the surrounding dialog. While the request runs, the rows are inert and going back is
 * guarded.
 */
import { wrapAsViewState } from '#/data/viewState';
import { useBackGuard } from '#/navigation/pageHooks';
import { GenderOfPeltra } from '#/proto/gen/peltra/person_pb';
import { AppShellService } from '#/services/appShell';
import { getService } from '#/services/locator';
import { PillButton } from '#/widgets/controls/PillButton';
import { useBusyAction } from '#/widgets/controls/useBusyAction';
import { useAnswer } from '#/widgets/dialog/useAnswer';
import { tellStillSending, useUnsavedGuard } from '#/widgets/dialog/useUnsavedGuard';
import { keepLettersAndDigits } from '#/widgets/input/copiedNumbers';
import { FormFieldRow } from '#/widgets/row/FormFieldRow';
import { FormRow } from '#/widgets/row/FormRow';
import { FormSection } from '#/widgets/row/FormSection';
import { showActionSheet } from '#/widgets/sheet/actionSheet';
import { showDateTimePickerSheet } from '#/widgets/sheet/dateTimePickerSheet';
import { awaitViewStateWithToast } from '#/widgets/toast/awaitViewStateWithToast';
import { showTextToast } from '#/widgets/toast/toasts';
import { usePageViewModel, useViewModelValue } from '#/widgets/viewModel/hooks';
import { findInsurableBirthdays } from '../shared/insurableAge';
import { IdentityFormViewModel } from './IdentityFormViewModel';
import styles from './identityForm.module.css';
import {
  describeBirthday,
  describeDocument,
  findProblem,
  type IdentityDocument,
  type IdentityKind,
  type MissingTexts,
} from './identityInput';

export interface IdentityFormTexts {
  /**
   * The name has one hint for both kinds, while the messages in `missing` differ by kind for both
   * fields.
   */
  hints: { name: string; number: Record<IdentityKind, string> };
  missing: MissingTexts;
  /**
   * Serves as the title of the row and, after 选择, as the title of the date picker, so it must read
   * well in both places.
   */
  birthday: string;
  submit: string;
  done: string;
}

interface IdentityFormProps {
  texts: IdentityFormTexts;
  /**
   * Must reject if the document wasn't accepted: the form ignores the resolved value and takes
   * resolving as success.
   */
  send: (document: IdentityDocument) => Promise<unknown>;
}

/**
 * The action sheet answers with an index into this list, so its order is also the order of the
 * choices on screen.
 */
const kinds: readonly IdentityKind[] = ['idCard', 'passport'];
const kindNames = { idCard: '身份证', passport: '护照' };
/**
 * Runs parallel to `genderNames`: index 1 is female here and 女 there. Reorder both together.
 */
const genders = [GenderOfPeltra.GENDER_MALE, GenderOfPeltra.GENDER_FEMALE];
const genderNames = ['男', '女'];
const maxTextLength = 30;

/** Asks for the identity document of a person. The sheet closes only when the backend has accepted it. */
export function IdentityForm({ texts, send }: IdentityFormProps) {
  const model = usePageViewModel(() => new IdentityFormViewModel());
  const answer = useAnswer<void>();
  const { kind, name, number, gender } = model.input;
  const isPassport = kind === 'passport';
  // One result per render serves both the look of the button and the check on submit. The age is
  // judged by the date of that render.
  const problem = findProblem(model.input, texts.missing, new Date());

  // Without a choice the index becomes -1, for which the list has no entry. The current kind is
  // then passed on, and the model ignores it, so the fields aren't cleared.
  async function chooseKind() {
    const index = await showActionSheet(kinds.map((one) => kindNames[one]));
    model.chooseKind(kinds[index ?? -1] ?? kind);
  }

  // Without a choice the previous gender is written back, which may still be undefined.
  async function chooseGender() {
    const index = await showActionSheet(genderNames);
    model.change({ gender: genders[index ?? -1] ?? gender });
  }

  // The button can be pressed while the form is incomplete, as this is how the user learns what is
  // missing.
  const [submit, isSending] = useBusyAction(async () => {
    if (problem) return showTextToast(problem);
    await awaitViewStateWithToast(wrapAsViewState(send(describeDocument(model.input))), () => {
      showTextToast(texts.done);
      answer();
    });
  });
  // Spaces alone don't count as unsaved input, nor does a gender or birthday without a name or
  // number.
  useUnsavedGuard(Boolean(name.trim() || number.trim()));
  // Stay until the answer is there, however late: a second try could buy a second policy.
  useBackGuard(tellStillSending, isSending);

  // `inert` stops edits to a document that is already on its way. The key remounts the number
  // field when the kind changes, so no state inside the field passes from one kind of number to
  // the other.
  return (
    <div className={styles.form}>
      <FormSection hasLines inert={isSending}>
        <FormRow title="证件类型" value={kindNames[kind]} onClick={chooseKind} />
        <FormFieldRow
          title="姓名"
          value={name}
          onChange={(text) => model.change({ name: text })}
          placeholder={texts.hints.name}
          maxLength={maxTextLength}
        />
        {isPassport && (
          <FormRow
            title="性别"
            value={gender && genderNames[genders.indexOf(gender)]}
            hint="未选择"
            onClick={chooseGender}
          />
        )}
        {isPassport && <BirthDateRow model={model} title={texts.birthday} />}
        <FormFieldRow
          key={kind}
          title={`${kindNames[kind]}号`}
          value={number}
          onChange={(text) => model.change({ number: text })}
          placeholder={texts.hints.number[kind]}
          maxLength={maxTextLength}
          filter={keepLettersAndDigits}
          autoCapitalize="characters"
          spellCheck={false}
        />
      </FormSection>
      <AgreementNote />
      <PillButton
        className={problem ? styles.incomplete : ''}
        size="medium"
        tone="dark"
        onClick={submit}
      >
        {texts.submit}
      </PillButton>
    </div>
  );
}

function BirthDateRow({ model, title }: { model: IdentityFormViewModel; title: string }) {
  const birthday = useViewModelValue(model, ({ input }) => input.birthday);

  async function choose() {
    const now = new Date();
    // A `Date` counts months from 0, so a stored month 3 is passed as 2. Without a birthday the
    // picker starts at 1 January thirty years back: in 2026, that is 1 January 1996.
    const date = await showDateTimePickerSheet('date', `选择${title}`, {
      ...findInsurableBirthdays(now),
      initialValue: birthday
        ? new Date(birthday.year, birthday.month - 1, birthday.day)
        : new Date(now.getFullYear() - 30, 0, 1),
      confirmText: '确定',
    });
    // Closing the picker without a date keeps the earlier birthday.
    if (!date) return;
    // Reads the local parts, matching the local dates given to the picker. UTC parts could be a
    // day off.
    const [year, month, day] = [date.getFullYear(), date.getMonth() + 1, date.getDate()];
    model.change({ birthday: { year, month, day } });
  }

  return (
    <FormRow
      title={title}
      value={birthday && describeBirthday(birthday)}
      hint="请填写出生日期"
      onClick={choose}
    />
  );
}

function AgreementNote() {
  // Both methods are passed on detached from `shell`, so they have to work without it as `this`.
  const shell = getService(AppShellService);
  return (
    <p className={styles.note}>
      你的个人信息我们将严格保密并仅用于投保使用，详情可查看
      <button type="button" onClick={shell.openPrivacyPolicyPage}>
        《隐私政策》
      </button>
      和
      <button type="button" onClick={shell.openUserAgreementPage}>
        《用户协议》
      </button>
    </p>
  );
}
