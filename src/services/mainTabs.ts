import type { ValueNotifier } from './notifier';

/** The tabs of the main page, in the order of the tab bar; a tab's index is its "tabIndex" in locations. */
export const mainTabs = ['peltra', 'together', 'messages', 'mine'] as const;
export type MainTab = (typeof mainTabs)[number];

export interface MainTabSelection {
  current: MainTab;
  /** The current tab when it was tapped again, e.g. to scroll its list to the top. */
  retapped: MainTab | undefined;
}

/** What the main page and its tabs share; a tab's page gets it as its arguments. */
export interface MainTabModel {
  readonly selection: ValueNotifier<MainTabSelection>;
  readonly tabBarVisible: ValueNotifier<boolean>;
  /** Handed in by a location, e.g. from a notification. */
  readonly action: ValueNotifier<Record<string, unknown> | undefined>;
}
