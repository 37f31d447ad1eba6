import { routeClient } from '#/data/clients';
import type { GetRouteConfigResponse } from '#/proto/gen/route_pb';

let answer: Promise<GetRouteConfigResponse> | undefined;

/** The categories of routes and of their labels, which hardly ever change: asked for until they are here. */
export function fetchRouteConfig(): Promise<GetRouteConfigResponse> {
  answer ??= routeClient()
    .callGetRouteConfig({})
    .catch((error) => {
      answer = undefined;
      throw error;
    });
  return answer;
}
