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

/** Stores are reported by package name; a store's short word is turned into one. */
export function installerStoreName(installer: string | undefined): string {
  if (!installer) return 'peltra';
  return installerStoreTable.get(installer) ?? installer;
}

export interface UserAgentParts {
  version: string;
  buildNumber: string;
  device: DeviceInfo;
  locale: string;
  installer: string | undefined;
}

/** The form that the backend reads. */
export function buildUserAgent(parts: UserAgentParts): string {
  const { version, buildNumber, device, locale, installer } = parts;
  return [
    `Vallo/${version}-${buildNumber}`,
    `android/${device.androidRelease}`,
    `mode/${device.brand}${device.model}`,
    `local/${locale}`,
    `installerPkg/${installerStoreName(installer)}`,
  ].join(' ');
}

/** Without the device's answer the calls keep the text that they had. */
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
