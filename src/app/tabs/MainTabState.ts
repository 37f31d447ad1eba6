import type { MainTab, MainTabModel, MainTabSelection } from '#/services/mainTabs';
import { ValueNotifier } from '#/services/notifier';
import type { MainTabRouteArgs } from './mainTabArgs';

type Action = Record<string, unknown>;

/** The state of the main page. It is created and ends with that page. */
export class MainTabState implements MainTabModel {
  readonly selection: ValueNotifier<MainTabSelection>;
  readonly tabBarVisible = new ValueNotifier(true);
  readonly action: ValueNotifier<Action | undefined>;
  private lastTapped: MainTab = 'peltra';

  constructor({ tab, action }: MainTabRouteArgs) {
    this.selection = new ValueNotifier({ current: tab, retapped: undefined });
    this.action = new ValueNotifier(action);
  }

  /** Applies the arguments of a new location to the open page. */
  takeArgs({ tab, action }: MainTabRouteArgs): void {
    this.selectMainTab(tab);
    this.publishMainTabAction(action);
  }

  selectMainTab(tab: MainTab): void {
    if (this.selection.getValue().current !== tab) {
      this.selection.setValue({ current: tab, retapped: undefined });
    }
  }

  /** Notifies after every tap, so that a third tap on the same tab also scrolls its list up. */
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
