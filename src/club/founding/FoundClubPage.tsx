/*
 * Shows the founding form and moves its data between the fields and a ClubFoundingModel. Edits go
 * to the model through change, a chosen city comes back through the late result of cityRoute, and
 * both picking a logo and submitting run as busy actions. Leaving passes through the back guard,
 * which may refuse because of a running request, a due offer or unsaved input. When the model
 * reports isFounded, an effect closes the page with the success result.
 */
import { CalendarPlus, Users, Wallet } from 'lucide-react';
import { useEffect } from 'react';
import { useBackGuard, useClosePage, useLateResult } from '#/navigation/pageHooks';
import { AppShellService } from '#/services/appShell';
import { getService } from '#/services/locator';
import { cityRoute } from '#/together/location/routes';
import { Checkbox } from '#/widgets/controls/Checkbox';
import { Page } from '#/widgets/controls/Page';
import { PageAppBar } from '#/widgets/controls/PageAppBar';
import { PillButton } from '#/widgets/controls/PillButton';
import { useBusyAction } from '#/widgets/controls/useBusyAction';
import { confirmLoss, tellStillSending } from '#/widgets/dialog/useUnsavedGuard';
import { keepCellphone } from '#/widgets/input/copiedNumbers';
import { Avatar } from '#/widgets/people/Avatar';
import { FormFieldRow } from '#/widgets/row/FormFieldRow';
import { FormRow } from '#/widgets/row/FormRow';
import { FormSection } from '#/widgets/row/FormSection';
import { usePageViewModel } from '#/widgets/viewModel/hooks';
import { openClubAgreement } from '../shared/openClubAgreement';
import { ClubFoundingModel } from './ClubFoundingModel';
import { hasInput, isComplete } from './clubForm';
import styles from './foundClub.module.css';
import { showDueOffer, tellSecretary } from './leaveForm';

/** The form that creates a club. Closes when the club exists. */
export default function FoundClubPage() {
  const model = usePageViewModel(() => new ClubFoundingModel());
  const { form, isFounded, change, pickCity } = model;
  const close = useClosePage<'create_club_success'>();
  // isPicking also matters to the back guard below: a logo that is still being picked has no
  // objectId in the form yet, so hasInput alone would miss it.
  const [pickLogo, isPicking] = useBusyAction(model.pickLogo);
  const [submit, isSending] = useBusyAction(model.submit);
  useLateResult(cityRoute, model.chooseCity);

  useBackGuard(async () => {
    // Read from the model and not from isSending, because isSending keeps the value of the render
    // that created this callback, while the model gives the current value after each await.
    if (model.isSubmitting) return tellStillSending();
    // The offer comes before the question about lost input, and when it is shown the user stays on
    // the form. If it was shown at 10:00, a second attempt at 10:05 finds it not due and goes on
    // to the next check.
    if (await showDueOffer(new Date())) return;
    // An untouched form closes without a question. A ticked agreement or a name of spaces doesn't
    // count as input, but a chosen city does.
    if ((isPicking || hasInput(form)) && !(await confirmLoss())) return;
    // The request may have begun while the question was open.
    if (model.isSubmitting) return tellStillSending();
    // The page stays open until both are done. tellSecretary waits for its stored flag but not for
    // the message itself, so a slow backend doesn't hold up the closing.
    await Promise.all([model.forget(), tellSecretary()]);
    // Closes without a result, so the opener can tell a cancelled form from a founded club.
    await close();
  });

  // Closing depends on isFounded and not on submit returning, so a submit that ends without a club
  // leaves the form and its input on the screen.
  useEffect(() => {
    if (isFounded) void close('create_club_success');
  }, [isFounded, close]);

  // The fields are inert while the request runs, so they can't be edited under it. The button
  // keeps its incomplete look for a cellphone such as 1380000000, which has 10 digits where
  // isComplete wants 11, but a tap still calls submit.
  return (
    <Page
      className={styles.page}
      bar={<PageAppBar />}
      footer={
        <>
          <Agreement checked={form.hasAgreed} onChange={(hasAgreed) => change({ hasAgreed })} />
          <PillButton
            size="medium"
            className={isComplete(form) ? undefined : styles.incomplete}
            onClick={submit}
          >
            立即入驻
          </PillButton>
        </>
      }
    >
      <FormSection
        className={styles.form}
        inert={isSending}
        title={<span className={styles.title}>填写入驻信息</span>}
        hasLines
      >
        <FormRow
          title="俱乐部头像"
          value={<Avatar url={form.logo.remoteUrl} size={64} />}
          onClick={pickLogo}
        />
        <FormFieldRow
          title="俱乐部名称"
          placeholder="填写俱乐部名称"
          value={form.name}
          onChange={(name) => change({ name })}
        />
        <FormRow
          title="俱乐部位置"
          value={form.city?.name}
          hint="填写俱乐部位置"
          onClick={pickCity}
        />
        <FormFieldRow
          title="主理人联系方式"
          placeholder="填写主理人电话号码"
          inputMode="tel"
          filter={keepCellphone}
          value={form.cellphone}
          onChange={(cellphone) => change({ cellphone })}
        />
        <p className={styles.notice}>自2024年1月1日起，新入驻的俱乐部交易手续费调整为1%</p>
      </FormSection>
      <ul className={styles.reasons}>
        {reasons.map(({ icon, title, text }) => (
          <li key={title}>
            {icon}
            <h2>{title}</h2>
            <p>{text}</p>
          </li>
        ))}
      </ul>
    </Page>
  );
}

/**
 * The titles are also the React keys of the list, so they must stay distinct. The array may stand
 * below the component because it is read during rendering, after the module has been evaluated.
 */
const reasons = [
  {
    icon: <CalendarPlus aria-hidden />,
    title: '发活动',
    text: '写好时间、路线和费用，大家在线报名、付款',
  },
  { icon: <Users aria-hidden />, title: '带队伍', text: '成员、教练和加入申请，都在手机上打理' },
  { icon: <Wallet aria-hidden />, title: '有收入', text: '每一场活动的收入，都看得清清楚楚' },
];

/**
 * A controlled pair: the tick lives in the form as hasAgreed, and Agreement keeps no state of its
 * own.
 */
interface AgreementProps {
  checked: boolean;
  onChange: (checked: boolean) => void;
}

/**
 * The links stand beside the checkbox and not inside it, so opening a document doesn't tick the
 * box. The checkbox gets the whole sentence as its name because the visible text is a separate
 * paragraph.
 */
function Agreement({ checked, onChange }: AgreementProps) {
  const shell = getService(AppShellService);
  // Each key is the visible title of a link and its React key. The order matters too, because the
  // entries are taken apart by position below.
  const agreements = {
    用户协议: () => shell.openUserAgreementPage(),
    隐私协议: () => shell.openPrivacyPolicyPage(),
    Peltra俱乐部产品服务协议: openClubAgreement,
  };
  // Object.entries keeps the order of insertion for these keys, so the first entry becomes user,
  // the second privacy and the third club. Moving a line in agreements would put a link in the
  // wrong place in the sentence.
  const [user, privacy, club] = Object.entries(agreements).map(([title, open]) => (
    <button key={title} type="button" className={styles.link} onClick={open}>
      《{title}》
    </button>
  ));
  return (
    <div className={styles.agreement}>
      <Checkbox
        name="我已阅读并同意Peltra《用户协议》《隐私协议》和《Peltra俱乐部产品服务协议》"
        size={16}
        checked={checked}
        onChange={onChange}
      />
      <p>
        我已阅读并同意Peltra{user}
        {privacy}和{club}
      </p>
    </div>
  );
}
