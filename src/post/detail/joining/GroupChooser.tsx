/*
 * Opens a bottom sheet in which the user picks a group and goes on to sign up. Groups with places
 * come first and sold-out ones follow below a divider. The choice lives in the sheet's own state,
 * begins with what `chooseFirstGroup` suggests, and is passed to `joinChosenGroup` by the button
 * at the bottom.
 */
import { useState } from 'react';
import { usePresentTime } from '#/navigation/pageHooks';
import type { CouldJoinCampaignsResponse } from '#/proto/gen/peltra/order_pb';
import { PillButton } from '#/widgets/controls/PillButton';
import { formatPrice } from '#/widgets/format/price';
import { showTitledBottomSheet } from '#/widgets/sheet/bottomSheet';
import type { CampaignGroup } from '../../shared/campaignQueries';
import type { PostDetailData } from '../postDetailData';
import styles from './groupChooser.module.css';
import { chooseFirstGroup, signUpStageAt } from './groupRules';
import { joinChosenGroup } from './joinChosenGroup';
import { SignUpGroupCard } from './SignUpGroupCard';

interface GroupChooserProps {
  detail: PostDetailData;
  couldJoin: CouldJoinCampaignsResponse;
}

export function openGroupChooser(
  detail: PostDetailData,
  couldJoin: CouldJoinCampaignsResponse,
): Promise<unknown> {
  const chooser = <GroupChooser detail={detail} couldJoin={couldJoin} />;
  return showTitledBottomSheet('上车', 424, chooser, { background: 'var(--color-chip)' });
}

function GroupChooser({ detail, couldJoin }: GroupChooserProps) {
  const { campaign, groups } = detail;
  // One moment for sorting and for all the cards, so that they agree on which groups are open.
  const now = usePresentTime();
  const isClosed = (group: CampaignGroup) => signUpStageAt(group, now) !== 'open';
  // Closed counts as 1 and open as 0, so open groups move up, and the stable sort keeps the given
  // order otherwise: closed A, open B, open C become B, C, A. `filter` has made a new array, so
  // `groups` itself isn't reordered.
  const available = groups
    .filter(hasPlaces)
    .sort((first, second) => Number(isClosed(first)) - Number(isClosed(second)));
  const soldOut = groups.filter((group) => !hasPlaces(group));
  // Computed on the first render only, so the user's choice survives later changes of `now`. The
  // groups are passed in the order in which they appear. Without a choice the button names no
  // price.
  const [chosen, setChosen] = useState(() =>
    chooseFirstGroup([...available, ...soldOut], couldJoin, now),
  );

  // Selection compares the objects themselves, which works because the sheet keeps the `detail` it
  // was opened with.
  const renderCard = (group: CampaignGroup) => (
    <SignUpGroupCard
      key={group.campaignInfo.id}
      group={group}
      now={now}
      fallbackTitle={campaign.title}
      isSelected={group === chosen}
      onChoose={setChosen}
    />
  );
  return (
    <div className={styles.chooser}>
      <div className={styles.groups} role="radiogroup" aria-label="分组">
        {available.map(renderCard)}
        {soldOut.length > 0 && <p className={styles.divider}>↓以下分组已售罄，或可候补等位</p>}
        {soldOut.map(renderCard)}
      </div>
      <div className={styles.footer}>
        <PillButton
          size="medium"
          tone="dark"
          onClick={() => joinChosenGroup(detail, chosen, couldJoin)}
        >
          上车{chosen && ` (¥${formatPrice(chosen.campaignInfo.price)})`}
        </PillButton>
      </div>
    </div>
  );
}

function hasPlaces({ remainCount }: CampaignGroup): boolean {
  return remainCount > 0;
}
