/*
 * Lets the user top up coins: it shows the balance, the plans, two payment methods and a pay
 * button. The selection lives in the CoinRechargeViewModel, not in React state; taps on tiles and
 * methods go to the model, and the page reads the outcome back from it. Only the plans sit inside
 * ViewModelHost, so the balance, the methods and the pay button are drawn while the plans still
 * load or when there are none.
 */
import aliPayUrl from '#/payment/shared/assets/ali_pay.svg';
import weChatPayUrl from '#/payment/shared/assets/wechat_pay.svg';
import type { PayMethod } from '#/payment/shared/payOrder';
import { AppShellService } from '#/services/appShell';
import { getService } from '#/services/locator';
import { PillButton } from '#/widgets/controls/PillButton';
import { isPayable, readFen } from '#/widgets/format/price';
import { EmptyStateView } from '#/widgets/stateViews/EmptyStateView';
import { Skeleton } from '#/widgets/stateViews/Skeleton';
import { usePageViewModel } from '#/widgets/viewModel/hooks';
import { ViewModelHost } from '#/widgets/viewModel/ViewModelHost';
import { ShopSheet } from '../ShopSheet';
import { CoinAmount } from '../shared/CoinAmount';
import { useCoinBalance } from '../shared/useCoinBalance';
import { CoinRechargeViewModel } from './CoinRechargeViewModel';
import { PlanTile } from './PlanTile';
import { formatYuanPrice } from './priceText';
import styles from './recharge.module.css';
import { SelectedMark } from './SelectedMark';

/**
 * Each entry holds the value given to the model, the label and the icon. The order here is the
 * order on the page. The icons get an empty alt text because the label stands next to them.
 */
const payMethods: [PayMethod, string, string][] = [
  ['alipay', '支付宝支付', aliPayUrl],
  ['wechat', '微信支付', weChatPayUrl],
];

export default function RechargePage() {
  // The hook gets a factory instead of a finished model, so rendering the page doesn't by itself
  // construct a new one.
  const model = usePageViewModel(() => new CoinRechargeViewModel());
  // Tiles compare their plan with selectedPlan by identity, so the model has to hand out the very
  // object that is in its list; an equal copy would leave no tile marked.
  const { selectedPlan, payMethod } = model;
  // The pay button stays disabled until a plan is selected and its price in fen is payable. With a
  // price of "6.00" it reads 立即支付￥6. `model.pay` is passed without a wrapper, so it must work when
  // called apart from the model.
  return (
    <ShopSheet title="充值P币">
      <div className={styles.content}>
        <p className={styles.balance}>
          可用余额
          <strong>
            <CoinAmount coins={useCoinBalance()} />
          </strong>
        </p>
        <ViewModelHost
          model={model}
          loading={<PlansSkeleton />}
          empty={<EmptyStateView title="还没有充值套餐" />}
        >
          {(plans) => (
            <div className={styles.plans} role="radiogroup" aria-label="充值套餐">
              {plans.map((plan) => (
                <PlanTile
                  key={plan.id}
                  plan={plan}
                  isSelected={plan === selectedPlan}
                  onSelect={() => model.selectPlan(plan)}
                />
              ))}
            </div>
          )}
        </ViewModelHost>
        <h3 className={styles.heading}>充值方式</h3>
        <div className={styles.methods} role="radiogroup" aria-label="充值方式">
          {payMethods.map(([method, name, iconUrl]) => (
            // biome-ignore lint/a11y/useSemanticElements: drawn as a box to tap
            <button
              key={method}
              type="button"
              role="radio"
              className={styles.method}
              aria-checked={method === payMethod}
              onClick={() => model.selectPayMethod(method)}
            >
              <img src={iconUrl} width={28} height={28} alt="" />
              {name}
              {method === payMethod && <SelectedMark />}
            </button>
          ))}
        </div>
      </div>
      <div className={styles.end}>
        <button type="button" className={styles.agreement} onClick={openCoinAgreement}>
          点击支付即代表同意《PeltraP币用户协议》
        </button>
        <PillButton
          tone="dark"
          disabled={!selectedPlan || !isPayable(readFen(selectedPlan.salesPrice))}
          onClick={model.pay}
        >
          {selectedPlan
            ? `立即支付${formatYuanPrice(selectedPlan.salesPrice?.value ?? '')}`
            : '立即支付'}
        </PillButton>
      </div>
    </ShopSheet>
  );
}

/**
 * Uses the same grid and tile styles as the loaded plans, so a change to those styles reshapes the
 * placeholder too.
 */
const PlansSkeleton = () => (
  <Skeleton className={styles.plans} count={6}>
    <div className={styles.plan} />
  </Skeleton>
);

function openCoinAgreement(): Promise<void> {
  const shell = getService(AppShellService);
  const url = shell.addressOf('/agreements/agreement-coin.html');
  return shell.openWebPage('PeltraP币用户协议', url);
}
