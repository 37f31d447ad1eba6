import { type Destination, listMapApps } from '#/platform/map/mapApps';
import { showActionSheet } from '#/widgets/sheet/actionSheet';

/** Lets the user choose a map app for the way to the place. */
export function openMapAppSheet(place: Destination): Promise<unknown> {
  return showActionSheet(listMapApps(place).map(({ label, url }) => ({ text: label, url })));
}
