import { expect, it } from 'vitest';
import { RouteService } from '#/proto/gen/route_pb';
import { decodeTrack } from '#/together/route/shared/track';
import { clientOf, logIn } from './testClient.ts';
import { provideSandbox } from './testSandbox.ts';

const sandbox = provideSandbox();

async function enter(cellphone = '13800000002') {
  const { sessionId } = await logIn(sandbox.url, cellphone);
  return { routes: clientOf(sandbox.url, RouteService, sessionId) };
}

it('sends a track that the app draws where the route begins and ends', async () => {
  const { routes } = await enter();
  const { trackJson } = await routes.callGetRoute({ id: 'jiuxi' });
  const { points } = await routes.callListRoutePoints({ routeId: 'jiuxi' });
  const track = decodeTrack(trackJson);
  for (const end of [0, -1]) {
    const { latitude = 0, longitude = 0 } = points.at(end)?.locationGcj02 ?? {};
    expect(track.at(end)?.latitude).toBeCloseTo(latitude, 4);
    expect(track.at(end)?.longitude).toBeCloseTo(longitude, 4);
  }
});
