/*
 * Collects new photos for an existing account, sends them, and leaves the onboarding pages after a
 * success. A MerchantImageUpdateModel holds the photos under a draft separate from those of the
 * forms. Both ID card sides are required and the licence is optional. An upload in progress or a
 * missing side stops the action before anything is sent.
 */
import { useClosePage } from '#/navigation/pageHooks';
import type { PageProps } from '#/navigation/routeDef';
import type { MerchantType } from '#/proto/gen/peltra/merchant_pb';
import { Page } from '#/widgets/controls/Page';
import { useBusyAction } from '#/widgets/controls/useBusyAction';
import { useUnsavedGuard } from '#/widgets/dialog/useUnsavedGuard';
import { FormSection } from '#/widgets/row/FormSection';
import { showTextToast } from '#/widgets/toast/toasts';
import { usePageViewModel } from '#/widgets/viewModel/hooks';
import { leaveOnboarding } from './leaveOnboarding';
import { ExampleLink, PhotoField, SectionTitle } from './MerchantForm';
import { MerchantImageUpdateModel } from './MerchantImageUpdateModel';
import { IdCardTiles, MerchantPhotoTile } from './MerchantPhotoTile';
import styles from './merchantForm.module.css';
import { SubmitButton } from './SubmitButton';

export default function UpdateMerchantImagePage({ args: type }: PageProps<MerchantType>) {
  const model = usePageViewModel(() => new MerchantImageUpdateModel(type));
  const { missing, hasInput } = model;
  const close = useClosePage();

  const [submit, isSending] = useBusyAction(async () => {
    // A photo joins the papers only when its upload has ended. Sending earlier would leave out a
    // new licence without a word, since missing doesn't cover it.
    if (model.isUploading) return showTextToast('照片还在上传，请稍等');
    if (missing) return showTextToast(missing);
    // On false the model has already dealt with the failure and kept the photos, so the user can
    // try again from here.
    if (!(await model.submit())) return;
    // Comes before the check for a closed page, so that a user who has left still learns that the
    // photos arrived.
    showTextToast('资料已上传，请耐心等待审核');
    if (model.isDisposed) return;
    // Also closes the dialog that asks whether to leave.
    await close();
    // Runs after this page has closed, and not at all for a user who left during the sending,
    // whose current page should stay.
    await leaveOnboarding();
  });
  // Unlike on the create page, isSending fits here, as the action has no confirmation step during
  // which it would wait for the user.
  useUnsavedGuard(hasInput, isSending, model.forget);

  // Both sources are fixed, so no tile asks: ID card photos come from the album, the licence from
  // the camera. The form is inert while sending, which keeps the photos on screen the same as
  // those sent.
  return (
    <Page title="修改认证图片" footer={<SubmitButton isComplete={!missing} onClick={submit} />}>
      <div className={styles.form} inert={isSending}>
        <FormSection
          title={<SectionTitle action={<ExampleLink />}>请上传清晰完整的身份证正反面</SectionTitle>}
        >
          <IdCardTiles model={model} source="gallery" />
        </FormSection>
        <FormSection title={<SectionTitle isOptional>请上传营业执照（选填）</SectionTitle>}>
          <PhotoField label="上传企业营业执照：">
            <MerchantPhotoTile name="license" model={model} source="camera" />
          </PhotoField>
        </FormSection>
      </div>
    </Page>
  );
}
