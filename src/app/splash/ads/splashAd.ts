import type { Splash } from '#/proto/gen/ad_pb';

/** A stored ad. All times are in seconds. */
export interface SplashAd {
  url: string;
  id: string;
  contentType: string;
  startTime: number;
  endTime: number;
  /** The time on the splash page. */
  duration: number;
  /** The page of the mini program that a tap opens. */
  path: string;
  localPath: string;
  fileName: string;
}

const filePrefix = 'ad_';

export function splashAdFromMessage(splash: Splash): SplashAd {
  const { url = '', id = '', contentType = '' } = splash.obj ?? {};
  const fileName = `${filePrefix}${hashText(url)}${contentType === 'video/mp4' ? '.mp4' : '.jpg'}`;
  return {
    url,
    id,
    contentType,
    startTime: Number(splash.startTime?.seconds ?? 0),
    endTime: Number(splash.endTime?.seconds ?? 0),
    duration: splash.duration,
    path: splash.path,
    localPath: `/files/${fileName}`,
    fileName,
  };
}

export function isSplashAdFile(name: string): boolean {
  return name.startsWith(filePrefix);
}

export function isVideoSplashAd({ contentType }: SplashAd): boolean {
  return contentType === 'video/mp4';
}

/** Returns a random ad among those that are valid now. */
export function pickSplashAd(ads: readonly SplashAd[], now: number): SplashAd | undefined {
  const valid = ads.filter(({ startTime, endTime }) => startTime < now && now < endTime);
  return valid[Math.floor(Math.random() * valid.length)];
}

/** The same URL always has the same file name, so that stored files are reused. */
function hashText(text: string): number {
  let hash = 0;
  for (const character of text) {
    hash = (Math.imul(hash, 31) + (character.codePointAt(0) ?? 0)) >>> 0;
  }
  return hash;
}
