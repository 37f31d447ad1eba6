/*
 * Shows cards for finds on the map: one for a find that can be opened now, and one for a find that
 * the user is walking to. Both take the picture from the description of the find, and the walking
 * card adds the distance from the current position. Tapping and giving up are left to callbacks.
 */
import { X } from 'lucide-react';
import { IconLabelButton } from '#/widgets/controls/IconLabelButton';
import { useBusyAction } from '#/widgets/controls/useBusyAction';
import { AppImage } from '#/widgets/image/AppImage';
import { describeNearness } from '#/widgets/map/people/describeNearness';
import { useValue } from '#/widgets/viewModel/hooks';
import { metresTo } from './chooseActionItem';
import styles from './findCard.module.css';
import { describeFind, type Find } from './mapItems';
import type { MapPage, WalkToFind } from './shared/TogetherMapItems';

/** A card with the find that the user can open now. */
export function FindCard({ find, onTap }: { find: Find; onTap: () => unknown }) {
  const { title, text } = describeFind(find);
  // While the tap is being handled, the card is marked busy and its text gives way to a progress
  // message.
  const [run, isBusy] = useBusyAction(onTap);
  return (
    <button type="button" className={styles.card} aria-busy={isBusy} onClick={run}>
      <FindPicture find={find} />
      <span className={styles.text}>
        <strong>{title}</strong>
        {isBusy ? '悄悄靠近中…' : text}
      </span>
    </button>
  );
}

interface WalkCardProps {
  walk: WalkToFind;
  play: MapPage['play'];
  onGiveUp: () => void;
}

export function WalkCard({ walk: { target }, play, onGiveUp }: WalkCardProps) {
  // Read as a live value, so that the distance follows the user on the way.
  const position = useValue(play.position);
  return (
    <div className={styles.card}>
      <FindPicture find={target} />
      <span className={styles.text}>
        <strong>去找它</strong>
        离你{describeNearness(metresTo(target, position))}
      </span>
      <IconLabelButton
        className={styles.close}
        icon={<X size={18} aria-hidden />}
        name="不去了"
        onClick={onGiveUp}
      />
    </div>
  );
}

function FindPicture({ find }: { find: Find }) {
  // The attribute is left out for finds that aren't secret, so styles can test for its mere
  // presence.
  const { picture, isSecret } = describeFind(find);
  return (
    <span className={styles.picture} data-secret={isSecret || undefined}>
      <AppImage src={picture} shownWidth={40} />
    </span>
  );
}
