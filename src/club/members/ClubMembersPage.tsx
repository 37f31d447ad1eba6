/*
 * Puts a club's members and its member groups behind two tabs, with a shared pull to refresh,
 * invitation panel and tab bar. Both view models are created with the page and outlive a tab
 * switch, so returning to a tab finds its data still loaded. The selected tab decides which model
 * gets refreshed, headed and listed. The scroller is shared as well, so a hook stores and restores
 * a position for each tab.
 */
import { useLayoutEffect, useRef, useState } from 'react';
import { useRefreshOnReturn } from '#/navigation/pageHooks';
import type { PageProps } from '#/navigation/routeDef';
import { Page } from '#/widgets/controls/Page';
import { TextTabBar } from '#/widgets/controls/TextTabBar';
import { RefreshableListView } from '#/widgets/list/RefreshableListView';
import { findScroller } from '#/widgets/list/scroller';
import { usePageViewModel, useRefreshAfterChange } from '#/widgets/viewModel/hooks';
import type { ClubMembersPageArgs } from '../routes';
import { AddPanel } from '../shared/managed/AddPanel';
import { ManagedListHeading } from '../shared/managed/ManagedListHeading';
import { ClubMembersViewModel } from './ClubMembersViewModel';
import { GroupList } from './groups/GroupList';
import { MemberGroupsViewModel } from './groups/MemberGroupsViewModel';
import { inviteMember } from './invitations';
import { MemberList } from './MemberList';
import styles from './members.module.css';

const tabs = [{ name: '成员' }, { name: '分组' }];

export default function ClubMembersPage({ args }: PageProps<ClubMembersPageArgs>) {
  const members = usePageViewModel(() => new ClubMembersViewModel(args.clubID));
  const groups = usePageViewModel(() => new MemberGroupsViewModel(args.clubID));
  const [tab, setTab] = useState(0);
  const isGroupsTab = tab === 1;
  const bar = useScrollPlaces(tab);
  // Removing a member also removes them from the groups.
  useRefreshAfterChange('club', groups.refresh, isGroupsTab);
  // One hook call with a chosen callback, so only the visible tab's model is refreshed on return
  // and the order of hooks stays fixed.
  useRefreshOnReturn(isGroupsTab ? groups.refreshOnReturn : members.refreshOnReturn);

  async function invite() {
    // Reloads the members only if the invitation reports a result; a cancelled one leaves the list
    // alone.
    if (await inviteMember(args)) await members.refresh();
  }

  return (
    <Page title={`成员管理·${args.clubName}`}>
      <RefreshableListView onRefresh={isGroupsTab ? groups.refresh : members.refresh}>
        {members.viewState.state !== 'failed' && (
          <AddPanel tip="Tips：管理俱乐部成员~" action="邀请成员加入" onAdd={invite} />
        )}
        <div ref={bar} className={styles.bar}>
          <TextTabBar items={tabs} selectedIndex={tab} onSelect={setTab} isStretched />
          {isGroupsTab ? (
            <ManagedListHeading title="已创建的分组" model={groups} />
          ) : (
            <ManagedListHeading title="已添加的成员" model={members} />
          )}
        </div>
        {isGroupsTab ? <GroupList model={groups} /> : <MemberList model={members} />}
      </RefreshableListView>
    </Page>
  );
}

/** Keeps a scroll position for each tab. Put the returned ref on any element inside the scroller. */
function useScrollPlaces(tab: number) {
  const element = useRef<HTMLDivElement>(null);
  // Scroll offsets indexed by tab. They live in a ref because storing one must not render the page
  // again on each scroll event.
  const places = useRef<number[]>([]);
  // A layout effect runs after the new tab's content is in the DOM but before the browser paints,
  // so the old offset is never seen on the new list.
  useLayoutEffect(() => {
    if (!element.current) return;
    const scroller = findScroller(element.current);
    // A tab without a stored offset starts at the top. Leave the first tab at 480 and the second
    // opens at 0; going back restores 480.
    scroller.scrollTop = places.current[tab] ?? 0;
    const note = () => {
      places.current[tab] = scroller.scrollTop;
    };
    scroller.addEventListener('scroll', note, { passive: true });
    // Each listener is bound to the tab it was made for. If it stayed, scrolling the next tab
    // would overwrite the old tab's place.
    return () => scroller.removeEventListener('scroll', note);
  }, [tab]);
  return element;
}
