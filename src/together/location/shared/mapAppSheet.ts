import { type Destination, listMapApps } from '#/platform/map/mapApps';
import { showActionSheet } from '#/widgets/sheet/actionSheet';

/** Lets the person choose who leads them there. */
export function openMapAppSheet(place: Destination): Promise<unknown> {
  return showActionSheet(listMapApps(place).map(({ label, url }) => ({ text: label, url })));
}
