import { hasOpenWorkout } from '#/together/recording/routes';
import { buildMainTabLocation } from './routes';

/** The map if the user has an open workout there, or else the home tab. */
export async function findMainLocation(): Promise<string> {
  try {
    if (await hasOpenWorkout()) return buildMainTabLocation('together');
  } catch (error) {
    console.debug('open workout not known:', error);
  }
  return '/';
}
