import type { DescService } from '@bufbuild/protobuf';
import { createServiceClient, type ServiceClient } from '#/proto/createServiceClient';
import { AuthService } from '#/proto/gen/peltra/auth_pb';
import { newNetworkError } from './errors';
import { postRpc, type RpcCallOptions } from './postRpc';
import { requestContext } from './requestContext';

/**
 * Each function returns a client with the headers of this moment. Ask for one right before the call: a client that is
 * kept goes on calling for the earlier user and club.
 */
function defineClient<Service extends DescService>(
  packageName: string,
  loadService: () => Promise<Service>,
): () => ServiceClient<Service, RpcCallOptions> {
  let service: Service | undefined;
  // The first call loads the messages of the service over the network, which may fail. Each later import would wait
  // until the browser has drawn.
  const load = async () => {
    service ??= await loadService().catch((error) => {
      throw newNetworkError(error);
    });
    return service;
  };
  return () => {
    const channel = requestContext.channelForPackage(packageName);
    return createServiceClient<Service, RpcCallOptions>(load, (method, request, options) =>
      postRpc(channel, method, request, options),
    );
  };
}

/** Part of the start bundle, since the stored session is read with these messages. */
export const authClient = defineClient('ov.peltra.v1', async () => AuthService);
export const peltraClient = defineClient('ov.peltra.v1', () =>
  import('#/proto/gen/peltra/peltra_pb').then((module) => module.PeltraService),
);
export const merchantClient = defineClient('ov.peltra.v1', () =>
  import('#/proto/gen/peltra/merchant_pb').then((module) => module.MerchantService),
);
export const adClient = defineClient('ov.peltra.ad.v1', () =>
  import('#/proto/gen/ad_pb').then((module) => module.ADService),
);
export const brandClient = defineClient('ov.peltra.brand.v1', () =>
  import('#/proto/gen/brand_pb').then((module) => module.BrandService),
);
export const featureClient = defineClient('ov.peltra.featurecontrol.v1', () =>
  import('#/proto/gen/feature_pb').then((module) => module.FeatureService),
);
export const locationClient = defineClient('ov.peltra.location.v1', () =>
  import('#/proto/gen/location_pb').then((module) => module.LocationService),
);
export const partnerClient = defineClient('ov.partner.v1', () =>
  import('#/proto/gen/partner_pb').then((module) => module.PartnerService),
);
export const petClient = defineClient('ov.peltra.together.pet.v1', () =>
  import('#/proto/gen/pet_pb').then((module) => module.PetService),
);
export const questionnaireClient = defineClient('ov.peltra.questionnaire.v1', () =>
  import('#/proto/gen/questionnaire_pb').then((module) => module.QuestionnaireService),
);
export const routeClient = defineClient('ov.peltra.route.v1', () =>
  import('#/proto/gen/route_pb').then((module) => module.RouteService),
);
export const shelvesClient = defineClient('ov.peltra.together.shelves.v1', () =>
  import('#/proto/gen/shelves_pb').then((module) => module.ShelvesService),
);
export const clubSubscriptionClient = defineClient('ov.peltra.subscription.club.v1', () =>
  import('#/proto/gen/subscription_pb').then((module) => module.ClubSubscriptionService),
);
export const teamClient = defineClient('ov.peltra.route.team.v1', () =>
  import('#/proto/gen/team_pb').then((module) => module.TeamService),
);
export const thumbUpClient = defineClient('ov.peltra.thumbup.v1', () =>
  import('#/proto/gen/thumbup_pb').then((module) => module.ThumbUpService),
);
export const togetherClient = defineClient('ov.peltra.together.v1', () =>
  import('#/proto/gen/together_pb').then((module) => module.TogetherService),
);
export const weatherClient = defineClient('ov.peltra.weather.v1', () =>
  import('#/proto/gen/weather_pb').then((module) => module.WeatherService),
);
