import { AccountService } from '#/services/accountService';
import { getService } from '#/services/locator';
import { SettingsFrame, SettingsGroup } from '../settings/SettingsFrame';
import { SettingsMenuRow } from '../settings/SettingsMenuRow';
import { WeChatBindingRow } from './WeChatBindingRow';

export default function AccountManagePage() {
  return (
    <SettingsFrame title="账号管理">
      <SettingsGroup>
        <WeChatBindingRow />
      </SettingsGroup>
      <SettingsGroup>
        <SettingsMenuRow
          title="注销账号"
          onClick={getService(AccountService).startAccountDeactivation}
        />
      </SettingsGroup>
    </SettingsFrame>
  );
}
