/*
 * Builds the User-Agent for API requests and hands it to the shared request context.
 * `applyUserAgent` collects the package, device and locale data, and `buildUserAgent` only formats
 * them, so it can be tested without a device. The context is set after the device has answered, so
 * requests sent before that don't carry the new text.
 */
import { settings } from '#/app/settings';
import { requestContext } from '#/data/requestContext';
import { type DeviceInfo, getDeviceInfo, getPlatformLocale } from '#/platform/device/deviceInfo';
import { getPackageInfo } from '#/platform/device/packageInfo';

const installerStoreTable = new Map([
  ['qq', 'com.tencent.android.qqdownloader'],
  ['xiaomi', 'com.xiaomi.market'],
  ['huawei', 'com.huawei.appmarket'],
  ['google', 'com.android.vending'],
  ['meizu', 'com.meizu.mstore'],
  ['oppo', 'com.oppo.market'],
  ['vivo', 'com.bbk.appstore'],
  ['samsung', 'com.sec.android.app.samsungapps'],
  ['lenovo', 'com.lenovo.leos.appstore'],
  ['zte', 'zte.com.market'],
  ['sogou', 'com.sogou.androidtool'],
  ['baidu', 'com.baidu.appsearch'],
  ['360', 'com.qihoo.appstore'],
  ['wandoujia', 'com.wandoujia.phoenix2'],
]);

/** Returns the package name of the app store. Some installers report only its short name. */
export function installerStoreName(installer: string | undefined): string {
  if (!installer) return 'peltra';
  // A name outside the table is taken for a package name: `xiaomi` becomes `com.xiaomi.market`,
  // while `com.xiaomi.market` itself isn't a key and is returned as it is.
  return installerStoreTable.get(installer) ?? installer;
}

export interface UserAgentParts {
  version: string;
  buildNumber: string;
  device: DeviceInfo;
  locale: string;
  installer: string | undefined;
}

/** The backend reads this format. */
export function buildUserAgent(parts: UserAgentParts): string {
  const { version, buildNumber, device, locale, installer } = parts;
  // Values are inserted unescaped. Brand and model have no separator, so Acme and X1 give
  // `mode/AcmeX1`, and a space within a model also ends up in the text.
  return [
    `Vallo/${version}-${buildNumber}`,
    `android/${device.androidRelease}`,
    `mode/${device.brand}${device.model}`,
    `local/${locale}`,
    `installerPkg/${installerStoreName(installer)}`,
  ].join(' ');
}

/** If the device gives no information, requests keep their previous User-Agent. */
export async function applyUserAgent(): Promise<void> {
  try {
    const { version, installerStore } = getPackageInfo();
    requestContext.setApiUserAgent(
      buildUserAgent({
        version,
        buildNumber: settings.buildNumber,
        device: await getDeviceInfo(),
        locale: getPlatformLocale(),
        installer: installerStore,
      }),
    );
  } catch (error) {
    console.debug('no User-Agent', error);
  }
}
