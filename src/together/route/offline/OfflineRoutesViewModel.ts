/*
 * Holds the downloaded routes together with the edit mode and the ids chosen for deletion. A
 * change of the stored routes triggers a refresh, and each change of the selection goes through
 * select, which replaces the set and notifies.
 */
import { describeRpcError } from '#/data/viewState';
import { showConfirmDialog } from '#/widgets/dialog/confirmDialog';
import { showTextToast } from '#/widgets/toast/toasts';
import { PagedListViewModel } from '#/widgets/viewModel/PagedListViewModel';
import {
  deleteOfflineRoutes,
  listOfflineRoutes,
  type OfflineRoute,
  offlineRoutesChange,
} from '../shared/offlineRoutes';

export class OfflineRoutesViewModel extends PagedListViewModel<OfflineRoute[]> {
  isEditing = false;
  private selectedIds: ReadonlySet<string> = new Set();

  protected load(): Promise<OfflineRoute[]> {
    return listOfflineRoutes();
  }

  override onStart(): void {
    super.onStart();
    this.track(offlineRoutesChange.add(this.refresh));
  }

  get selectedCount(): number {
    return this.selectedIds.size;
  }

  get areAllSelected(): boolean {
    // Without the first check, an empty list would count as fully selected, since 0 equals 0.
    return this.selectedCount > 0 && this.selectedCount === this.listIds().length;
  }

  isSelected(routeId: string): boolean {
    return this.selectedIds.has(routeId);
  }

  setEditing(isEditing: boolean): void {
    this.isEditing = isEditing;
    // Entering and leaving edit mode both start with nothing chosen. This call also notifies, so
    // isEditing has to be set before it.
    this.select([]);
  }

  toggle(routeId: string): void {
    const others = [...this.selectedIds].filter((id) => id !== routeId);
    this.select(this.isSelected(routeId) ? others : [...others, routeId]);
  }

  toggleAll(): void {
    this.select(this.areAllSelected ? [] : this.listIds());
  }

  async deleteSelected(): Promise<void> {
    // Copied before the dialog opens, so the number in the question matches the routes that are
    // deleted.
    const chosen = [...this.selectedIds];
    const question = `确定将${chosen.length}条轨迹从列表中删除吗？`;
    if ((await showConfirmDialog(question, { confirmText: '确定' })) !== 'right') return;
    try {
      await deleteOfflineRoutes(chosen);
      // Skipped when the deletion fails: edit mode and selection stay for another try.
      this.setEditing(false);
    } catch (error) {
      showTextToast(describeRpcError(error));
    }
  }

  private listIds(): string[] {
    return (this.viewState.data ?? []).map(({ route }) => route.id);
  }

  private select(routeIds: readonly string[]): void {
    this.selectedIds = new Set(routeIds);
    this.notify();
  }
}
