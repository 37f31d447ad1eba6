/*
 * Defines the routes of the club pages and the functions that open them. A route pairs a name with
 * a lazily imported page and, where the page takes arguments, a readArgs that rebuilds them from
 * the location's query or from an extra object. Route and open function share one argument
 * interface, so what is passed must match what readArgs reads. The club's home builds its location
 * and hands it to navigation directly, while other pages go through openRoute. Some functions load
 * the code of a sheet or a reminder on demand.
 */
import { navigation } from '#/navigation/navigator';
import { openRoute } from '#/navigation/openRoute';
import { readFlag, readTexts, requireExtra, requireTexts } from '#/navigation/routeArgs';
import {
  buildRouteLocation,
  type FullScreenRouteDef,
  type PageRouteDef,
} from '#/navigation/routeDef';
import type { StuffClub } from '#/proto/gen/peltra/club_stuff_pb';

/**
 * The name travels with the id, so that a page can show it, for instance in its title, without a
 * request of its own.
 */
export interface ClubNameArgs {
  clubID: string;
  clubName: string;
}

export interface ClubArgs extends ClubNameArgs {
  clubLogo: string;
}

export const clubMessagesRoute: PageRouteDef<ClubArgs> = {
  prefix: '/',
  name: 'club_messages',
  // Loaded when the page is needed. A static import would also make a cycle, since pages such as
  // ClubOrderMessagesPage import this module for its open functions.
  page: () => import('./messages/ClubMessagesPage'),
  // The keys must match the fields of ClubArgs, as they are looked up by name in the query.
  readArgs: ({ query }) => requireTexts(query, 'clubID', 'clubName', 'clubLogo'),
};

export const openClubMessages = (args: ClubArgs) => openRoute(clubMessagesRoute, args);

/**
 * The page takes no arguments, so there is no readArgs and the opener passes just the route.
 */
export const clubEditInfoRoute: PageRouteDef = {
  prefix: '/',
  name: 'club_edit_info',
  page: () => import('./managing/ClubInfoEditPage'),
};

export const openClubEditInfoPage = () => openRoute(clubEditInfoRoute);

export const clubContactEditInfoRoute: PageRouteDef = {
  prefix: '/',
  name: 'club_contact_edit_info',
  page: () => import('./managing/ClubContactEditPage'),
};

export const openClubContactEditInfoPage = () => openRoute(clubContactEditInfoRoute);

export const clubOrderMessagesRoute: PageRouteDef<ClubNameArgs> = {
  prefix: '/',
  name: 'club_order_messages',
  page: () => import('./messages/ClubOrderMessagesPage'),
  readArgs: ({ query }) => requireTexts(query, 'clubID', 'clubName'),
};

export const openClubOrderMessages = (args: ClubNameArgs) =>
  openRoute(clubOrderMessagesRoute, args);

export const switchManagedClubRoute: PageRouteDef = {
  prefix: '/',
  name: 'switch_managed_club',
  page: () => import('./switch/ManagedClubSwitchPage'),
};

export const openSwitchManagedClub = () => openRoute(switchManagedClubRoute);

/** Asks for the club of a new campaign. The chosen one becomes the current club. */
export async function openPublishClubChooser(): Promise<StuffClub | undefined> {
  // The chooser's code is loaded on demand. The result can be undefined, so a caller must not rely
  // on getting a club.
  const { showPublishClubChooser } = await import('./switch/PublishClubChooserSheet');
  return showPublishClubChooser();
}

export const clubManageRoute: PageRouteDef = {
  prefix: '/',
  name: 'club_manage_page',
  page: () => import('./managing/ClubManagePage'),
};

export const openClubManagePage = () => openRoute(clubManageRoute);

export const clubManagersRoute: PageRouteDef<ClubArgs> = {
  prefix: '/',
  name: 'club_managers',
  page: () => import('./members/staff/ClubManagersPage'),
  readArgs: ({ query }) => requireTexts(query, 'clubID', 'clubName', 'clubLogo'),
};

export const openClubManagers = (args: ClubArgs) => openRoute(clubManagersRoute, args);

export const clubBlocklistRoute: PageRouteDef<ClubNameArgs> = {
  prefix: '/',
  name: 'club_blocklist',
  page: () => import('./members/ClubBlockListPage'),
  readArgs: ({ query }) => requireTexts(query, 'clubID', 'clubName'),
};

export const openClubBlocklist = (args: ClubNameArgs) => openRoute(clubBlocklistRoute, args);

export const professionalPrivilegeRoute: PageRouteDef = {
  prefix: '/',
  name: 'professional_club_privilege',
  page: () => import('./subscription/ProfessionalPrivilegePage'),
};

export const createClubRoute: PageRouteDef = {
  prefix: '/',
  name: 'create_club_page',
  page: () => import('./founding/FoundClubPage'),
};

/**
 * A plain ClubArgs object cannot open the members page: clubUserID must be given too, and readArgs
 * requires it in the query.
 */
export interface ClubMembersPageArgs extends ClubArgs {
  clubUserID: string;
}

export const clubMembersRoute: PageRouteDef<ClubMembersPageArgs> = {
  prefix: '/',
  name: 'club_members_page',
  page: () => import('./members/ClubMembersPage'),
  readArgs: ({ query }) => requireTexts(query, 'clubID', 'clubName', 'clubLogo', 'clubUserID'),
};

export const openClubMembers = (args: ClubMembersPageArgs) => openRoute(clubMembersRoute, args);

export const memberApplicationsRoute: PageRouteDef<ClubNameArgs> = {
  prefix: '/',
  name: 'member_applications',
  page: () => import('./messages/MemberApplicationsPage'),
  readArgs: ({ query }) => requireTexts(query, 'clubID', 'clubName'),
};

export const openMemberApplications = (args: ClubNameArgs) =>
  openRoute(memberApplicationsRoute, args);

export interface UserIdArgs {
  userID: string;
}

export const userJoinedClubsRoute: PageRouteDef<UserIdArgs> = {
  prefix: '/',
  name: 'user_joined_clubs_page',
  page: () => import('./joined/JoinedClubsPage'),
  readArgs: ({ query }) => requireTexts(query, 'userID'),
};

export const openUserJoinedClubsPage = (userID: string) =>
  openRoute(userJoinedClubsRoute, { userID });

export const myJoinApplicationsRoute: PageRouteDef = {
  prefix: '/',
  name: 'my_joined_club_applications',
  page: () => import('./joined/JoinApplicationsPage'),
};

export const clubCoachesRoute: PageRouteDef<ClubNameArgs> = {
  prefix: '/',
  name: 'club_coaches',
  page: () => import('./members/staff/ClubCoachesPage'),
  readArgs: ({ query }) => requireTexts(query, 'clubID', 'clubName'),
};

export const openClubCoaches = (args: ClubNameArgs) => openRoute(clubCoachesRoute, args);

/**
 * For pages that need no club name from their opener, such as the photo album and the list of
 * organisers.
 */
export interface ClubIdArgs {
  clubID: string;
}

export const clubMomentsRoute: PageRouteDef<ClubIdArgs> = {
  prefix: '/',
  name: 'club_moments',
  page: () => import('./moments/ClubMomentsPage'),
  readArgs: ({ query }) => requireTexts(query, 'clubID'),
};

export const openClubMoments = (clubID: string) => openRoute(clubMomentsRoute, { clubID });

export interface ClubHomeArgs {
  clubID: string;
  /** The dialog to show first, such as "showClubGuidance"; empty for none. */
  scene: string;
  postID?: string;
}

export const clubHomeRoute: PageRouteDef<ClubHomeArgs> = {
  prefix: '/',
  name: 'club_page_v2',
  page: () => import('./home/ClubHomePage'),
  // postID is read apart from the required texts: a missing one becomes undefined instead of null,
  // to fit the optional field.
  readArgs: ({ query }) => ({
    ...requireTexts(query, 'clubID', 'scene'),
    postID: query.get('postID') ?? undefined,
  }),
};

/**
 * The options may be left out. openClubHomePage('7') pushes a location with clubID '7' and an
 * empty scene, while replace: true makes the same location take the place of the current one.
 * replace is not among the route's arguments, so it never reaches the page.
 */
export function openClubHomePage(
  clubID: string,
  { scene = '', postID, replace = false }: Partial<ClubHomeArgs> & { replace?: boolean } = {},
) {
  const location = buildRouteLocation(clubHomeRoute, { clubID, scene, postID });
  return replace ? navigation.replaceLocation(location) : navigation.pushLocation(location);
}

/** Closes all pages except the main one, and opens the club's home. */
export const returnToClubHome = (clubID: string) =>
  navigation.goLocation(buildRouteLocation(clubHomeRoute, { clubID, scene: '' }));

/**
 * Shows the organisers as a page; showClubPartnersSheet offers the same list as a sheet.
 */
export const clubPartnersRoute: PageRouteDef<ClubIdArgs> = {
  prefix: '/',
  name: 'club_partners',
  page: () => import('./partners/ClubPartnersPage'),
  readArgs: ({ query }) => requireTexts(query, 'clubID'),
};

export const clubMomentsManageRoute: PageRouteDef<ClubNameArgs> = {
  prefix: '/',
  name: 'club_moments_manage',
  page: () => import('./managing/ClubMomentsManagePage'),
  readArgs: ({ query }) => requireTexts(query, 'clubID', 'clubName'),
};

export const openClubMomentsManage = (args: ClubNameArgs) =>
  openRoute(clubMomentsManageRoute, args);

export interface CreatePostPaywallArgs {
  /** "club_page", or empty for the campaign editor. */
  source: string;
  /** Empty means the current club. */
  clubID: string;
}

/**
 * Here the slash is part of the name and the prefix is empty, whereas the routes above keep it in
 * the prefix.
 */
export const createPostPaywallRoute: PageRouteDef<CreatePostPaywallArgs> = {
  prefix: '',
  name: '/create_post_paywall',
  page: () => import('./subscription/ProfessionalPaywallPage'),
  // Uses readTexts instead of requireTexts, because both arguments may be missing:
  // openCreatePostPaywall() without options passes undefined for them.
  readArgs: ({ query }) => readTexts(query, 'source', 'clubID'),
};

/**
 * With { fromClubPage: true, clubID: '7' } the paywall gets the source 'club_page' and club '7'.
 * By default the source is undefined, which stands for the campaign editor.
 */
interface PaywallOptions {
  /** False when the campaign editor opens it. */
  fromClubPage?: boolean;
  /** The current club by default. */
  clubID?: string;
}

/** Resolves with `professional` if the user has bought the edition. */
export const openCreatePostPaywall = ({ fromClubPage = false, clubID }: PaywallOptions = {}) =>
  openRoute(createPostPaywallRoute, { source: fromClubPage ? 'club_page' : undefined, clubID });

/** The same offer as a sheet, for a locked setting on a page. */
export async function showProfessionalPurchaseSheet(clubID = '') {
  // The sheet's code is loaded on demand, and an omitted clubID reaches it as an empty text.
  const sheet = await import('./subscription/UpgradeProfessionalSheet');
  return sheet.showUpgradeProfessionalSheet(clubID);
}

/**
 * Unlike the other translucent routes here, this one sets no barrier.
 */
export const professionalPresentRoute: FullScreenRouteDef = {
  prefix: '',
  name: '/professional_club_present',
  translucent: true,
  page: () => import('./subscription/ProfessionalPresentView'),
};

/** Shows once that the club got the professional edition as a gift. Errors are only logged: the next call retries. */
export async function showProfessionalPresentIfGifted(clubId: string): Promise<void> {
  try {
    // The import belongs inside the try: a module that fails to load is then logged like a failed
    // check, and the caller gets no rejection.
    const { checkGiftSubscription } = await import('./subscription/giftSubscription');
    // Without the await before openRoute, a failed opening would reject outside this try and not
    // be logged here.
    if (await checkGiftSubscription(clubId)) await openRoute(professionalPresentRoute);
  } catch (error) {
    console.debug('present not checked', error);
  }
}

/**
 * expiresAt is a Date, so these arguments travel as an extra object and not as query texts.
 */
export interface ProfessionalExpiringArgs {
  clubId: string;
  expiresAt: Date;
}

export const professionalExpiringRoute: FullScreenRouteDef<ProfessionalExpiringArgs> = {
  prefix: '',
  name: '/professional_expiring',
  translucent: true,
  barrier: 'var(--color-shade-60)',
  page: () => import('./subscription/ProfessionalExpiringView'),
  readArgs: requireExtra,
};

/**
 * The empty object stands where other openers pass the page's arguments; here they go third, as
 * the extra that readArgs requires.
 */
export const openProfessionalExpiring = (args: ProfessionalExpiringArgs) =>
  openRoute(professionalExpiringRoute, {}, args);

/** Call it when the user's own profile opens. Errors are only logged: the next call tries again. */
export const showProfessionalExpiringIfDue = () =>
  import('./subscription/expiringReminder')
    .then((reminder) => reminder.showProfessionalExpiringIfDue())
    .catch((error) => console.debug('professional edition not checked', error));

export interface ApplyToJoinArgs {
  clubLogo: string;
  clubID: string;
  isApplicationNeeded: boolean;
}

export const applyToJoinRoute: FullScreenRouteDef<ApplyToJoinArgs> = {
  prefix: '',
  name: '/apply_to_join_in_club',
  translucent: true,
  barrier: 'var(--color-shade-60)',
  page: () => import('./joining/ApplyToJoinPage'),
  // isApplicationNeeded is a boolean, so readFlag reads it, while the other two are required
  // texts.
  readArgs: ({ query }) => ({
    ...requireTexts(query, 'clubLogo', 'clubID'),
    isApplicationNeeded: readFlag(query, 'isApplicationNeeded'),
  }),
};

export const openApplyToJoin = (args: ApplyToJoinArgs) => openRoute(applyToJoinRoute, args);

/**
 * Has the same shade as barrier as the join form and the expiry notice, but takes no arguments.
 */
export const handselProfessionalRoute: FullScreenRouteDef = {
  prefix: '',
  name: '/handselProfessional',
  translucent: true,
  barrier: 'var(--color-shade-60)',
  page: () => import('./founding/FoundingOfferPage'),
};
