/*
 * Lets a user fill in, check and send the papers for one of three account types, or sends them to
 * the choice of type when the page argument is none of these. A MerchantFormModel holds the
 * papers, and its signUrl decides what the page shows: the form while it is undefined, the
 * contract view afterwards. On the way to the model's submit, an upload in progress, a missing
 * entry or an unconfirmed check each stop the action.
 */
import type { PageProps } from '#/navigation/routeDef';
import { MerchantType } from '#/proto/gen/peltra/merchant_pb';
import { Page } from '#/widgets/controls/Page';
import { useBusyAction } from '#/widgets/controls/useBusyAction';
import { useUnsavedGuard } from '#/widgets/dialog/useUnsavedGuard';
import { StateView } from '#/widgets/stateViews/StateView';
import { showTextToast } from '#/widgets/toast/toasts';
import { usePageViewModel } from '#/widgets/viewModel/hooks';
import { openChooseIdentityPage, openMerchantStatus } from '../routes';
import signingUrl from './assets/signing.svg';
import { ContractView, canSignInApp, openMerchantSigningPage } from './ContractView';
import { confirmPapers } from './MerchantConfirmDialog';
import { CompanyMerchantForm, PersonalMerchantForm } from './MerchantForm';
import { MerchantFormModel } from './MerchantFormModel';
import { buildConfirmRows, findMissing } from './papers';
import { SubmitButton } from './SubmitButton';

const types: readonly MerchantType[] = [
  MerchantType.INDIVIDUAL,
  MerchantType.INDIVIDUAL_BUSINESS,
  MerchantType.COMPANY,
];

export default function CreateMerchantPage({ args: type }: PageProps<MerchantType>) {
  if (types.includes(type)) return <MerchantFormPage type={type} />;
  return (
    <Page title="开通收款账户">
      <StateView
        picture={signingUrl}
        title="还没有选择收款账户类型"
        buttonText="去选择"
        onAction={openChooseIdentityPage}
      />
    </Page>
  );
}

function MerchantFormPage({ type }: { type: MerchantType }) {
  const model = usePageViewModel(() => new MerchantFormModel(type));
  const { papers, kind, signUrl } = model;
  // An empty signUrl also counts as sent, since the model stores '' when the answer holds no
  // http(s) URL. A truthiness test would show the form again after such a success.
  const isSent = signUrl !== undefined;
  const missing = findMissing(papers, kind);
  const isPersonal = kind === 'personal';

  const [submitMerchantForm, isSending] = useBusyAction(async () => {
    // This check must come first: during a replacement, papers still hold the old photo, so
    // findMissing wouldn't object and the old photo would be sent.
    if (model.isUploading) return showTextToast('照片还在上传，请稍等');
    if (missing) return showTextToast(missing);
    if (!(await confirmPapers(buildConfirmRows(papers, kind)))) return;
    const reason = await model.submit();
    // Don't open a page for a user who has left this one.
    if (model.isDisposed) return;
    // Without a reason, signUrl tells the rest. It is still undefined after a failure that isn't a
    // refusal, for which the model has shown a toast, so nothing opens.
    if (reason !== undefined) void openMerchantStatus({ reason });
    else if (model.signUrl && canSignInApp(model.signUrl))
      void openMerchantSigningPage(model.signUrl);
  });
  // Not `isSending`, which includes the time in which people read their papers once more.
  useUnsavedGuard(!isSent && model.hasInput, model.isSubmitting, model.forget);

  // The contract view shares the form's model, so returnToForm only has to clear signUrl to bring
  // the form back with its papers.
  if (isSent) {
    return (
      <Page title="签约与审核">
        <ContractView model={model} />
      </Page>
    );
  }
  return (
    <Page
      title={isPersonal ? '2/2 填写个人加入信息' : '2/2 填写企业加入信息'}
      footer={<SubmitButton isComplete={!missing} onClick={submitMerchantForm} />}
    >
      {/* Disabled while sending: later changes would be lost. */}
      <div inert={isSending}>
        {isPersonal ? (
          <PersonalMerchantForm model={model} />
        ) : (
          <CompanyMerchantForm model={model} />
        )}
      </div>
    </Page>
  );
}
