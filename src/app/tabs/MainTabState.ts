import type { MainTab, MainTabModel, MainTabSelection } from '#/services/mainTabs';
import { ValueNotifier } from '#/services/notifier';
import type { MainTabRouteArgs } from './mainTabArgs';

type Action = Record<string, unknown>;

/** Lives as long as the main page does. */
export class MainTabState implements MainTabModel {
  readonly selection: ValueNotifier<MainTabSelection>;
  readonly tabBarVisible = new ValueNotifier(true);
  readonly action: ValueNotifier<Action | undefined>;
  private lastTapped: MainTab = 'peltra';

  constructor({ tab, action }: MainTabRouteArgs) {
    this.selection = new ValueNotifier({ current: tab, retapped: undefined });
    this.action = new ValueNotifier(action);
  }

  /** A location has been opened while the page is there. */
  takeArgs({ tab, action }: MainTabRouteArgs): void {
    this.selectMainTab(tab);
    this.publishMainTabAction(action);
  }

  selectMainTab(tab: MainTab): void {
    if (this.selection.getValue().current !== tab) {
      this.selection.setValue({ current: tab, retapped: undefined });
    }
  }

  /** Every tap notifies: tapping the same tab a third time scrolls its list up again. */
  recordMainTabTap(tab: MainTab): void {
    const retapped = tab === this.lastTapped ? tab : undefined;
    this.lastTapped = tab;
    this.selection.setValue({ ...this.selection.getValue(), retapped });
  }

  publishMainTabAction(action: Action | undefined): void {
    if (!isSameAction(this.action.getValue(), action)) this.action.setValue(action);
  }
}

function isSameAction(a: Action | undefined, b: Action | undefined): boolean {
  if (!a || !b) return a === b;
  const keys = Object.keys(b);
  return (
    keys.length === Object.keys(a).length && keys.every((key) => key in a && a[key] === b[key])
  );
}
