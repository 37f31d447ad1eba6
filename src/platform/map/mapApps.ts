import type { Coordinates } from '#/platform/location/geoPoint';

/** In GCJ-02. */
export interface Destination extends Coordinates {
  name: string;
  address: string;
}

/**
 * Each link opens the app, or its web page if the phone doesn't have it: a browser can't tell which apps are installed.
 * In mainland China, all of them expect GCJ-02. One of them needs a parameter for it.
 */
const mapApps = [
  {
    label: '高德地图',
    url: 'https://uri.amap.com/marker?position={longitude},{latitude}&name={name}&coordinate=gaode&callnative=1',
  },
  {
    label: '百度地图',
    url: 'https://api.map.baidu.com/marker?location={latitude},{longitude}&title={name}&content={address}&coord_type=gcj02&output=html&src=webapp.peltra.app',
  },
  {
    label: '腾讯地图',
    url: 'https://apis.map.qq.com/uri/v1/marker?marker=coord:{latitude},{longitude};title:{name};addr:{address}&referer=peltra',
  },
  { label: '苹果地图', url: 'https://maps.apple.com/?ll={latitude},{longitude}&q={name}' },
  {
    label: '谷歌地图',
    url: 'https://www.google.com/maps/search/?api=1&query={latitude},{longitude}',
  },
];

/** Returns the name of each app, with its link to the place. */
export function listMapApps({ name, address, latitude, longitude }: Destination) {
  const values: Record<string, string> = {
    // Some apps show nothing without a title or a text.
    name: name || address,
    address: address || name,
    latitude: latitude.toFixed(6),
    longitude: longitude.toFixed(6),
  };
  return mapApps.map(({ label, url }) => ({
    label,
    url: url.replace(/\{(\w+)\}/g, (_, key: string) => encodeURIComponent(values[key] ?? '')),
  }));
}
