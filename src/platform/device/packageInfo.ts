import { version } from '../../../package.json';

export interface AppPackageInfo {
  version: string;
  /** The package name of the store that installed the app. Always undefined in a browser. */
  installerStore: string | undefined;
}

export function getPackageInfo(): AppPackageInfo {
  return { version, installerStore: undefined };
}
