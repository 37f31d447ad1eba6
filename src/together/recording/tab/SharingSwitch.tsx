import type { TogetherLiveSession } from '#/together/live/shared/TogetherLiveSession';
import { Switch } from '#/widgets/controls/Switch';
import { showTextToast } from '#/widgets/toast/toasts';
import { useValue } from '#/widgets/viewModel/hooks';
import styles from './sharingSwitch.module.css';

const name = '共享位置';

interface SharingSwitchProps {
  live: TogetherLiveSession;
  className?: string | undefined;
}

/** Decides whether teammates, and during a workout people nearby, see where the user is. */
export function SharingSwitch({ live, className = '' }: SharingSwitchProps) {
  const isSharing = useValue(live.isSharing);
  function share(isOn: boolean) {
    live.setSharing(isOn);
    if (!isOn) showTextToast('别人看不到你了，幻兽和宝箱也找不到你');
  }

  return (
    // biome-ignore lint/a11y/noLabelWithoutControl: the switch is one
    <label className={`${styles.sharing} ${className}`}>
      <Switch name={name} checked={isSharing} onChange={share} />
      <span aria-hidden>{name}</span>
    </label>
  );
}
