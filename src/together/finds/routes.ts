import { readFlag, readTexts } from '#/navigation/routeArgs';
import type { FullScreenRouteDef } from '#/navigation/routeDef';

/** Both lie over the map, and close with their button or by system back. */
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

/** A pet has got away. Answers whether the person may try again. */
export const catchResultRoute: FullScreenRouteDef<CatchResultRouteArgs> = {
  ...overMap,
  name: '/catch_result',
  page: () => import('./catching/CatchResultPage'),
  readArgs: ({ query }) => ({
    allowNextCapture: readFlag(query, 'allowNextCapture'),
    ...readTexts(query, 'petImageUrl'),
  }),
};

/** True when the person wants to begin. */
export const gameIntroductionRoute: FullScreenRouteDef = {
  ...overMap,
  name: '/game_getting_started',
  page: () => import('./catching/GameGettingStartedPage'),
};
