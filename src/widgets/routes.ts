/*
 * Defines the full-screen routes for the confirm dialog and the media viewer, both translucent.
 * `openMediaViewer` pushes its route by the name given here, so the two must match.
 */
import { requireExtra } from '#/navigation/routeArgs';
import type { FullScreenRouteDef } from '#/navigation/routeDef';
import type { ConfirmDialogArgs } from './dialog/confirmDialog';
import type { MediaViewerArgs } from './media/openMediaViewer';

export const confirmRoute: FullScreenRouteDef<ConfirmDialogArgs> = {
  prefix: '',
  name: '/confirm_page',
  translucent: true,
  barrier: 'var(--color-barrier)',
  // The dynamic import loads the page's code only when this function is called.
  page: () => import('./dialog/ConfirmDialogPage'),
  readArgs: requireExtra,
};

/** Open it with `openMediaViewer`. The viewer animates its own opening and closing. */
export const mediaViewerRoute: FullScreenRouteDef<MediaViewerArgs> = {
  prefix: '',
  name: '/media_viewer',
  translucent: true,
  motion: 'none',
  closesOnBarrierTap: false,
  page: () => import('./media/MediaViewerPage'),
  readArgs: requireExtra,
};
