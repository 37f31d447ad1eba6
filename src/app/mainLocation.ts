import { hasOpenWorkout } from '#/together/recording/routes';
import { findDestinationTab } from './destination';
import { buildMainTabLocation } from './routes';

/** The map if the user has an open workout there, or else the tab from before the log-in. */
export async function findMainLocation(): Promise<string> {
  try {
    if (await hasOpenWorkout()) return buildMainTabLocation('together');
  } catch (error) {
    console.debug('open workout not known:', error);
  }
  const tab = findDestinationTab();
  return tab ? buildMainTabLocation(tab) : '/';
}
