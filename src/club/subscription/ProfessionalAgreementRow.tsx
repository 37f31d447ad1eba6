/*
 * Shows the consent checkbox with links to the two agreements. The consent is kept in the shared
 * selection, not here, so that the purchase started from the page's button can see it.
 */
import { AppShellService } from '#/services/appShell';
import { getService } from '#/services/locator';
import { Checkbox } from '#/widgets/controls/Checkbox';
import type { ProfessionalPurchaseSelection } from './ProfessionalPurchaseSelection';
import styles from './purchase.module.css';

/**
 * The name is that of the page without its ending: 'payment-protocol' opens
 * /static/agreement/payment-protocol.html.
 */
function openAgreement(title: string, name: string): Promise<void> {
  const shell = getService(AppShellService);
  return shell.openWebPage(title, shell.addressOf(`/static/agreement/${name}.html`));
}

const openServiceAgreement = () =>
  openAgreement('Peltra会员服务使用协议', 'professional-service-usage-agreement');
const openPaymentAgreement = () => openAgreement('Peltra专业版服务支付协议', 'payment-protocol');

/** The purchase requires this consent. */
export function ProfessionalAgreementRow({
  selection: { agreed, agree },
}: {
  selection: ProfessionalPurchaseSelection;
}) {
  // The links stand beside the checkbox, not inside it, so reading an agreement doesn't change the
  // consent.
  return (
    <div className={styles.agreement}>
      <Checkbox checked={agreed} onChange={agree} name="同意会员服务和支付协议" size={16} />
      <p>
        我已阅读并同意Peltra
        <button type="button" onClick={openServiceAgreement}>
          《Peltra会员服务使用协议》
        </button>
        与
        <button type="button" onClick={openPaymentAgreement}>
          《Peltra支付协议》
        </button>
      </p>
    </div>
  );
}
