import { LocateFixed, Megaphone, Route, ScanSearch } from 'lucide-react';
import { openCreateIntelligence, openRouteDetail } from '#/together/route/routes';
import { usedRoute } from '#/together/route/shared/routeChoice';
import { IconLabelButton } from '#/widgets/controls/IconLabelButton';
import { Switch } from '#/widgets/controls/Switch';
import { MapButton } from '#/widgets/map/MapButton';
import { showTextToast } from '#/widgets/toast/toasts';
import { useValue } from '#/widgets/viewModel/hooks';
import styles from './sideControls.module.css';
import type { TogetherMapModel } from './TogetherMapModel';

const sharing = '共享位置';

/** The buttons beside the map during a workout. */
export function SideControls({ model }: { model: TogetherMapModel }) {
  const route = useValue(usedRoute);
  const isSharing = useValue(model.live.isSharing);
  const isPreview = useValue(model.play.routePreview);
  function share(isOn: boolean) {
    model.live.setSharing(isOn);
    if (!isOn) showTextToast('别人看不到你了，幻兽和宝箱也找不到你');
  }

  return (
    <div className={styles.side}>
      <div className={styles.box}>
        {/* biome-ignore lint/a11y/noLabelWithoutControl: the switch is one */}
        <label className={styles.sharing}>
          <Switch name={sharing} checked={isSharing} onChange={share} />
          <span aria-hidden>{sharing}</span>
        </label>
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
      {route && !isPreview && (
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
