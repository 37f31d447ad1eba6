import { registerAppLifecycleObserver } from '#/navigation/appLifecycle';
import { CursorPagedViewModel } from '#/widgets/viewModel/CursorPagedViewModel';

/** Requests to a club, which its staff answers with one tap. */
export abstract class RequestListViewModel<Item> extends CursorPagedViewModel<Item> {
  /** Loads at first, and when the user comes back from another app. */
  override onStart(): void {
    this.track(registerAppLifecycleObserver({ onAppResumed: () => this.renew() }));
  }

  /** Hides the old rows meanwhile: a new one must not slide under a finger. They come back after a failure. */
  private async renew(): Promise<void> {
    const old = this.viewState;
    await this.reloadViewState();
    if (this.viewState.state !== 'failed' || !old.data) return;
    this.viewState = old;
    this.notify();
  }
}
