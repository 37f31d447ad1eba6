/*
 * Starts the gallery as an app of its own. It mounts the page stack with the toast layer beside
 * it, then starts the navigation at /gallery with the gallery's route and those of some further
 * pages.
 */
import '#/widgets/tokens.css';
import '#/widgets/base.css';
import { StrictMode } from 'react';
import { createRoot } from 'react-dom/client';
import { navigation } from '#/navigation/navigator';
import { PageStack } from '#/navigation/PageStack';
import type { PageRouteDef } from '#/navigation/routeDef';
import { letMouseDrag } from '#/platform/mouse/letMouseDrag';
import { offlineMapTrafficRoute } from '#/together/location/routes';
import { offlineMapManagerRoute, replyIntelligenceRoute } from '#/together/route/routes';
import { teamInviteRoute } from '#/together/team/routes';
import { confirmRoute, mediaViewerRoute } from '#/widgets/routes';
import { ToastLayer } from '#/widgets/toast/ToastLayer';

/** For developers: every widget in its states. `npm run dev` serves it at /gallery. */
const galleryRoute: PageRouteDef<string | null> = {
  prefix: '',
  name: '/gallery',
  // The page's code is loaded only when the route needs it.
  page: () => import('./GalleryPage'),
  // `/gallery?group=map` gives 'map'; without the parameter the result is null, which the route's
  // type allows.
  readArgs: ({ query }) => query.get('group'),
};

// The cast hides a possible null: without an element with the id 'root', createRoot throws.
createRoot(document.getElementById('root') as HTMLElement).render(
  <StrictMode>
    <PageStack />
    <ToastLayer />
  </StrictMode>,
);
navigation.start({
  routes: [
    galleryRoute,
    confirmRoute,
    mediaViewerRoute,
    offlineMapTrafficRoute,
    offlineMapManagerRoute,
    replyIntelligenceRoute,
    teamInviteRoute,
  ],
  // Answers undefined for every location, so it never names another one.
  redirect: async () => undefined,
  initialLocation: '/gallery',
});
// Matches if at least one pointer is precise, such as a mouse, even beside a touch screen.
if (matchMedia('(any-pointer: fine)').matches) letMouseDrag();
