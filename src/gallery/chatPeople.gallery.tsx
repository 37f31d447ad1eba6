/*
 * Shows a group's member card from two points of view and opens three sheets about another user. A
 * view model subclass answers load with fixed data, so the two cards differ only in the id of the
 * person looking. The sheet buttons are generated from a map of label to opener.
 */
import { GroupMembersCard } from '#/chat/groups/GroupMembersCard';
import { type GroupSettings, GroupSettingsViewModel } from '#/chat/groups/GroupSettingsViewModel';
import { UserMoreMenu } from '#/chat/people/UserMoreMenuButton';
import { UserMoreMenuModel } from '#/chat/people/UserMoreMenuModel';
import { showChatReportSheet } from '#/profile/shared/report/reportSheets';
import { PillButton } from '#/widgets/controls/PillButton';
import { pushSheet } from '#/widgets/sheet/Sheet';
import { usePageViewModel } from '#/widgets/viewModel/hooks';
import { pictures } from './samples';

/**
 * The imId is copied into userId and attendeeId, so one value identifies a member everywhere. The
 * entries cover a short name, a very long one without a picture, and neither name nor picture.
 */
const members = [
  { imId: 'im-1', nickname: '山里的小满', avatarUrl: pictures.face },
  { imId: 'im-2', nickname: '名字特别特别长的一位徒步爱好者在这里', avatarUrl: '' },
  { imId: 'im-3', nickname: '', avatarUrl: '' },
].map((member) => ({ ...member, userId: member.imId, attendeeId: member.imId }));

class SampleGroup extends GroupSettingsViewModel {
  constructor(private readonly ownImId: string) {
    super('');
  }

  protected override async load(): Promise<GroupSettings> {
    const { ownImId } = this;
    // The owner is fixed as im-1. Seen by im-1, ownImId equals ownerImId; seen by im-2, they
    // differ and the viewer is an ordinary member.
    const group = { partyId: 'p', ownImId, ownerImId: 'im-1', isDismissed: false };
    return { ...group, members, nextCursor: '3' };
  }
}

function Members({ seenBy }: { seenBy: string }) {
  const model = usePageViewModel(() => new SampleGroup(seenBy));
  return <GroupMembersCard model={model} onOpen={() => {}} />;
}

function openMenu(isBlocked: boolean) {
  const model = new UserMoreMenuModel('im-2');
  // Set before the sheet is pushed, so the menu's first render already has this state.
  model.isBlocked = isBlocked;
  return pushSheet(<UserMoreMenu model={model} />);
}

/**
 * The keys become the button labels. Each entry starts the menu in the state where its label
 * applies: not blocked for the first, blocked for the second.
 */
const menus = { 拉黑: () => openMenu(false), 取消拉黑: () => openMenu(true) };
const sheets = { ...menus, 举报: () => showChatReportSheet('u2') };

export const examples = {
  'GroupMembersCard as its owner sees it': <Members seenBy="im-1" />,
  'GroupMembersCard as a member sees it': <Members seenBy="im-2" />,
  'UserMoreMenu and its report': Object.entries(sheets).map(([name, open]) => (
    <PillButton key={name} size="small" tone="plain" onClick={open}>
      {name}
    </PillButton>
  )),
};
