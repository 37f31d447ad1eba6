/*
 * Connects the view model of the order page with its views: the body for the choices and the
 * footer for the actions. The views change nothing themselves. They call `choose` or an action,
 * and the page renders what the model then holds. While an order is being confirmed, the body is
 * inert.
 */
import { usePageLocation } from '#/navigation/pageHooks';
import { buildRouteLocation, type PageProps } from '#/navigation/routeDef';
import { Page } from '#/widgets/controls/Page';
import { useUnsavedGuard } from '#/widgets/dialog/useUnsavedGuard';
import { usePageViewModel, useRefreshAfterChange } from '#/widgets/viewModel/hooks';
import { ViewModelHost } from '#/widgets/viewModel/ViewModelHost';
import { type PlaceOrderPageArgs, placeOrderRoute } from '../routes';
import { ConfirmBar } from './ConfirmBar';
import { PlaceOrderBody } from './PlaceOrderBody';
import { PlaceOrderSkeleton } from './PlaceOrderSkeleton';
import { PlaceOrderViewModel } from './PlaceOrderViewModel';
import styles from './placeOrder.module.css';

/**
 * `seen` is kept apart from the other arguments, because the model builds the page's address from
 * those.
 */
export default function PlaceOrderPage({ args: { seen, ...args } }: PageProps<PlaceOrderPageArgs>) {
  const model = usePageViewModel(() => new PlaceOrderViewModel(args, seen));
  const { choices, choose } = model;
  // Undefined until the first load succeeds, so there is no footer to order with before.
  const { data } = model.viewState;
  // Computed at each render, so the address follows the choices and the order, and a reload can
  // continue from it.
  usePageLocation(buildRouteLocation(placeOrderRoute, model.currentArgs));
  useUnsavedGuard(false, model.isSubmitting);
  // The payment can be cancelled in the wallet, above this page.
  useRefreshAfterChange('order', model.refreshQuietly);
  return (
    <Page
      title="上车"
      className={styles.page}
      footer={
        data && (
          <ConfirmBar
            data={data}
            choices={choices}
            onChoose={choose}
            actions={{
              pay: model.confirm,
              finish: model.finish,
              startOver: model.startOver,
            }}
          />
        )
      }
    >
      <ViewModelHost model={model} loading={<PlaceOrderSkeleton />}>
        {(loaded) => (
          <div inert={model.isConfirming}>
            <PlaceOrderBody
              data={loaded}
              choices={choices}
              onChoose={choose}
              onOpenWallet={model.openWallet}
            />
          </div>
        )}
      </ViewModelHost>
    </Page>
  );
}
