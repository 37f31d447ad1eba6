/*
 * Offers sharing, reports, the route page and two views of the map. The preview and the position
 * button work against each other through the model: the first sets a flag that stops the camera
 * from following, and during a workout the second clears it.
 */
import { LocateFixed, Megaphone, Route, ScanSearch } from 'lucide-react';
import { openCreateIntelligence, openRouteDetail } from '#/together/route/routes';
import { usedRoute } from '#/together/route/shared/routeChoice';
import { IconLabelButton } from '#/widgets/controls/IconLabelButton';
import { MapButton } from '#/widgets/map/MapButton';
import { useValue } from '#/widgets/viewModel/hooks';
import { SharingSwitch } from './SharingSwitch';
import styles from './sideControls.module.css';
import type { TogetherMapModel } from './TogetherMapModel';

/** The buttons beside the map during a workout. */
export function SideControls({ model }: { model: TogetherMapModel }) {
  // Without a used route, the buttons for reports and for the preview are left out.
  const route = useValue(usedRoute);
  // The model's functions are passed on directly, which works because they are arrow fields and
  // keep their "this".
  return (
    <div className={styles.side}>
      <div className={styles.box}>
        <SharingSwitch live={model.live} />
        {route && (
          <IconLabelButton
            icon={<Megaphone size={24} aria-hidden />}
            label="提供情报"
            onClick={() => openCreateIntelligence(route.id)}
          />
        )}
        <IconLabelButton
          icon={<Route size={24} aria-hidden />}
          label="路线"
          onClick={() => openRouteDetail({ showList: true })}
        />
      </div>
      {route && (
        <MapButton
          className={styles.round}
          icon={<ScanSearch size={22} aria-hidden />}
          name="看整条路线"
          onClick={model.previewRoute}
        />
      )}
      <MapButton
        className={styles.round}
        icon={<LocateFixed size={22} aria-hidden />}
        name="回到我的位置"
        onClick={model.showOwnPosition}
      />
    </div>
  );
}
