import { readFlag, readTexts } from '#/navigation/routeArgs';
import type { FullScreenRouteDef } from '#/navigation/routeDef';

/** Dialogs over the map. Only their button and the back button close them. */
const overMap = {
  prefix: '',
  translucent: true,
  barrier: 'var(--color-shade-40)',
  closesOnBarrierTap: false,
} as const;

export interface CatchResultRouteArgs {
  allowNextCapture: boolean;
  petImageUrl: string;
}

/** Shown after a pet has escaped. Resolves with `allowNextCapture` when the user taps the button. */
export const catchResultRoute: FullScreenRouteDef<CatchResultRouteArgs> = {
  ...overMap,
  name: '/catch_result',
  page: () => import('./catching/CatchResultPage'),
  readArgs: ({ query }) => ({
    allowNextCapture: readFlag(query, 'allowNextCapture'),
    ...readTexts(query, 'petImageUrl'),
  }),
};

/** Resolves with true when the user starts the game. */
export const gameIntroductionRoute: FullScreenRouteDef = {
  ...overMap,
  name: '/game_getting_started',
  page: () => import('./catching/GameGettingStartedPage'),
};
