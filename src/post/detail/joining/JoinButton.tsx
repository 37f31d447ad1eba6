/*
 * Shows a button whose form follows the sign-up statuses. Until they are known it is a loading or
 * reload button; afterwards its label and action are computed from the detail, the statuses and
 * the present time. Buying and overbooking open the group chooser, an unpaid order leads to
 * payment, and an insurance to the ticket wallet. An organiser has a second button beside it in
 * either case.
 */
import type { ViewState } from '#/data/viewState';
import { usePresentTime } from '#/navigation/pageHooks';
import { openPlaceOrder } from '#/payment/routes';
import { openTicketWallet } from '#/ticket/routes';
import { useBusyAction } from '#/widgets/controls/useBusyAction';
import { formatYuan } from '#/widgets/format/price';
import { showTextToast } from '#/widgets/toast/toasts';
import type { ParticipantStatusBundle, PostDetailData } from '../postDetailData';
import { readPriceRange } from '../priceRange';
import { openGroupChooser } from './GroupChooser';
import { listGroupsOnSale } from './groupRules';
import styles from './joinBar.module.css';
import { computeJoinButtonState, type JoinButtonState } from './joinButtonState';

interface JoinButtonProps {
  detail: PostDetailData;
  joinStatuses: ViewState<ParticipantStatusBundle>;
  onReload: () => unknown;
  /** Undefined if the user isn't the organiser. */
  onManage: (() => unknown) | undefined;
}

export function JoinButton({ detail, joinStatuses, onReload, onManage }: JoinButtonProps) {
  // Called even when `onManage` is undefined, because hooks must run in the same order on each
  // render.
  const [manage] = useBusyAction(onManage);
  return (
    <div className={styles.pill} data-managed={onManage && true}>
      {joinStatuses.state === 'success' ? (
        <KnownJoinButton detail={detail} bundle={joinStatuses.data} />
      ) : (
        <UnknownJoinButton hasFailed={joinStatuses.state === 'failed'} onReload={onReload} />
      )}
      {onManage && (
        <button type="button" className={styles.manage} onClick={manage}>
          管理
        </button>
      )}
    </div>
  );
}

function UnknownJoinButton({
  hasFailed,
  onReload,
}: {
  hasFailed: boolean;
  onReload: () => unknown;
}) {
  const [run, isBusy] = useBusyAction(onReload);
  // This button isn't used after a success, so whatever hasn't failed is still loading. During a
  // retry the statuses still say 'failed', since `refresh` doesn't reset them, and `isBusy` is
  // what shows the loading.
  const isLoading = isBusy || !hasFailed;
  return (
    <button
      type="button"
      className={styles.join}
      aria-label={isLoading ? '加载中' : undefined}
      data-loading={isLoading || undefined}
      disabled={isLoading}
      onClick={run}
    >
      {!isLoading && '重新加载'}
    </button>
  );
}

function KnownJoinButton({
  detail,
  bundle,
}: {
  detail: PostDetailData;
  bundle: ParticipantStatusBundle;
}) {
  const now = usePresentTime();
  const state = computeJoinButtonState(detail, bundle.statuses.items, now);
  // Groups not on sale at `now` are left out, so that their price can't become the lowest one
  // named on the button.
  const priceRange = readPriceRange(listGroupsOnSale(detail.groups, now));
  const [run] = useBusyAction(() => runJoinAction(state, detail, bundle));
  // With 'none' the label is still shown, as on a notice, but the button is disabled.
  const canAct = state.action !== 'none';
  // The price of a ticket is neither the amount of an open order nor the price of an insurance.
  const hasPrice = state.action === 'buy' || state.action === 'overbook';
  return (
    <button type="button" className={styles.join} disabled={!canAct} onClick={run}>
      {state.label}
      {hasPrice && <small> (¥{formatYuan(priceRange?.min ?? 0)})</small>}
    </button>
  );
}

function runJoinAction(
  state: JoinButtonState,
  detail: PostDetailData,
  { couldJoin }: ParticipantStatusBundle,
): Promise<unknown> | undefined {
  // 'none' has no case and would return undefined; the disabled button keeps it from being run.
  switch (state.action) {
    case 'buy':
    case 'overbook':
      return openGroupChooser(detail, couldJoin);
    case 'pay': {
      // The campaign id comes from the unpaid order, as that may belong to another group than the
      // campaign on show.
      const { campaignId, orderId } = state.unpaid;
      return openPlaceOrder({ postId: detail.post.id, campaignId, orderId });
    }
    case 'applyInsurance':
      showTextToast('去领取保险');
      return openTicketWallet({ isArchivedTickets: false });
  }
}
