/*
 * Reads the feature switches from the backend and keeps the first club subscription answer for the
 * life of the object. A failed request keeps nothing, so the next call asks again.
 */
import { featureClient } from '#/data/clients';
import type { FeatureControlService } from '#/services/featureControl';

export class BackendFeatureControl implements FeatureControlService {
  private isClubSubscriptionEnabled: boolean | undefined;

  async fetchFeatureControl() {
    return featureClient().callGetFeatureControl();
  }

  async isClubSubscriptionFeatureEnabled(): Promise<boolean> {
    if (this.isClubSubscriptionEnabled === undefined) {
      const { disableFeatures } = await this.fetchFeatureControl();
      // The backend names what is disabled: without an entry, the feature is enabled.
      this.isClubSubscriptionEnabled = !disableFeatures?.clubSubscription;
    }
    return this.isClubSubscriptionEnabled;
  }
}
