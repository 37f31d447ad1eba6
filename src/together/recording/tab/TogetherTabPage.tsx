import { CloudUpload, LocateFixed, X } from 'lucide-react';
import { type RefObject, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { PageTitle } from '#/navigation/PageTitle';
import {
  useBackGuard,
  usePageInSight,
  usePageVisibility,
  useRefreshOnReturn,
} from '#/navigation/pageHooks';
import type { PageProps } from '#/navigation/routeDef';
import type { MainTabModel } from '#/services/mainTabs';
import { FindNotice } from '#/together/finds/shared/FindNotice';
import { TogetherMapItemsLayer } from '#/together/finds/shared/TogetherMapItemsLayer';
import { openRouteDetail } from '#/together/route/routes';
import { favoriteRoute } from '#/together/route/shared/favoriteRoute';
import { RouteFinder } from '#/together/route/shared/list/RouteFinder';
import { RouteLayer } from '#/together/route/shared/map/RouteLayer';
import type { RouteCardItem } from '#/together/route/shared/RouteCardItem';
import { refreshUsedRoute } from '#/together/route/shared/refreshUsedRoute';
import { usedRoute } from '#/together/route/shared/routeChoice';
import { currentTeam } from '#/together/team/shared/currentTeam';
import { PeopleLayer } from '#/together/team/shared/PeopleLayer';
import { TeamInviteButton } from '#/together/team/shared/TeamInviteButton';
import { IconLabelButton } from '#/widgets/controls/IconLabelButton';
import { PillButton } from '#/widgets/controls/PillButton';
import { AppMapView } from '#/widgets/map/AppMapView';
import { MapButton } from '#/widgets/map/MapButton';
import { RestingPanel } from '#/widgets/panel/RestingPanel';
import { useRetryOnline } from '#/widgets/stateViews/useRetryOnline';
import { showLoadFailure, showTextToast } from '#/widgets/toast/toasts';
import { usePageViewModel, useRefreshAfterChange, useValue } from '#/widgets/viewModel/hooks';
import { showTogetherTab } from '../routes';
import { OwnMarker } from './OwnMarker';
import { SharingSwitch } from './SharingSwitch';
import { TogetherMapModel } from './TogetherMapModel';
import styles from './togetherTab.module.css';
import { WorkoutView } from './WorkoutView';

/** With a route in use, the panel is low and leaves more space to the map. */
const lowPanelHeight = 150;
const topGap = 6;
/** Each refresh loads fifty campaigns. */
const minRefreshPauseMs = 60_000;

/** The map with the routes around and a panel to find others, or with the current workout. */
export default function TogetherTabPage({ args }: PageProps<MainTabModel>) {
  const model = usePageViewModel(() => new TogetherMapModel());
  const { map, routes, play } = model;
  const isShown = usePageInSight();
  const isCurrent = useValue(args.selection).current === 'together';
  const isRecording = useValue(play.status) !== 'none';
  const route = useValue(usedRoute);
  const [isExpanded, setExpanded] = useState(false);
  const stage = useRef<HTMLDivElement>(null);
  const height = useHeight(stage);
  const panelHeight = route ? lowPanelHeight : Math.round(height / 2);

  useBackGuard(goBack, isRecording || (isExpanded && isShown));
  useRefreshOnReturn(route ? refreshUsedRoute : model.items.refreshPosts, minRefreshPauseMs);
  useRetryOnline(route && refreshUsedRoute);
  // Reports are written on sheets, which don't cover the page.
  useRefreshAfterChange('route', reloadAfterReport, usePageVisibility());
  // A layout effect, so that it is true before the user can tap.
  useLayoutEffect(() => {
    play.isInSight = isShown;
    return () => {
      play.isInSight = false;
    };
  }, [play, isShown]);
  useEffect(() => {
    if (!isShown) return;
    model.setShown(true);
    return () => model.setShown(false);
  }, [model, isShown]);
  useEffect(() => {
    if (isShown) model.drawUsedRoute(route);
  }, [model, isShown, route]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: whoever has chosen one wants to see it
  useEffect(() => setExpanded(false), [route?.id, isRecording]);
  useEffect(() => {
    // In another tab, the user needs the tab bar to come back.
    args.tabBarVisible.setValue(!isRecording || !isCurrent);
    return () => args.tabBarVisible.setValue(true);
  }, [args, isRecording, isCurrent]);

  /** During a recording, going back never leaves the app. */
  function goBack() {
    if (!isRecording) setExpanded(false);
    else if (isCurrent) showTextToast('正在记录运动，暂停后可以结束');
    else void showTogetherTab();
  }

  function openFromMap(item: RouteCardItem) {
    favoriteRoute(item.id);
    openCard(item);
  }

  return (
    <main
      ref={stage}
      className={styles.stage}
      data-recording={isRecording || undefined}
      style={{ '--panel': `${panelHeight}px` }}
    >
      <PageTitle isUnseen>路线</PageTitle>
      <div className={styles.map}>
        <AppMapView controller={map}>
          <RouteLayer model={routes} onRouteTap={openFromMap} />
          <PeopleLayer live={model.live} />
          <OwnMarker play={play} />
          {/* After the other layers, so that these markers lie above them and can be tapped. */}
          <TogetherMapItemsLayer items={model.items} />
        </AppMapView>
        {!isRecording && <MapControls model={model} />}
      </div>
      {isRecording ? (
        <WorkoutView model={model} />
      ) : (
        // Not before the height is known: the panel would rise from 0, and without its content.
        height > 0 && (
          <RestingPanel
            name="路线"
            collapsedHeight={panelHeight}
            topGap={topGap}
            isExpanded={isExpanded}
            onChange={setExpanded}
          >
            <RouteFinder
              isExpanded={isExpanded}
              onCategory={(categoryId) => routes.showCategory(categoryId)}
              onRouteTap={openCard}
            />
          </RestingPanel>
        )
      )}
    </main>
  );
}

/** The user looks for the own report on the map, so tell them if it can't come. */
async function reloadAfterReport(): Promise<void> {
  if (!(await refreshUsedRoute())) showLoadFailure();
}

/** The notices and buttons on the map while no workout is running. */
function MapControls({ model }: { model: TogetherMapModel }) {
  const route = useValue(usedRoute);
  const team = useValue(currentTeam);
  return (
    <>
      <div className={styles.notes}>
        {route && (
          <p>
            正在使用<strong>{route.title}</strong>
            <IconLabelButton
              icon={<X size={16} aria-hidden />}
              name="不再使用这条路线"
              onClick={() => usedRoute.setValue(undefined)}
            />
          </p>
        )}
        {model.hasUnfinished && <p>上次的运动还没有结束</p>}
        {model.unsentIds.length > 0 && (
          <p>
            {model.unsentIds.length} 次运动还没有上传
            <IconLabelButton
              icon={<CloudUpload size={16} aria-hidden />}
              label="上传"
              placement="left"
              onClick={model.sendWorkouts}
            />
          </p>
        )}
        <FindNotice items={model.items} />
      </div>
      {(route || model.hasUnfinished) && (
        <PillButton className={styles.go} onClick={model.startWorkout}>
          GO!
        </PillButton>
      )}
      {route && <TeamInviteButton className={styles.invite} routeId={route.id} />}
      {team && <SharingSwitch className={styles.sharing} live={model.live} />}
      <MapButton
        className={styles.locate}
        icon={<LocateFixed size={20} aria-hidden />}
        name="回到我的位置"
        onClick={model.showOwnPosition}
      />
    </>
  );
}

const openCard = ({ id }: RouteCardItem) => openRouteDetail({ routeId: id });

function useHeight(element: RefObject<HTMLElement | null>): number {
  const [height, setHeight] = useState(0);
  useLayoutEffect(() => {
    const { current } = element;
    if (!current) return;
    const observer = new ResizeObserver(() => setHeight(current.clientHeight));
    observer.observe(current);
    setHeight(current.clientHeight);
    return () => observer.disconnect();
  }, [element]);
  return height;
}
