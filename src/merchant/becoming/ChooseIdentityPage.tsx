import { openClubAgreement } from '#/club/shared/openClubAgreement';
import { usePageReturn } from '#/navigation/pageHooks';
import { MerchantType } from '#/proto/gen/peltra/merchant_pb';
import { MerchantStatus } from '#/proto/gen/peltra/person_pb';
import { AppShellService } from '#/services/appShell';
import { getService } from '#/services/locator';
import offUrl from '#/widgets/assets/checkbox_off.svg';
import onUrl from '#/widgets/assets/checkbox_on.svg';
import { AssetIcon } from '#/widgets/controls/AssetIcon';
import { Checkbox } from '#/widgets/controls/Checkbox';
import { Page } from '#/widgets/controls/Page';
import { showTextToast } from '#/widgets/toast/toasts';
import { usePageViewModel } from '#/widgets/viewModel/hooks';
import { openCreateMerchant } from '../routes';
import { ChooseIdentityViewModel } from './ChooseIdentityViewModel';
import styles from './chooseIdentity.module.css';

interface MerchantTypeOption {
  type: MerchantType;
  title: string;
  description: string;
  isPersonal?: boolean;
}

const options: readonly MerchantTypeOption[] = [
  {
    type: MerchantType.INDIVIDUAL,
    title: '个人收款账户',
    description: '交易结算账户为个人银行结算账户，即凭个人身份证件以自然人名称开立的银行结算账户。',
    isPersonal: true,
  },
  {
    type: MerchantType.INDIVIDUAL_BUSINESS,
    title: '个体商户账户',
    description: '交易结算账户为企业银行结算账户，是为个体工商户、非企业法人办理结算业务的账户。',
  },
  {
    type: MerchantType.COMPANY,
    title: '企业收款账户',
    description: '交易结算账户为企业银行结算账户，是为企业法人办理结算业务的账户。',
  },
];

/** Shown to users who have already applied for an account. */
const notices: Partial<Record<MerchantStatus, string>> = {
  [MerchantStatus.WAITING_SIGN]:
    '你提交过的资料正在等待签约或审核。还没有签约的话，请重新提交一次。',
  [MerchantStatus.NORMAL]: '你的收款账户已经开通，可以直接提现，不用再申请了。',
};

/** The first step of the application for a merchant account. */
export default function ChooseIdentityPage() {
  const model = usePageViewModel(() => new ChooseIdentityViewModel());
  const { hasAgreed, selectedType, status } = model;
  const notice = notices[status];
  usePageReturn(() => model.readAccount());

  function choose(type: MerchantType) {
    if (!hasAgreed) return showTextToast('请勾选协议');
    model.select(type);
    void openCreateMerchant(type);
  }

  return (
    <Page
      title="1/2 选择收款账户类型"
      footer={<Agreement checked={hasAgreed} onChange={model.agree} />}
    >
      <div className={styles.choice}>
        {notice && (
          <p className={styles.notice} role="status">
            {notice}
          </p>
        )}
        <h2>请选择收款账户类型：</h2>
        {options.map(({ type, title, description, isPersonal }) => (
          <button
            key={type}
            type="button"
            className={styles.option}
            data-personal={isPersonal}
            aria-pressed={type === selectedType}
            onClick={() => choose(type)}
          >
            <span className={styles.title}>
              {title}
              {isPersonal && <span className={styles.badge}>推荐</span>}
              <AssetIcon src={type === selectedType ? onUrl : offUrl} size={20} />
            </span>
            <span className={styles.description}>{description}</span>
          </button>
        ))}
      </div>
    </Page>
  );
}

interface AgreementProps {
  checked: boolean;
  onChange: (hasAgreed: boolean) => void;
}

function Agreement({ checked, onChange }: AgreementProps) {
  const shell = getService(AppShellService);
  const openUserAgreement = () =>
    shell.openWebPage('Peltra会员服务使用协议', shell.addressOf('/agreements/agreement.html'));
  return (
    <div className={styles.agreement}>
      <Checkbox
        name="我已阅读并同意《用户协议》、《隐私政策》和《Peltra俱乐部产品服务协议》"
        size={20}
        checked={checked}
        onChange={onChange}
      />
      <p>
        我已阅读并同意Peltra
        <button type="button" onClick={openUserAgreement}>
          《用户协议》
        </button>
        <button type="button" onClick={shell.openPrivacyPolicyPage}>
          《隐私政策》
        </button>
        和
        <button type="button" onClick={openClubAgreement}>
          《Peltra俱乐部产品服务协议》
        </button>
      </p>
    </div>
  );
}
