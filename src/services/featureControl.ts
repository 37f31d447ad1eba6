import type { GetFeatureControlResponse } from '#/proto/gen/feature_pb';
import { serviceKey } from './locator';

/** The backend's switches for whole features. Failures reach the caller. */
export interface FeatureControlService {
  fetchFeatureControl(): Promise<GetFeatureControlResponse>;
  /** Asked once; the answer holds until the app is closed. */
  isClubSubscriptionFeatureEnabled(): Promise<boolean>;
}

export const FeatureControlService = serviceKey<FeatureControlService>('FeatureControlService');
