/*
 * Serves the settings that the app loads: links and limits, activity tabs, cities, banners,
 * holidays, feature switches and splash ads. Nearly everything is built on each call from constant
 * tables, and the links are made through the call. The same tab and city descriptions go into
 * several answers, so a change to them shows in each. Nothing here writes to the database.
 */
import { ADService } from '#/proto/gen/ad_pb';
import { FeatureService } from '#/proto/gen/feature_pb';
import { ConfigType, DisplayPlatform } from '#/proto/gen/peltra/config_pb';
import { PeltraService } from '#/proto/gen/peltra/peltra_pb';
import { ApiError, type Call } from '../call.ts';
import { implement } from '../rpc.ts';
import { activities, riskyThemes } from '../world/activities.ts';
import { cities } from '../world/cities.ts';
import { holidaysOf } from '../world/holidays.ts';
import { createSplashAds } from '../world/splashAds.ts';
import { days, toTimestamp } from '../world/time.ts';

/** The id of the tab with all activities, the first one in each city. */
export const allActivitiesTagId = -1;

/** Time of the last change. The app replaces older copies of the ads. */
const splashAdsChangedAt = Date.UTC(2024, 0, 1);

/**
 * The tab for all activities is made by hand and stands before the real ones. Unlike them, it has
 * no `allowPublish`.
 */
function describeTags(call: Call) {
  return [
    {
      id: allActivitiesTagId,
      name: '推荐',
      nameVisible: true,
      showInFrontPageTabBar: true,
      // The app shows campaigns of this tab on the map, too.
      choice: { case: 'hot' as const, value: {} },
    },
    ...activities.map(({ tagId, name, theme, description }) => ({
      id: tagId,
      name,
      description,
      iconImageUrl: call.link(`/pictures/tag/${theme}.webp`),
      nameVisible: true,
      showInFrontPageTabBar: true,
      allowPublish: true,
      allowContactUser: riskyThemes.includes(theme),
    })),
  ];
}

/**
 * Each city offers the same tabs, with the one for all activities in front.
 */
export function describeCities() {
  return cities.map(([name, code, pinyinIndex, latitude, longitude]) => ({
    id: code,
    name,
    enabledTagIds: [allActivitiesTagId, ...activities.map(({ tagId }) => tagId)],
    division: { code, name },
    pinyinIndex,
    locationWgs84: { latitude, longitude },
  }));
}

function describeOperation(call: Call) {
  const allCities = describeCities();
  // Holds only real activities: the tab for all of them isn't in this list.
  const tagIds = activities.map(({ tagId }) => tagId);
  // Whole days keep the response the same between calls.
  const today = Math.floor(Date.now() / days(1)) * days(1);
  // `today` is the start of the day in UTC. On 10 March, banners run from 3 March to 9 May. The
  // popular cities and hot tags are simply the first six and four entries, so the order of the
  // tables decides which ones appear.
  return {
    activities: activities.map(({ tagId, name, theme }) => ({
      id: tagId,
      content: `想去${name}`,
      iconUrl: call.link(`/pictures/tag/${theme}.webp`),
    })),
    bannerItems: ['summer', 'safety', 'beginner'].map((name, index) => ({
      index,
      targetUrl: call.link(`/${name === 'summer' ? 'pages' : 'agreements'}/${name}.html`),
      img: {
        id: `banner-${name}`,
        contentType: 'image/svg+xml',
        url: call.link(`/pictures/banner/${name}.svg`),
      },
      displayPlatform: DisplayPlatform.ALL,
      beginTime: toTimestamp(today - days(7)),
      endTime: toTimestamp(today + days(60)),
    })),
    postTags: describeTags(call),
    operatingCities: allCities,
    popularCities: allCities.slice(0, 6),
    selectedTagIds: tagIds,
    hotTagIds: tagIds.slice(0, 4),
    orderedAllTagIds: tagIds,
  };
}

export const configMethods = implement(PeltraService, {
  getConfig({ configType }, call) {
    // The `case` in each answer names the field of the union that `value` fills, so the two must
    // be changed together.
    switch (configType) {
      case ConfigType.APP:
        return {
          choice: {
            case: 'app',
            value: {
              userAgreementUrl: call.link('/agreements/agreement.html'),
              privacyPolicyUrl: call.link('/agreements/privacy.html'),
              postCreateConfig: { minContentLength: 10, maxContentLength: 2000, maxImageCount: 9 },
            },
          },
        };
      case ConfigType.OPERATIONAL:
        return { choice: { case: 'operation', value: describeOperation(call) } };
      case ConfigType.POST_TAG:
        return { choice: { case: 'postTags', value: { items: describeTags(call) } } };
      case ConfigType.CHINA_HOLIDAYS: {
        const year = new Date().getFullYear();
        // Covers the next year, too, so that dates after New Year's Eve have their holidays.
        // Whatever remains of an entry besides `name` and `isOffDay` becomes its `date`.
        const holidays = [year, year + 1]
          .flatMap(holidaysOf)
          .map(({ name, isOffDay, ...date }) => ({
            date,
            name,
            isOffDay,
          }));
        return { choice: { case: 'chinaHolidays', value: { holidays } } };
      }
      default:
        throw new ApiError(400, 'UNKNOWN_CONFIG', '没有这一类配置');
    }
  },

  // Accepts the report and keeps nothing.
  reportExposure: () => ({}),
});

export const featureMethods = implement(FeatureService, {
  // The switches disable features, so `false` leaves both on.
  getFeatureControl: () => ({ disableFeatures: { clubSubscription: false, togetherMall: false } }),
});

export const adMethods = implement(ADService, {
  getSplash({ lastUpdateTime }, call) {
    // The seconds arrive as a bigint, hence `Number`, and are scaled to milliseconds. A missing
    // time counts as 0 and gets the ads. A copy stamped 1704067200 equals the time of the last
    // change, isn't older, and gets none.
    const isUpdated = Number(lastUpdateTime?.seconds ?? 0) * 1000 < splashAdsChangedAt;
    const ads = isUpdated ? createSplashAds(Date.now()) : [];
    // The time is sent in both cases. With `updated` false, the empty list means that nothing has
    // changed, not that there are no ads.
    return {
      updated: isUpdated,
      lastUpdateTime: toTimestamp(splashAdsChangedAt),
      splashes: ads.map((ad) => ({
        obj: { id: ad.id, contentType: 'image/webp', url: call.link(ad.picture) },
        duration: ad.seconds,
        startTime: toTimestamp(ad.startsAt),
        endTime: toTimestamp(ad.endsAt),
        path: ad.path,
      })),
    };
  },
});
