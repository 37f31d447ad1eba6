import type { Splash } from '#/proto/gen/ad_pb';

/** An ad as the phone keeps it. The times are in seconds. */
export interface SplashAd {
  url: string;
  id: string;
  contentType: string;
  startTime: number;
  endTime: number;
  /** How long the splash page shows it. */
  duration: number;
  /** The mini program's page that a tap opens. */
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

/** One of those that are valid now, each with the same chance. */
export function pickSplashAd(ads: readonly SplashAd[], now: number): SplashAd | undefined {
  const valid = ads.filter(({ startTime, endTime }) => startTime < now && now < endTime);
  return valid[Math.floor(Math.random() * valid.length)];
}

/** The same address always gives the same file, so that one that is there already serves again. */
function hashText(text: string): number {
  let hash = 0;
  for (const character of text) {
    hash = (Math.imul(hash, 31) + (character.codePointAt(0) ?? 0)) >>> 0;
  }
  return hash;
}
