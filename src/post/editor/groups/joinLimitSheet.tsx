/*
 * Lets the organiser choose who may sign up for one group of a campaign: everyone, club members,
 * or the members of chosen member groups. chooseJoinLimit asks the gate first, then opens the
 * sheet and writes its answer into the group through the editor's view model. Until then the sheet
 * keeps the picked limit in its own state and the chosen ids in a paged view model, so closing it
 * without an answer leaves the draft as it was. The cards in the list toggle ids in that view
 * model, and the confirm button reads them from there.
 */
import { ChevronDown } from 'lucide-react';
import { useState } from 'react';
import { peltraClient } from '#/data/clients';
import { CampaignJoinLimit } from '#/proto/gen/peltra/campaign_pb';
import type { ListClubMemberGroupsResponse_Item as GroupItem } from '#/proto/gen/peltra/club_member_pb';
import { AppButton } from '#/widgets/controls/AppButton';
import { useAnswer } from '#/widgets/dialog/useAnswer';
import { useUnsavedGuard } from '#/widgets/dialog/useUnsavedGuard';
import type { RowProps } from '#/widgets/list/ItemList';
import { PagedItemList } from '#/widgets/list/PagedItemList';
import { ChoiceRow } from '#/widgets/row/ChoiceRow';
import { pushSheet } from '#/widgets/sheet/Sheet';
import { ValueSheet } from '#/widgets/sheet/ValueSheet';
import { EmptyStateView } from '#/widgets/stateViews/EmptyStateView';
import { showTextToast } from '#/widgets/toast/toasts';
import { CursorPagedViewModel, type FetchedPage } from '#/widgets/viewModel/CursorPagedViewModel';
import { usePageViewModel, useViewModelValue } from '#/widgets/viewModel/hooks';
import type { CampaignGroupDraft } from '../draft/campaignDraft';
import type { EditorViewModel } from '../EditorViewModel';
import { CheckCard } from './CheckCard';
import styles from './groups.module.css';
import { passGate } from './passGate';

const { ALL, CLUB_MEMBER, CLUB_MEMBER_GROUPS } = CampaignJoinLimit;

/**
 * A limit without a text here counts as unknown: the sheet has no row for it and refuses to
 * confirm it.
 */
export const joinLimitTexts: Partial<Record<CampaignJoinLimit, string>> = {
  [ALL]: '所有人',
  [CLUB_MEMBER]: '仅俱乐部成员',
  [CLUB_MEMBER_GROUPS]: '仅选中的分组可报名',
};

/**
 * The two fields travel together, so that a new limit also replaces the ids that went with the old
 * one.
 */
type SignUpScope = Pick<CampaignGroupDraft, 'joinLimit' | 'memberGroupIds'>;

export async function chooseJoinLimit(
  model: EditorViewModel,
  group: CampaignGroupDraft,
): Promise<void> {
  if (!(await passGate(model, 'joinLimit', { group }))) return;
  const scope = await pushSheet<SignUpScope>(
    <JoinLimitSheet clubId={model.clubId} initialScope={group} />,
  );
  // Without a scope the sheet was closed unanswered, and the group keeps its old limit and ids.
  if (scope) model.changeGroup(group.id, scope);
}

const cardGap = 8;

interface JoinLimitSheetProps {
  clubId: string;
  initialScope: SignUpScope;
}

function JoinLimitSheet({ clubId, initialScope }: JoinLimitSheetProps) {
  const answer = useAnswer<SignUpScope>();
  // Undefined means that nothing is picked, which also happens when the row for member groups is
  // folded up again.
  const [joinLimit, setJoinLimit] = useState<CampaignJoinLimit | undefined>(initialScope.joinLimit);
  const memberGroups = usePageViewModel(
    () => new MemberGroupsViewModel(clubId, initialScope.memberGroupIds),
  );
  const isForGroups = joinLimit === CLUB_MEMBER_GROUPS;
  // Compares the arrays by identity. Each toggle makes a new array, so choosing a group and
  // dropping it again still counts as a change. While one of the two plain rows is picked, the
  // guard stays off.
  useUnsavedGuard(isForGroups && memberGroups.chosenIds !== initialScope.memberGroupIds);

  function confirm() {
    const { chosenIds } = memberGroups;
    // None is chosen if the copied campaign has a limit that is newer than the app.
    if (!joinLimit || !joinLimitTexts[joinLimit]) return showTextToast('请选择报名范围');
    // An empty list is refused for this limit, whereas the other limits send an empty list on
    // purpose.
    if (isForGroups && chosenIds.length === 0) return showTextToast('请选择分组');
    // Ids toggled before a switch to another limit are dropped: two chosen groups followed by a
    // tap on ALL give { joinLimit: ALL, memberGroupIds: [] }.
    answer({ joinLimit, memberGroupIds: isForGroups ? chosenIds : [] });
  }

  return (
    <ValueSheet
      title="报名范围"
      next={
        <AppButton kind="primary" onClick={confirm}>
          确定
        </AppButton>
      }
    >
      <div className={styles.scope}>
        <div role="radiogroup" aria-label="报名范围">
          {[ALL, CLUB_MEMBER].map((choice) => (
            <ChoiceRow
              key={choice}
              isChosen={joinLimit === choice}
              onChoose={() => setJoinLimit(choice)}
            >
              {joinLimitTexts[choice]}
            </ChoiceRow>
          ))}
        </div>
        <button
          type="button"
          className={styles.expand}
          aria-expanded={isForGroups}
          onClick={() => setJoinLimit(isForGroups ? undefined : CLUB_MEMBER_GROUPS)}
        >
          {joinLimitTexts[CLUB_MEMBER_GROUPS]}
          <ChevronDown size={20} aria-hidden />
        </button>
        {isForGroups && (
          <PagedItemList
            model={memberGroups}
            row={MemberGroupCard}
            getKey={getGroupId}
            gap={cardGap}
            className={styles.memberGroups}
            empty={<EmptyStateView title="还没有分组~" message="先去成员管理里添加分组吧" />}
          />
        )}
      </div>
    </ValueSheet>
  );
}

/** The club's member groups, and which of them are chosen. */
class MemberGroupsViewModel extends CursorPagedViewModel<GroupItem> {
  protected override readonly pageSize = 10;

  constructor(
    private readonly clubId: string,
    public chosenIds: readonly string[],
  ) {
    super();
  }

  /**
   * Builds a new array instead of changing the old one, which may still be the draft's own array
   * and which the sheet compares by identity. From ['a', 'b'], toggling 'a' gives ['b'], and
   * toggling 'c' gives ['a', 'b', 'c'].
   */
  toggle(id: string): void {
    const { chosenIds } = this;
    this.chosenIds = chosenIds.includes(id)
      ? chosenIds.filter((one) => one !== id)
      : [...chosenIds, id];
    // Needed because assigning the field tells nobody: the cards read chosenIds through
    // useViewModelValue.
    this.notify();
  }

  protected async fetchPage(cursor: string, limit: number): Promise<FetchedPage<GroupItem>> {
    const { clubId } = this;
    const request = { pagination: { cursor, limit } };
    return peltraClient().callListClubMemberGroups(request, { clubId });
  }
}

/**
 * Serves as the list key and as the id kept in chosenIds, so both must come from here.
 */
const getGroupId = ({ group }: GroupItem) => group?.groupId ?? '';

function MemberGroupCard({ item, model }: RowProps<GroupItem, MemberGroupsViewModel>) {
  const id = getGroupId(item);
  // Reduces the ids to one flag per card, so that a toggle changes the value only for the card it
  // concerns.
  const isChosen = useViewModelValue(model, ({ chosenIds }) => chosenIds.includes(id));
  // A group of 12 reads "12人 | " followed by its content; a group without members reads just "0人"
  // and leaves the content out.
  const { group, memberCount, content } = item;
  return (
    <CheckCard
      title={group?.name ?? ''}
      note={memberCount > 0 ? `${memberCount}人 | ${content}` : '0人'}
      isChecked={isChosen}
      onToggle={() => model.toggle(id)}
    />
  );
}
