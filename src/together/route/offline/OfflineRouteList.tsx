/*
 * Lists the downloaded routes and lets the user choose several of them for deletion. The view
 * model holds the edit mode and the selection; the component reads both while rendering and passes
 * taps back to the model. The button for choosing all and the one for deleting appear only in edit
 * mode.
 */
import { Trash2 } from 'lucide-react';
import { showTogetherTab } from '#/together/recording/routes';
import { PillButton } from '#/widgets/controls/PillButton';
import { EmptyStateView } from '#/widgets/stateViews/EmptyStateView';
import { usePageViewModel } from '#/widgets/viewModel/hooks';
import { ViewModelHost } from '#/widgets/viewModel/ViewModelHost';
import { OfflineRouteRow } from './OfflineRouteRow';
import { OfflineRoutesViewModel } from './OfflineRoutesViewModel';
import styles from './offlineRoutes.module.css';

export function OfflineRouteList() {
  // The handlers below call the model through arrow functions, because toggle, toggleAll,
  // setEditing and deleteSelected are ordinary methods that would lose `this` if they were passed
  // directly.
  const model = usePageViewModel(() => new OfflineRoutesViewModel());
  // The count sets both the text and the disabled state of the delete button: with 0 it is
  // disabled and shows no number, with 3 it reads "删除 3".
  const { isEditing, selectedCount } = model;
  // A row gets undefined instead of false outside edit mode. With false it would show an unticked
  // checkbox in place of its button.
  return (
    <ViewModelHost
      model={model}
      empty={
        <EmptyStateView
          title="还没有离线轨迹"
          message="在路线页面下载后，没有网络也能看"
          buttonText="去找路线"
          onAction={showTogetherTab}
        />
      }
    >
      {(routes) => (
        <>
          <header className={styles.heading}>
            <h2>已下载的轨迹</h2>
            {isEditing && (
              <PillButton size="small" tone="plain" onClick={() => model.toggleAll()}>
                {model.areAllSelected ? '取消全选' : '全选'}
              </PillButton>
            )}
            <PillButton
              size="small"
              tone={isEditing ? 'accent' : 'plain'}
              onClick={() => model.setEditing(!isEditing)}
            >
              {isEditing ? '完成' : '管理'}
            </PillButton>
          </header>
          <ul>
            {routes.map((offline) => (
              <OfflineRouteRow
                key={offline.route.id}
                offline={offline}
                isSelected={isEditing ? model.isSelected(offline.route.id) : undefined}
                onToggle={() => model.toggle(offline.route.id)}
              />
            ))}
          </ul>
          {isEditing && (
            <div className={styles.deletion}>
              <PillButton
                size="medium"
                tone="dark"
                disabled={selectedCount === 0}
                onClick={() => model.deleteSelected()}
              >
                <Trash2 size={20} />
                {selectedCount === 0 ? '删除' : `删除 ${selectedCount}`}
              </PillButton>
            </div>
          )}
        </>
      )}
    </ViewModelHost>
  );
}
