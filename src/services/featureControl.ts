import type { GetFeatureControlResponse } from '#/proto/gen/feature_pb';
import { serviceKey } from './locator';

/** The backend's feature flags. Rejects when the call fails. */
export interface FeatureControlService {
  fetchFeatureControl(): Promise<GetFeatureControlResponse>;
  /** Cached until the app is closed. */
  isClubSubscriptionFeatureEnabled(): Promise<boolean>;
}

export const FeatureControlService = serviceKey<FeatureControlService>('FeatureControlService');
