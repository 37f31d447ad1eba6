/*
 * Draws one group as a radio option with its name, sign-up time, places, limit and price. The
 * texts and the permission to choose come from the group rules. The parent owns the selection; a
 * card just reports a tap through `onChoose`.
 */
import forbiddenUrl from '#/widgets/assets/checkbox_forbid.svg';
import offUrl from '#/widgets/assets/checkbox_off.svg';
import onUrl from '#/widgets/assets/checkbox_on.svg';
import { AssetIcon } from '#/widgets/controls/AssetIcon';
import { formatPrice } from '#/widgets/format/price';
import type { CampaignGroup } from '../../shared/campaignQueries';
import styles from './groupChooser.module.css';
import {
  canChooseGroup,
  describeJoinLimit,
  describePlaces,
  describeSignUpTime,
} from './groupRules';

interface SignUpGroupCardProps {
  group: CampaignGroup;
  /**
   * Given by the chooser, so that the cards and their order rest on the same moment.
   */
  now: Date;
  /** The title of a group without a name. */
  fallbackTitle: string;
  isSelected: boolean;
  onChoose: (group: CampaignGroup) => void;
}

export function SignUpGroupCard({
  group,
  now,
  fallbackTitle,
  isSelected,
  onChoose,
}: SignUpGroupCardProps) {
  const canChoose = canChooseGroup(group, now);
  // Counts only for a group that can be chosen; otherwise the forbidden mark replaces it, even on
  // a selected card.
  const markUrl = isSelected ? onUrl : offUrl;
  // The label encloses the input, so a tap anywhere on the card selects it.
  return (
    <label className={styles.card}>
      <input
        type="radio"
        name="group"
        checked={isSelected}
        disabled={!canChoose}
        onChange={() => onChoose(group)}
      />
      <span className={styles.facts}>
        <strong>{group.groupName || fallbackTitle}</strong>
        <span>{describeSignUpTime(group, now)}</span>
        <span>
          {describePlaces(group, now)}
          {describeJoinLimit(group)}
        </span>
      </span>
      <span className={styles.price}>
        <AssetIcon src={canChoose ? markUrl : forbiddenUrl} size={20} />
        <strong>￥{formatPrice(group.campaignInfo.price)}</strong>
      </span>
    </label>
  );
}
