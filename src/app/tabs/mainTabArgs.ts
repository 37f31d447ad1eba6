import { type MainTab, mainTabs } from '#/services/mainTabs';

export interface MainTabRouteArgs {
  tab: MainTab;
  action?: Record<string, unknown>;
}

/** Reads "tabIndex" and "action" (a JSON object). Without a valid tab, the action is ignored. */
export function readMainTabArgs(query: URLSearchParams): MainTabRouteArgs {
  const tab = readTab(query.get('tabIndex'));
  return tab ? { tab, action: readAction(query.get('action')) } : { tab: 'peltra' };
}

function readTab(text: string | null): MainTab | undefined {
  return text !== null && /^\d+$/.test(text) ? mainTabs[Number(text)] : undefined;
}

/** Locations may come from outside the app, so ignore everything except a JSON object. */
function readAction(text: string | null): Record<string, unknown> | undefined {
  if (text === null) return undefined;
  try {
    const value: unknown = JSON.parse(text);
    const isObject = typeof value === 'object' && value !== null && !Array.isArray(value);
    return isObject ? (value as Record<string, unknown>) : undefined;
  } catch {
    return undefined;
  }
}
