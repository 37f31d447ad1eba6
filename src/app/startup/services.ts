/*
 * Fills the service locator at startup. Classes serve as keys, so they are imported as values and
 * not as types, which don't exist at run time. Components such as `MainTabBar` look services up by
 * these same classes, so the registration has to come before they render.
 */
import { accountActions } from '#/app/session/accountActions';
import { appShellService } from '#/app/session/appShellService';
import { BackendFeatureControl } from '#/app/state/BackendFeatureControl';
import { StoredUserProfile } from '#/app/state/StoredUserProfile';
import { imService } from '#/chat/session/chatLifecycle';
import { StoredUserState } from '#/club/state/StoredUserState';
import { AccountService } from '#/services/accountService';
import { AppShellService } from '#/services/appShell';
import { CityAndTagsModel } from '#/services/cityAndTags';
import { FeatureControlService } from '#/services/featureControl';
import { ImService } from '#/services/imService';
import { registerLazyService, registerService } from '#/services/locator';
import { AppSession } from '#/services/session';
import { UserProfileStore } from '#/services/userProfileStore';
import { UserStateService } from '#/services/userState';
import { StoredCityAndTags } from '#/together/location/StoredCityAndTags';

/** Registers the services that features get with `getService`. */
export function registerAppServices(session: AppSession): void {
  registerService(AppSession, session);
  registerService(AccountService, accountActions);
  registerService(AppShellService, appShellService);
  registerService(ImService, imService);
  // These four are given as factories: registering them here constructs nothing. The objects above
  // exist already, either imported or, for the session, passed in by the caller.
  registerLazyService(CityAndTagsModel, () => new StoredCityAndTags());
  registerLazyService(FeatureControlService, () => new BackendFeatureControl());
  registerLazyService(UserProfileStore, () => new StoredUserProfile());
  registerLazyService(UserStateService, () => new StoredUserState());
}
