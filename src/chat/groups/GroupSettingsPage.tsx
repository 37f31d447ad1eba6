import { useEffect } from 'react';
import { navigation } from '#/navigation/navigator';
import { useClosePage, usePageVisibility } from '#/navigation/pageHooks';
import type { PageProps } from '#/navigation/routeDef';
import { Page } from '#/widgets/controls/Page';
import { useBusyAction } from '#/widgets/controls/useBusyAction';
import { usePageViewModel, useViewModel } from '#/widgets/viewModel/hooks';
import type { GroupSettingsArgs } from '../routes';
import { GroupMembersCard } from './GroupMembersCard';
import { GroupSettingsViewModel } from './GroupSettingsViewModel';
import styles from './groups.module.css';

/** The page's result that closes the chat beneath it, too. */
const closesChat = 1;

export default function GroupSettingsPage({
  args: { conversationId },
}: PageProps<GroupSettingsArgs>) {
  const model = usePageViewModel(() => new GroupSettingsViewModel(conversationId));
  const close = useClosePage<number>();
  const isInFront = usePageVisibility();
  const { isGone } = model;

  // The chat tells why, and closes itself. What lies above this page is closed by the person first.
  useEffect(() => {
    if (isGone && isInFront) close();
  }, [isGone, isInFront, close]);

  const openMembers = () =>
    navigation.pushOverlay(<GroupMembersPage model={model} />, { motion: 'page' });

  return (
    <Page title="群聊设置" footer={<WayOut model={model} onOut={() => close(closesChat)} />}>
      <GroupMembersCard model={model} onOpen={openMembers} />
    </Page>
  );
}

function GroupMembersPage({ model }: { model: GroupSettingsViewModel }) {
  useViewModel(model);
  return (
    <Page title="群成员">
      <GroupMembersCard model={model} />
    </Page>
  );
}

interface WayOutProps {
  model: GroupSettingsViewModel;
  onOut: () => unknown;
}

/** The owner ends the group, all others leave it. */
function WayOut({ model: { viewState, endParty, leaveParty }, onOut }: WayOutProps) {
  const group = viewState.data;
  const isOwner = group?.ownImId === group?.ownerImId;
  const [run] = useBusyAction(async () => {
    if (group && (await (isOwner ? endParty : leaveParty)(group))) await onOut();
  });
  if (!group || (isOwner && group.isDismissed)) return null;
  return (
    <button type="button" className={styles.out} onClick={run}>
      {isOwner ? '解散群聊' : '退出群聊'}
    </button>
  );
}
