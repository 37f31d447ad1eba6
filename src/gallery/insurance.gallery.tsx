/*
 * Offers buttons that open the insurance and identity sheets. While the module loads it registers
 * an AppShellService, and each button logs in to the sandbox before its sheet opens.
 */
import { showAddIdentitySheet, showClaimantSheet } from '#/payment/insurance/identitySheets';
import { showInsurancePlanSheet } from '#/payment/insurance/insurancePlanSheet';
import { AppShellService } from '#/services/appShell';
import { registerService } from '#/services/locator';
import { PillButton } from '#/widgets/controls/PillButton';
import { showTextToast } from '#/widgets/toast/toasts';
import { logInToSandbox } from './sandboxSession';

// The cast lets an object with just these two methods pass as the whole service. Web pages are not
// opened; a toast shows their title and address.
registerService(AppShellService, {
  addressOf: (path) => new URL(path, location.origin).href,
  openWebPage: async (title, url) => showTextToast(`${title}: ${url}`),
} as AppShellService);

/**
 * Turns a sheet into a click handler. The sheet waits for the login, and if that fails, `show` is
 * never called.
 */
const after = (show: () => Promise<unknown>) => async () => {
  await logInToSandbox();
  await show();
};

export const examples = {
  showInsurancePlanSheet: (
    <PillButton onClick={after(() => showInsurancePlanSheet('insurance-1'))}>保险方案</PillButton>
  ),
  'IdentityForm: for signing up, for a claim': (
    <>
      <PillButton onClick={after(showAddIdentitySheet)}>新增报名人</PillButton>
      <PillButton onClick={after(() => showClaimantSheet(async () => {}))}>领取保障</PillButton>
    </>
  ),
};
