/*
 * Lists the stored people and returns the chosen ones as the result of the page. The ids from the
 * route are the initial choice; from then on the view model holds the choice and the mode.
 * Normally a tap on a row toggles the person, while in managing mode each row offers deletion
 * instead. Adding and deleting both load the list again, and the choice survives this because it
 * is kept as ids.
 */
import { Plus } from 'lucide-react';
import { useClosePage, usePageResult } from '#/navigation/pageHooks';
import type { PageProps } from '#/navigation/routeDef';
import type { IdentityInfo } from '#/proto/gen/peltra/identity_pb';
import uncheckedUrl from '#/widgets/assets/checkbox_off.svg';
import checkedUrl from '#/widgets/assets/checkbox_on.svg';
import { AssetIcon } from '#/widgets/controls/AssetIcon';
import { Page } from '#/widgets/controls/Page';
import { PillButton } from '#/widgets/controls/PillButton';
import { useOptimisticChoice } from '#/widgets/controls/useOptimisticChoice';
import { showConfirmDialog } from '#/widgets/dialog/confirmDialog';
import { EmptyStateView } from '#/widgets/stateViews/EmptyStateView';
import { Skeleton, SkeletonText } from '#/widgets/stateViews/Skeleton';
import { usePageViewModel } from '#/widgets/viewModel/hooks';
import { ViewModelHost } from '#/widgets/viewModel/ViewModelHost';
import type { PolicyholderListRouteArgs } from '../routes';
import { formatDocument } from '../shared/formatDocument';
import { parseIds } from '../shared/policyholders';
import { showAddIdentitySheet } from './identitySheets';
import { PolicyholderListViewModel } from './PolicyholderListViewModel';
import styles from './policyholderList.module.css';

/** The people whom the user may sign up. The user selects those who come along. */
export default function PolicyholderListPage({ args }: PageProps<PolicyholderListRouteArgs>) {
  const model = usePageViewModel(
    () => new PolicyholderListViewModel(parseIds(args.policyholderList)),
  );
  // Before the list is loaded, the empty default hides the button for managing, while `chosen`
  // stays undefined and hides the footer.
  const { identities = [], chosen, isManaging } = model;
  const close = useClosePage();
  // Reads the model when called, so it returns the choice of that moment. Undefined means that the
  // list isn't loaded, an empty array that nobody is chosen.
  usePageResult(() => model.chosen);

  // Ends managing first, so that the new person appears in a row that can be chosen. This keeps
  // the present choice, as only the start of managing clears it.
  async function add() {
    model.manage(false);
    await showAddIdentitySheet();
    await model.refresh();
  }

  // Deletes only after the confirming button. Dismissing the dialog changes nothing.
  async function confirmDeletion({ id }: IdentityInfo) {
    const answer = await showConfirmDialog('确定要删除?', { message: '删除后需要重新添加' });
    if (answer === 'right') await model.delete(id);
  }

  // Missing while nobody is chosen, and so also on entering managing mode, which clears the
  // choice. The button passes no people to `close`: they travel through `usePageResult`.
  const confirmButton = chosen && chosen.length > 0 && (
    <PillButton size="medium" onClick={() => close()}>
      {`确定（已选${chosen.length}人）`}
    </PillButton>
  );

  // `includes` compares objects, not ids. This works because `chosen` is filtered from the loaded
  // list itself; copies of the identities would all look unchosen.
  return (
    <Page className={styles.page} title="报名人信息" footer={confirmButton}>
      <p className={styles.note}>报名人信息将被用于活动投保，请填写真实信息</p>
      <button type="button" className={styles.add} onClick={add}>
        <Plus size={16} strokeWidth={2.5} aria-hidden />
        新增报名人
      </button>
      <div className={styles.heading}>
        <h2>已添加的报名人</h2>
        {identities.length > 0 && (
          <PillButton size="small" tone="plain" onClick={() => model.manage(!isManaging)}>
            {isManaging ? '完成' : '管理'}
          </PillButton>
        )}
      </div>
      <div className={styles.list}>
        <ViewModelHost
          model={model}
          loading={<RowsSkeleton />}
          empty={<EmptyStateView title="还没有添加领取人" message="快去添加吧~" />}
        >
          {(all) => (
            <ul>
              {all.map((identity) => (
                <li key={identity.id} className={styles.line}>
                  {isManaging ? (
                    <div className={styles.row}>
                      <Words identity={identity} />
                      <PillButton
                        size="small"
                        tone="plain"
                        onClick={() => confirmDeletion(identity)}
                      >
                        删除
                      </PillButton>
                    </div>
                  ) : (
                    <ChoosableRow
                      identity={identity}
                      isChosen={chosen?.includes(identity) ?? false}
                      onToggle={() => model.toggle(identity.id)}
                    />
                  )}
                </li>
              ))}
            </ul>
          )}
        </ViewModelHost>
      </div>
    </Page>
  );
}

interface ChoosableRowProps {
  identity: IdentityInfo;
  /**
   * The state in the model. What the row shows may differ from it for a moment.
   */
  isChosen: boolean;
  /**
   * Takes no target value: each call flips the choice in the model, so a tap must lead to exactly
   * one call.
   */
  onToggle: () => void;
}

function ChoosableRow({ identity, isChosen, onToggle }: ChoosableRowProps) {
  // The icon and `aria-checked` both follow the shown value, so that screen readers and eyes get
  // the same state.
  const [isShownChosen, choose] = useOptimisticChoice(isChosen, onToggle);
  return (
    // biome-ignore lint/a11y/useSemanticElements: a native box would need a label around both lines
    <button
      type="button"
      role="checkbox"
      className={styles.row}
      aria-checked={isShownChosen}
      onClick={() => choose(!isShownChosen)}
    >
      <Words identity={identity} />
      <AssetIcon src={isShownChosen ? checkedUrl : uncheckedUrl} size={20} />
    </button>
  );
}

/**
 * Used in both modes, so a person reads the same when the user switches to managing.
 */
const Words = ({ identity }: { identity: IdentityInfo }) => (
  <span className={styles.words}>
    <b>{identity.name}</b>
    <small>{formatDocument(identity)}</small>
  </span>
);

/**
 * Borrows the classes of the real rows, so that the list keeps its layout when the people replace
 * the three placeholders.
 */
const RowsSkeleton = () => (
  <Skeleton count={3}>
    <div className={`${styles.line} ${styles.row}`}>
      <span className={styles.words}>
        <b>
          <SkeletonText width={72} />
        </b>
        <small>
          <SkeletonText width={160} />
        </small>
      </span>
    </div>
  </Skeleton>
);
