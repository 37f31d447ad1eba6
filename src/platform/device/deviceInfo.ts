/**
 * Reads the phone's model and Android release from what the browser tells about itself. Client
 * hints are preferred, and the user agent text is parsed only where they are missing.
 * `getDeviceInfo` keeps the promise and not the result, so callers that come during the first read
 * share it. Neither source fills `brand`, which is empty in both results.
 */
export interface DeviceInfo {
  brand: string;
  model: string;
  /** Empty on other systems than Android. */
  androidRelease: string;
}

interface UserAgentData {
  getHighEntropyValues(hints: string[]): Promise<{
    platform?: string;
    platformVersion?: string;
    model?: string;
  }>;
}

let deviceInfo: Promise<DeviceInfo> | undefined;

export function getDeviceInfo(): Promise<DeviceInfo> {
  deviceInfo ??= readDeviceInfo();
  return deviceInfo;
}

async function readDeviceInfo(): Promise<DeviceInfo> {
  const { userAgentData } = navigator as Navigator & { userAgentData?: UserAgentData };
  if (!userAgentData) return readUserAgentText(navigator.userAgent);

  // `platform` comes without being asked for, since browsers add the low-entropy hints to each
  // answer.
  const { platform, platformVersion, model } = await userAgentData.getHighEntropyValues([
    'platformVersion',
    'model',
  ]);
  return {
    brand: '',
    model: model ?? '',
    androidRelease: platform === 'Android' ? (platformVersion ?? '') : '',
  };
}

/** "Mozilla/5.0 (Linux; Android 13; X1 Build/TQ3A) ..." */
function readUserAgentText(text: string): DeviceInfo {
  // "Android 13; X1 Build/TQ3A" gives release "13" and model "X1". Without a match, the empty
  // array lets both defaults apply.
  const [, androidRelease = '', model = ''] =
    /Android ([\d.]+); ([^;)]+?)(?: Build|\))/.exec(text) ?? [];
  return { brand: '', model, androidRelease };
}

/** In the format of native apps: "zh_CN". */
export function getPlatformLocale(): string {
  return navigator.language.replaceAll('-', '_');
}
