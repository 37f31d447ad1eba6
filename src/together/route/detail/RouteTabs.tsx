/*
 * Shows the tab bar of a route and the content of the selected tab. The model owns the list of
 * tabs and the selection; a tap only calls the model, and the next render picks the matching
 * component from a table. Reports and points are both paged lists and share one generic component
 * for loading, failure, emptiness and rows, while tracks have their own component.
 */
import { type ReactNode, useRef } from 'react';
import { PillButton } from '#/widgets/controls/PillButton';
import { TextTabBar } from '#/widgets/controls/TextTabBar';
import type { RowProps } from '#/widgets/list/ItemList';
import { ItemList } from '#/widgets/list/ItemList';
import { EmptyStateView } from '#/widgets/stateViews/EmptyStateView';
import { ExpandableText } from '#/widgets/text/ExpandableText';
import type { PagedListViewModel } from '#/widgets/viewModel/PagedListViewModel';
import { ViewStateView } from '#/widgets/viewModel/ViewModelHost';
import { openCreateIntelligence } from '../routes';
import { ReportCard } from './ReportCard';
import type { RouteDetailModel, RouteRecord } from './RouteDetailModel';
import { RouteTracks } from './RouteTracks';
import styles from './routeBody.module.css';
import type { RouteTab } from './routeTabs';
import { WaypointRow } from './WaypointRow';

interface RouteTabsProps {
  record: RouteRecord;
  model: RouteDetailModel;
}

/**
 * The Record type makes the compiler demand a component for each RouteTab, so a new tab can't be
 * added without content.
 */
const contents: Record<RouteTab, (props: RouteTabsProps) => ReactNode> = {
  reports: Reports,
  points: Points,
  tracks: RouteTracks,
};

/** The tabs with reports, points and tracks. */
export function RouteTabs({ record, model }: RouteTabsProps) {
  const { tabs, tab } = model;
  // Each tab has a different component type, so React unmounts the old content on a switch. State
  // that must survive a switch belongs in the model.
  const Content = contents[tab];
  return (
    <section>
      <TextTabBar
        className={styles.tabs}
        items={tabs}
        selectedIndex={tabs.findIndex((one) => one.tab === tab)}
        onSelect={(index) => tabs[index] && model.selectTab(tabs[index].tab)}
      />
      <Content record={record} model={model} />
    </section>
  );
}

function Reports({ record, model }: RouteTabsProps) {
  // Points at the wrapper around the list, which is also there while the list is empty or loading,
  // so there is a target to scroll to after the first report.
  const list = useRef<HTMLDivElement>(null);
  // The empty view has a button for reports of its own. The one below the list appears only once
  // there are reports, so the two are never shown together.
  const hasReports = Boolean(model.reports.viewState.data?.length);
  async function report() {
    const isSent = await openCreateIntelligence(model.routeId);
    // The new report is at the top, and the button is at the end of the list.
    if (isSent) list.current?.scrollIntoView({ behavior: 'smooth' });
  }
  return (
    <>
      <ExpandableText className={styles.description} text={record.route.description.trim()} />
      <div ref={list} className={styles.reports}>
        <Part
          part={model.reports}
          model={model}
          row={ReportCard}
          getKey={({ intelligence }) => intelligence?.id ?? ''}
          empty={
            <EmptyStateView
              title="还没有情报"
              message="提供情报，帮助大家~"
              buttonText="提供情报"
              onAction={report}
            />
          }
        />
      </div>
      {hasReports && (
        <PillButton className={styles.report} size="small" tone="plain" onClick={report}>
          提供情报
        </PillButton>
      )}
    </>
  );
}

function Points({ model }: RouteTabsProps) {
  return (
    <Part
      part={model.points}
      model={model}
      row={WaypointRow}
      getKey={({ id }) => id}
      empty={<EmptyStateView title="还没有途经点" message="提供途经点，帮助大家~" />}
    />
  );
}

interface PartProps<Item> {
  part: PagedListViewModel<Item[]>;
  model: RouteDetailModel;
  row: (props: RowProps<Item, RouteDetailModel>) => ReactNode;
  /**
   * Must be unique within the list, because it identifies the rows.
   */
  getKey: (item: Item) => string;
  empty: ReactNode;
}

/**
 * `rows` gathers the remaining props (model, row and getKey) and hands them to ItemList unchanged.
 * The type parameter ties the row component and getKey to the items of the same list.
 */
function Part<Item>({ part, empty, ...rows }: PartProps<Item>) {
  return (
    <ViewStateView
      viewState={part.viewState}
      onRetry={() => part.reloadViewState()}
      empty={<div className={styles.trouble}>{empty}</div>}
    >
      {(items) => <ItemList items={items} {...rows} />}
    </ViewStateView>
  );
}
