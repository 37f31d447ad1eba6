import type { ValueNotifier } from './notifier';

/** The tabs of the main page, in the order of the tab bar; a tab's index is its "tabIndex" in locations. */
export const mainTabs = ['peltra', 'together', 'messages', 'mine'] as const;
export type MainTab = (typeof mainTabs)[number];

export interface MainTabSelection {
  current: MainTab;
  /** The current tab when it was tapped again, e.g. to scroll its list to the top. */
  retapped: MainTab | undefined;
}

/** The state that the main page and its tabs share. Each tab gets it as its arguments. */
export interface MainTabModel {
  readonly selection: ValueNotifier<MainTabSelection>;
  readonly tabBarVisible: ValueNotifier<boolean>;
  /** Passed by a location, such as that of a notification. */
  readonly action: ValueNotifier<Record<string, unknown> | undefined>;
}
