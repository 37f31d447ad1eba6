/*
 * Builds two bottom sheets, one for the visibility of a campaign and one for its activity type,
 * and supplies the names and tags that they offer. A tap on an option answers the sheet with its
 * value at once; there is no separate confirm step.
 */
import { CampaignVisibility } from '#/proto/gen/peltra/campaign_pb';
import type { OperationalConfig, PostTagConfig_Item } from '#/proto/gen/peltra/config_pb';
import { useAnswer } from '#/widgets/dialog/useAnswer';
import { ChoiceRow } from '#/widgets/row/ChoiceRow';
import { showTitledBottomSheet } from '#/widgets/sheet/bottomSheet';
import { EmptyStateView } from '#/widgets/stateViews/EmptyStateView';
import styles from './editor.module.css';

/** In the order in which they are offered. */
const visibilityNames = new Map([
  [CampaignVisibility.ALL_USERS, '公开'],
  [CampaignVisibility.CREATOR, '私密'],
  [CampaignVisibility.PRIVATE, '分享可见'],
]);

/**
 * Go by the map, not by the enum names: CREATOR reads 私密, while PRIVATE reads 分享可见. A value
 * outside the map gives undefined.
 */
export const nameVisibility = (visibility: CampaignVisibility) => visibilityNames.get(visibility);

export const showVisibilityChooser = (current: CampaignVisibility) =>
  showTitledBottomSheet<CampaignVisibility>(
    '选择可见范围',
    377,
    <VisibilityOptions current={current} />,
  );

function VisibilityOptions({ current }: { current: CampaignVisibility }) {
  const answer = useAnswer<CampaignVisibility>();
  return (
    <div role="radiogroup" aria-label="可见范围">
      {[...visibilityNames].map(([visibility, name]) => (
        <ChoiceRow
          key={visibility}
          isChosen={visibility === current}
          onChoose={() => answer(visibility)}
        >
          {name}
        </ChoiceRow>
      ))}
    </div>
  );
}

/**
 * Keeps tags that may be published and have an id of 1 or more; 0 is what protobuf gives for a
 * number that was not set. Without a config the list is empty, and TagOptions then shows its
 * message instead of buttons.
 */
export const listPublishableTags = (config: OperationalConfig | undefined) =>
  config?.postTags.filter(({ id, allowPublish }) => allowPublish && id >= 1) ?? [];

export const showTagChooser = (tags: readonly PostTagConfig_Item[], current: number | undefined) =>
  showTitledBottomSheet<number>('选择活动类型', 425, <TagOptions tags={tags} current={current} />);

interface TagOptionsProps {
  tags: readonly PostTagConfig_Item[];
  /**
   * Undefined while no tag is chosen; then no button is marked as pressed.
   */
  current: number | undefined;
}

function TagOptions({ tags, current }: TagOptionsProps) {
  // Must stay above the early return, since React needs the same hooks on every render.
  const answer = useAnswer<number>();
  if (tags.length === 0) return <EmptyStateView title="活动类型没有加载出来，请稍后重试" />;
  return (
    <div className={styles.tagOptions}>
      {tags.map(({ id, name }) => (
        <button
          key={id}
          type="button"
          className={styles.tagOption}
          aria-pressed={id === current}
          onClick={() => answer(id)}
        >
          {name}
        </button>
      ))}
    </div>
  );
}
