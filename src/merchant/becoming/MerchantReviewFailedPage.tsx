/*
 * Tells the user that the papers were refused, shows the reason and offers one button to try
 * again. The page arguments alone decide where that button leads: back to the page below, to the
 * photo update, or to a new form. A blank reason is replaced by a general sentence.
 */
import { PageTitle } from '#/navigation/PageTitle';
import { useClosePage } from '#/navigation/pageHooks';
import type { PageProps } from '#/navigation/routeDef';
import { Page } from '#/widgets/controls/Page';
import { PageAppBar } from '#/widgets/controls/PageAppBar';
import { PillButton } from '#/widgets/controls/PillButton';
import {
  type MerchantStatusPageArgs,
  openCreateMerchant,
  replaceWithUpdateMerchantImage,
} from '../routes';
import refusedUrl from './assets/papers_refused.svg';
import styles from './reviewFailed.module.css';

/** Only for papers that the bank has refused, not for failed calls. */
export default function MerchantReviewFailedPage({ args }: PageProps<MerchantStatusPageArgs>) {
  const { reason, source, isUploadPic, merchantType } = args;
  const close = useClosePage();

  // The order of the tests matters: source is checked before isUploadPic, so without a source the
  // page just closes, even if isUploadPic is set. The create page passes only a reason and relies
  // on this.
  function mend(): Promise<unknown> {
    // The page below is the form, with all input.
    if (!source) return close();
    // Here the account exists and new photos are enough. The type is passed on because the update
    // request differs between an individual and an individual business.
    if (isUploadPic) return replaceWithUpdateMerchantImage(merchantType);
    return openCreateMerchant(merchantType);
  }

  return (
    <Page className={styles.page} bar={<PageAppBar className={styles.bar} />}>
      <section className={styles.refusal}>
        <img src={refusedUrl} width={160} height={160} alt="" />
        <PageTitle>你提交的信息未审核通过哦</PageTitle>
        <p>请检查基本信息和资质信息是否一致</p>
        <PillButton size="medium" tone="dark" className={styles.button} onClick={mend}>
          重新上传
        </PillButton>
      </section>
      <section className={styles.reason}>
        <h2>失败原因</h2>
        <p>{reason.trim() || '账户资料验证失败，请重新提交资料'}</p>
      </section>
    </Page>
  );
}
