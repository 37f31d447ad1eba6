/*
 * Switches between the two lists with the tab bar in the app bar. The index in `tab` is the only
 * state here.
 */
import { useState } from 'react';
import { Page } from '#/widgets/controls/Page';
import { PageAppBar } from '#/widgets/controls/PageAppBar';
import { TextTabBar } from '#/widgets/controls/TextTabBar';
import { CityMapList } from '../offlineMaps/CityMapList';
import { OfflineRouteList } from './OfflineRouteList';

/**
 * The order matters: index 0 shows the routes, any other index the city maps.
 */
const tabs = [{ name: '离线轨迹' }, { name: '离线地图' }];

/** Downloaded routes, and downloaded maps of cities. */
export default function OfflineRoutesPage() {
  const [tab, setTab] = useState(0);
  const bar = (
    <PageAppBar title={<TextTabBar items={tabs} selectedIndex={tab} onSelect={setTab} />} />
  );
  return <Page bar={bar}>{tab === 0 ? <OfflineRouteList /> : <CityMapList />}</Page>;
}
