import { accountService } from '#/app/session/accountService';
import { appShellService } from '#/app/session/appShell';
import { BackendFeatureControl } from '#/app/state/featureControl';
import { StoredUserProfile } from '#/app/state/userProfileStore';
import { imService } from '#/chat/session/chatLifecycle';
import { UserState } from '#/club/state/userState';
import { AccountService } from '#/services/accountService';
import { AppShellService } from '#/services/appShell';
import { CityAndTagsModel } from '#/services/cityAndTags';
import { FeatureControlService } from '#/services/featureControl';
import { ImService } from '#/services/imService';
import { registerLazyService, registerService } from '#/services/locator';
import { AppSession } from '#/services/session';
import { UserProfileStore } from '#/services/userProfileStore';
import { UserStateService } from '#/services/userState';
import { CityAndTags } from '#/together/location/cityAndTags';

/** Registers the services that features get with `getService`. */
export function registerAppServices(session: AppSession): void {
  registerService(AppSession, session);
  registerService(AccountService, accountService);
  registerService(AppShellService, appShellService);
  registerService(ImService, imService);
  registerLazyService(CityAndTagsModel, () => new CityAndTags());
  registerLazyService(FeatureControlService, () => new BackendFeatureControl());
  registerLazyService(UserProfileStore, () => new StoredUserProfile());
  registerLazyService(UserStateService, () => new UserState());
}
