import { requireExtra } from '#/navigation/routeArgs';
import type { FullScreenRouteDef } from '#/navigation/routeDef';
import type { ConfirmDialogArgs } from './dialog/confirmDialog';

export const confirmRoute: FullScreenRouteDef<ConfirmDialogArgs> = {
  prefix: '',
  name: '/confirm_page',
  translucent: true,
  page: () => import('./dialog/ConfirmDialogPage'),
  readArgs: requireExtra,
};
