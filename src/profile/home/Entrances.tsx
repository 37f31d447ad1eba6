/*
 * Renders a fixed set of link buttons from a list of titles, subtitles, icons and actions. The
 * real profile shows them, and so does the skeleton of the tab, so they can be used before the
 * profile has loaded.
 */
import { Backpack, Route, Tent, Ticket } from 'lucide-react';
import { openUserJoinedClubsPage } from '#/club/routes';
import { openRoute } from '#/navigation/openRoute';
import { openTicketWallet } from '#/ticket/routes';
import { myPetHomeRoute } from '#/together/pet/routes';
import { offlineRouteRoute } from '#/together/route/routes';
import styles from './entrances.module.css';

/** Links to the user's own pages. */
export function Entrances({ userId }: { userId: string }) {
  // The title serves as React key and as accessible name, so it must be unique. The label replaces
  // the button's content for screen readers, which leaves the subtitle out of the name.
  const entrances = [
    {
      title: '我的票夹',
      subtitle: '我买的票都在这',
      icon: <Ticket />,
      open: () => openTicketWallet({ isArchivedTickets: false }),
    },
    {
      title: '我的背包',
      subtitle: 'Peltra一起捉幻兽',
      icon: <Backpack />,
      open: () => openRoute(myPetHomeRoute),
    },
    {
      title: '我加入的',
      subtitle: '俱乐部小伙伴都在这',
      icon: <Tent />,
      // The only entry that needs `userId`; the others open without it.
      open: () => openUserJoinedClubsPage(userId),
    },
    {
      title: '我的路线',
      subtitle: '离线轨迹/离线地图管理',
      icon: <Route />,
      open: () => openRoute(offlineRouteRoute),
    },
  ];
  return (
    <section className={styles.entrances} aria-label="我的东西">
      {entrances.map(({ title, subtitle, icon, open }) => (
        <button
          key={title}
          type="button"
          aria-label={title}
          className={styles.entrance}
          onClick={open}
        >
          <span className={styles.texts}>
            <strong>{title}</strong>
            <small>{subtitle}</small>
          </span>
          <span className={styles.icon}>{icon}</span>
        </button>
      ))}
    </section>
  );
}
