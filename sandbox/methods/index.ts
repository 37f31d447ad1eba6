/*
 * Brings the generated service descriptions together with the objects that hold their methods, and
 * exports the combined result as `endpoints`. Each method module calls `implement` with its
 * service while it loads, so the objects are ready by the time this module's own code runs.
 * Importing this module therefore loads all the method modules and runs their top-level code, such
 * as the constants in `config.ts`. There is no logic for single calls here: `collectEndpoints`
 * receives both lists and does the joining.
 */
import { ADService } from '#/proto/gen/ad_pb';
import { BrandService } from '#/proto/gen/brand_pb';
import { FeatureService } from '#/proto/gen/feature_pb';
import { LocationService } from '#/proto/gen/location_pb';
import { PartnerService } from '#/proto/gen/partner_pb';
import { AuthService } from '#/proto/gen/peltra/auth_pb';
import { MerchantService } from '#/proto/gen/peltra/merchant_pb';
import { PeltraService } from '#/proto/gen/peltra/peltra_pb';
import { PetService } from '#/proto/gen/pet_pb';
import { QuestionnaireService } from '#/proto/gen/questionnaire_pb';
import { RouteService } from '#/proto/gen/route_pb';
import { ShelvesService } from '#/proto/gen/shelves_pb';
import { ClubSubscriptionService } from '#/proto/gen/subscription_pb';
import { TeamService } from '#/proto/gen/team_pb';
import { ThumbUpService } from '#/proto/gen/thumbup_pb';
import { TogetherService } from '#/proto/gen/together_pb';
import { WeatherService } from '#/proto/gen/weather_pb';
import { collectEndpoints } from '../rpc.ts';
import { answerExportMethods } from './answerExport.ts';
import { authMethods } from './auth.ts';
import { brandMethods } from './brands.ts';
import { campaignPeopleMethods } from './campaignPeople.ts';
import { campaignMethods } from './campaigns.ts';
import { clubAlbumMethods } from './clubAlbum.ts';
import { clubFoundingMethods } from './clubFounding.ts';
import { clubGroupMethods } from './clubGroups.ts';
import { clubMemberMethods } from './clubMembers.ts';
import { clubMessageMethods } from './clubMessages.ts';
import { clubStaffMethods } from './clubStaff.ts';
import { clubMethods } from './clubs.ts';
import { adMethods, configMethods, featureMethods } from './config.ts';
import { curatedPostMethods, feedMethods } from './feed.ts';
import { followMethods } from './follows.ts';
import { insuranceMethods } from './insurance.ts';
import { joinedClubMethods } from './joinedClubs.ts';
import { merchantMethods } from './merchants.ts';
import { orderMethods } from './orders.ts';
import { organisingMethods } from './organising.ts';
import { participatedRecordMethods } from './participatedRecords.ts';
import { partyMethods } from './parties.ts';
import { petMethods } from './pets.ts';
import { profileFeedMethods } from './profileFeeds.ts';
import { profileMethods } from './profiles.ts';
import { questionnaireMethods } from './questionnaires.ts';
import { reactionMethods } from './reactions.ts';
import { locationMethods } from './regions.ts';
import { routeReplyMethods, thumbUpMethods } from './routeReplies.ts';
import { routeMethods } from './routes.ts';
import { routeWalkMethods } from './routeWalks.ts';
import { screenShotMethods } from './screenShots.ts';
import { searchMethods } from './search.ts';
import { shelvesMethods } from './shelves.ts';
import { skinMethods } from './skins.ts';
import { subscriptionMethods } from './subscriptions.ts';
import { teamMethods } from './teams.ts';
import { ticketMethods } from './tickets.ts';
import { uploadMethods } from './uploads.ts';
import { weatherMethods } from './weather.ts';
import { workoutMethods } from './workouts.ts';

/**
 * The two lists don't match by position or length. Several objects can belong to one service:
 * `clubMemberMethods`, `feedMethods` and `followMethods` all implement parts of `PeltraService`,
 * and `ADService` gets its methods from both `adMethods` and `curatedPostMethods`. One module can
 * also serve several services, as `config.ts` does with its three objects. A new method module has
 * to be imported above and added to the second list, since an import alone doesn't hand its
 * methods to `collectEndpoints`. A service that isn't listed yet has to join the first list, too.
 */
export const endpoints = collectEndpoints(
  [
    ADService,
    AuthService,
    BrandService,
    ClubSubscriptionService,
    FeatureService,
    LocationService,
    MerchantService,
    PartnerService,
    PeltraService,
    PetService,
    QuestionnaireService,
    RouteService,
    ShelvesService,
    TeamService,
    ThumbUpService,
    TogetherService,
    WeatherService,
  ],
  [
    adMethods,
    answerExportMethods,
    authMethods,
    brandMethods,
    campaignMethods,
    campaignPeopleMethods,
    clubAlbumMethods,
    clubFoundingMethods,
    clubGroupMethods,
    clubMemberMethods,
    clubMessageMethods,
    clubMethods,
    clubStaffMethods,
    configMethods,
    curatedPostMethods,
    featureMethods,
    feedMethods,
    followMethods,
    insuranceMethods,
    joinedClubMethods,
    locationMethods,
    merchantMethods,
    orderMethods,
    organisingMethods,
    participatedRecordMethods,
    partyMethods,
    petMethods,
    profileFeedMethods,
    profileMethods,
    questionnaireMethods,
    reactionMethods,
    routeMethods,
    routeReplyMethods,
    routeWalkMethods,
    screenShotMethods,
    searchMethods,
    shelvesMethods,
    skinMethods,
    subscriptionMethods,
    teamMethods,
    ticketMethods,
    thumbUpMethods,
    uploadMethods,
    weatherMethods,
    workoutMethods,
  ],
);
