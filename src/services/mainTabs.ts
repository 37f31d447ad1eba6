import type { ValueNotifier } from './notifier';

/** The tabs of the main page in their order on the screen. In locations, "tabIndex" is the index in this list. */
export const mainTabs = ['peltra', 'together', 'messages', 'mine'] as const;
export type MainTab = (typeof mainTabs)[number];

export interface MainTabSelection {
  current: MainTab;
  /** Set when the user taps the current tab again, for instance to scroll its list to the top. */
  retapped: MainTab | undefined;
}

/** The state that the main page and its tabs share. Each tab gets it as its arguments. */
export interface MainTabModel {
  readonly selection: ValueNotifier<MainTabSelection>;
  readonly tabBarVisible: ValueNotifier<boolean>;
  /** Passed by a location, such as that of a notification. */
  readonly action: ValueNotifier<Record<string, unknown> | undefined>;
}
