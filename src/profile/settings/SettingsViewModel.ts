/*
 * Keeps two display states of the settings page: a stored flag for the offline map entry and a
 * developer mode unlocked by quick taps.
 */
import { readUiFlag } from '#/services/storedUiFlags';
import { BaseViewModel } from '#/widgets/viewModel/BaseViewModel';

const tapsBeforeDeveloperMode = 5;
const maxPauseMs = 2000;

export class SettingsViewModel extends BaseViewModel {
  developerMode = false;
  showOfflineMapEntry = true;
  private tapCount = 0;
  private pause: ReturnType<typeof setTimeout> | undefined;

  override async onStart(): Promise<void> {
    this.track(() => clearTimeout(this.pause));
    this.showOfflineMapEntry = await readUiFlag('showOfflineMapEntrance');
    this.notify();
  }

  /** The sixth tap in a row shows the developer options. The first tap after a pause hides them. */
  readonly countTap = (): void => {
    // Each tap restarts the pause, so only 2000 ms without a tap reset the count.
    clearTimeout(this.pause);
    this.pause = setTimeout(() => {
      this.tapCount = 0;
    }, maxPauseMs);
    this.tapCount += 1;
    const developerMode = this.tapCount > tapsBeforeDeveloperMode;
    // Most taps change nothing visible and need no new render.
    if (developerMode === this.developerMode) return;
    this.developerMode = developerMode;
    this.notify();
  };
}
