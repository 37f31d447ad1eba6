import type { Coordinates } from '#/platform/location/geoPoint';

/** In GCJ-02. */
export interface Destination extends Coordinates {
  name: string;
  address: string;
}

/**
 * The map apps that a web address opens; a browser can't tell which of them the phone has, and opens
 * their page where there is none. All draw mainland China in GCJ-02, but for one, which is told.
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

/** Each app with the address at which it shows the place. */
export function listMapApps({ name, address, latitude, longitude }: Destination) {
  const values: Record<string, string> = {
    // Some show nothing without a title, or without a text below it.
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
