import * as chat from '#/chat/routes';
import * as club from '#/club/routes';
import * as feed from '#/feed/routes';
import * as merchant from '#/merchant/routes';
import type { AnyRouteDef } from '#/navigation/routeDef';
import * as payment from '#/payment/routes';
import * as post from '#/post/routes';
import * as profile from '#/profile/routes';
import * as questionnaire from '#/questionnaire/routes';
import * as search from '#/search/routes';
import * as ticket from '#/ticket/routes';
import * as finds from '#/together/finds/routes';
import * as location from '#/together/location/routes';
import * as pet from '#/together/pet/routes';
import * as recording from '#/together/recording/routes';
import * as route from '#/together/route/routes';
import * as shop from '#/together/shop/routes';
import * as team from '#/together/team/routes';
import * as widgets from '#/widgets/routes';
import * as app from './routes';

/** All locations of the app. */
export const routeTable: readonly AnyRouteDef[] = [
  app.splashRoute,
  app.mainRoute,

  post.postDetailRoute,
  post.createPostRoute,
  merchant.operateStatsRoute,
  location.cityRoute,
  payment.placeOrderRoute,
  questionnaire.questionnaireRoute,
  payment.insuranceRoute,
  merchant.campaignStatsRoute,
  merchant.settleDetailRoute,
  merchant.chooseIdentityRoute,
  merchant.createMerchantRoute,
  merchant.merchantStatusRoute,
  merchant.updateMerchantImageRoute,
  merchant.merchantExampleImageRoute,
  payment.filePreviewRoute,
  payment.policyholderListRoute,
  questionnaire.questionnaireEditorRoute,
  chat.chatRoomRoute,
  feed.interactionWebPageRoute,

  recording.playTogetherRoute,
  recording.playDetailRoute,
  recording.playPermissionSettingRoute,
  recording.playPermissionIntroRoute,
  route.offlineMapManagerRoute,
  recording.logViewerRoute,
  pet.myPetHomeRoute,
  recording.activityShareRoute,
  pet.petProfileRoute,
  route.togetherDebugRoute,
  route.routeDetailRoute,
  route.routePolylineRoute,
  route.routeAlbumRoute,
  route.offlineRouteRoute,
  route.maintainRouteRoute,

  club.clubMessagesRoute,
  club.clubEditInfoRoute,
  club.clubContactEditInfoRoute,
  club.clubOrderMessagesRoute,
  club.switchManagedClubRoute,
  club.clubManageRoute,
  club.clubManagersRoute,
  club.clubBlocklistRoute,
  club.professionalPrivilegeRoute,
  club.createClubRoute,
  club.clubMembersRoute,
  club.memberApplicationsRoute,
  club.userJoinedClubsRoute,
  club.myJoinApplicationsRoute,
  club.clubCoachesRoute,
  club.clubMomentsRoute,
  club.clubHomeRoute,
  club.clubPartnersRoute,
  club.clubMomentsManageRoute,

  profile.userBlocklistRoute,
  profile.settingsRoute,
  profile.editProfileRoute,
  profile.aboutRoute,
  profile.completeProfileRoute,
  profile.accountManageRoute,
  profile.myOrderMessagesRoute,
  profile.followRoute,
  profile.profileRoute,
  search.searchRoute,
  ticket.ticketWalletRoute,

  app.loginRoute,
  app.cellphoneEntryRoute,
  app.smsVerifyRoute,
  feed.webPageRoute,
  profile.scanLoginRoute,
  profile.scanLoginConfirmRoute,

  widgets.mediaViewerRoute,
  chat.groupSettingsRoute,
  widgets.confirmRoute,
  location.offlineMapTrafficRoute,
  post.confirmWithContentRoute,
  feed.dateRangeSelectorRoute,
  finds.catchResultRoute,
  finds.gameIntroductionRoute,
  shop.shopRoute,
  shop.rechargeRoute,
  route.createIntelligenceRoute,
  route.replyIntelligenceRoute,
  route.routeWeatherRoute,
  team.teamInviteRoute,
  club.professionalExpiringRoute,
  app.privacyConsentRoute,
  feed.tagSelectorRoute,
  club.createPostPaywallRoute,
  club.professionalPresentRoute,
  club.applyToJoinRoute,
  club.handselProfessionalRoute,
];
