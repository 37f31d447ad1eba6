import { areValuesEqual } from '#/data/valueEquality';
import { registerAppLifecycleObserver } from '#/navigation/appLifecycle';
import { CursorPagedViewModel } from '#/widgets/viewModel/CursorPagedViewModel';

/** Requests to a club, which its staff answers with one tap. */
export abstract class RequestListViewModel<Item> extends CursorPagedViewModel<Item> {
  /** Loads at first, and when the user comes back from another app. */
  override onStart(): void {
    this.track(registerAppLifecycleObserver({ onAppResumed: () => this.renew() }));
  }

  /**
   * Without news, the rows and the user's place stay. Otherwise the rows disappear until the new list is loaded: none of
   * them may slide under a finger.
   */
  private async renew(): Promise<void> {
    const { data: shown } = this.viewState;
    if (!shown) return this.reloadViewState();
    const present = await this.load().catch(() => undefined);
    if (!present || this.viewState.data !== shown) return;
    if (areValuesEqual(present.items, shown.items.slice(0, this.pageSize))) return;
    this.setViewStateLoading();
    // Once more, since the user may be answering a request.
    await this.startLoad(() => this.load().catch(() => present));
  }
}
