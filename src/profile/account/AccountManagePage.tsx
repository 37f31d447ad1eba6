/*
 * Lists the account settings: the WeChat binding and the deactivation of the account. Opening the
 * page also resumes a deactivation through the same service that starts one.
 */
import { useEffect } from 'react';
import { AccountService } from '#/services/accountService';
import { getService } from '#/services/locator';
import { FormRow } from '#/widgets/row/FormRow';
import { FormSection } from '#/widgets/row/FormSection';
import { SettingsFrame } from '../settings/SettingsFrame';
import { WeChatBindingRow } from './WeChatBindingRow';

export default function AccountManagePage() {
  // The void operator drops the promise, since an effect may return only a cleanup function or
  // nothing. The empty list keeps it from running again on later renders.
  useEffect(() => void getService(AccountService).resumeAccountDeactivation(), []);
  return (
    <SettingsFrame title="账号管理">
      <FormSection>
        <WeChatBindingRow />
      </FormSection>
      <FormSection>
        <FormRow title="注销账号" onClick={getService(AccountService).startAccountDeactivation} />
      </FormSection>
    </SettingsFrame>
  );
}
