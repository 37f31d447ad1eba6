/*
 * Shows a group's settings page: the member card and, in the footer, a button to dissolve or leave
 * the group. One view model, created here for the conversation, also feeds the full member page
 * that is pushed on top, so both show the same loaded members. The page closes with a result after
 * the user has left or dissolved the group, and without one when the model reports the group as
 * gone.
 */
import { useEffect } from 'react';
import { navigation } from '#/navigation/navigator';
import { useClosePage, usePageVisibility } from '#/navigation/pageHooks';
import type { PageProps } from '#/navigation/routeDef';
import { Page } from '#/widgets/controls/Page';
import { useBusyAction } from '#/widgets/controls/useBusyAction';
import { usePageViewModel, useViewModel } from '#/widgets/viewModel/hooks';
import type { GroupSettingsArgs } from '../routes';
import { GroupMembersCard } from './GroupMembersCard';
import { type GroupSettings, GroupSettingsViewModel } from './GroupSettingsViewModel';
import styles from './groups.module.css';

/** A page result: also closes the chat beneath. */
const closesChat = 1;

export default function GroupSettingsPage({
  args: { conversationId },
}: PageProps<GroupSettingsArgs>) {
  const model = usePageViewModel(() => new GroupSettingsViewModel(conversationId));
  const close = useClosePage<number>();
  const isInFront = usePageVisibility();
  const { isGone, viewState } = model;
  const group = viewState.data;
  // An owner whose party has ended has nothing left to do here, but other members can still leave
  // an ended group. Before the first load there is no button either.
  const hasWayOut = group && !(isOwnGroup(group) && group.isDismissed);

  // The chat beneath tells why and closes itself.
  useEffect(() => {
    // While another page covers this one, closing waits. The effect runs again as soon as
    // `isInFront` changes.
    if (isGone && isInFront) close();
  }, [isGone, isInFront, close]);

  const openMembers = () =>
    navigation.pushOverlay(<GroupMembersPage model={model} />, { motion: 'page' });

  return (
    <Page
      title="群聊设置"
      footer={hasWayOut && <WayOut group={group} model={model} onOut={() => close(closesChat)} />}
    >
      <GroupMembersCard model={model} onOpen={openMembers} />
    </Page>
  );
}

function GroupMembersPage({ model }: { model: GroupSettingsViewModel }) {
  // The overlay is handed the model as a prop and must subscribe itself to be redrawn when more
  // members load.
  useViewModel(model);
  return (
    <Page title="群成员">
      <GroupMembersCard model={model} />
    </Page>
  );
}

interface WayOutProps {
  group: GroupSettings;
  model: GroupSettingsViewModel;
  onOut: () => unknown;
}

/** The owner dissolves the group. All others can only leave it. */
function WayOut({ group, model: { endParty, leaveParty }, onOut }: WayOutProps) {
  const isOwner = isOwnGroup(group);
  const [run] = useBusyAction(async () => {
    // Both actions resolve with false after a cancelled dialog or a failure, and then the page
    // stays open.
    if (await (isOwner ? endParty : leaveParty)(group)) await onOut();
  });
  return (
    <button type="button" className={styles.out} onClick={run}>
      {isOwner ? '解散群聊' : '退出群聊'}
    </button>
  );
}

const isOwnGroup = ({ ownImId, ownerImId }: GroupSettings) => ownImId === ownerImId;
