/*
 * Builds two splash ads that differ only in id and picture, and that run from 3 days before `now`
 * to 60 days after it, whenever the sandbox starts.
 */
import { days } from './time.ts';

export interface SplashAd {
  id: string;
  picture: string;
  seconds: number;
  startsAt: number;
  endsAt: number;
  path: string;
}

export function createSplashAds(now: number): SplashAd[] {
  return [
    { id: 'ad-lake', picture: '/pictures/splash/paddlers-morning.webp' },
    { id: 'ad-hills', picture: '/pictures/splash/path-sunset.webp' },
  ].map((ad) => ({
    ...ad,
    seconds: 3,
    startsAt: now - days(3),
    endsAt: now + days(60),
    path: 'packages/details/pages/index/index?campaignId=free-places-1',
  }));
}
