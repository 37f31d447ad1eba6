import { routeClient } from '#/data/clients';
import type { GetRouteConfigResponse } from '#/proto/gen/route_pb';

let answer: Promise<GetRouteConfigResponse> | undefined;

/** Loads the categories of routes and labels. Cached until the app restarts, except for failures. */
export function fetchRouteConfig(): Promise<GetRouteConfigResponse> {
  answer ??= routeClient()
    .callGetRouteConfig({})
    .catch((error) => {
      answer = undefined;
      throw error;
    });
  return answer;
}
