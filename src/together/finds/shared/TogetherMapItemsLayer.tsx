import { memo, useState } from 'react';
import type { LineLook } from '#/platform/map/mapEngine';
import { MapMarker, MapTrack } from '#/widgets/map/AppMapView';
import { usePageViewModel, useValue, useViewModel } from '#/widgets/viewModel/hooks';
import { FindCard, WalkCard } from '../FindCard';
import type { MapItemCluster } from '../MapItemGroups';
import { MapItemMarkerView } from '../markers';
import { type MapPage, TogetherMapItems } from '../TogetherMapItems';
import styles from './mapItemsLayer.module.css';

const wayLook: LineLook = { color: '--color-ink', width: 4 };

/** Campaigns, pets and chests; it stands in the page's map. */
export function TogetherMapItemsLayer({ page }: { page: MapPage }) {
  const model = usePageViewModel(() => new TogetherMapItems(page));
  const { actionItem, walk } = model;
  const status = useValue(page.play.status);
  return (
    <>
      {walk?.way && <MapTrack points={walk.way.points} look={wayLook} />}
      {status !== 'ongoing' && <Markers model={model} />}
      <div className={styles.card} data-running={status !== 'none' || undefined}>
        {actionItem && (
          <FindCard
            key={actionItem.id}
            find={actionItem}
            onTap={() => model.handleMapItemTap(actionItem)}
          />
        )}
        {!actionItem && walk && (
          <WalkCard walk={walk} play={page.play} onGiveUp={model.giveUpWalk} />
        )}
      </div>
    </>
  );
}

/** Those that lie on top come last. */
const layers = ['chest', 'pet', 'post'] as const;

function Markers({ model }: { model: TogetherMapItems }) {
  const { clusters } = useViewModel(model.groups);
  return layers.flatMap((kind) =>
    clusters
      .filter(({ item }) => item.kind === kind)
      .map((cluster) => (
        <Marker
          key={cluster.item.id}
          {...cluster}
          isNear={model.nearIds.has(cluster.item.id)}
          isFocused={model.focusedId === cluster.item.id}
          onTap={model.handleMapItemTap}
        />
      )),
  );
}

interface MarkerProps extends MapItemCluster {
  isNear: boolean;
  isFocused: boolean;
  onTap: TogetherMapItems['handleMapItemTap'];
}

/** One that another stands for goes there, and is away until they part again. */
const Marker = memo(function Marker(props: MarkerProps) {
  const { item, groupSize, away, isNear, isFocused, onTap } = props;
  const [isAway, setAway] = useState(away !== undefined);
  if (isAway && !away) setAway(false);
  if (isAway) return null;
  return (
    <MapMarker position={item.position} isRaised={isFocused}>
      <div
        className={styles.item}
        style={away && { '--away': `${away.x}px ${away.y}px` }}
        data-leaving={away !== undefined || undefined}
        onAnimationEnd={({ target, currentTarget }) =>
          target === currentTarget && setAway(away !== undefined)
        }
      >
        <MapItemMarkerView
          item={item}
          groupSize={groupSize}
          isNear={isNear}
          onTap={() => onTap(item, groupSize)}
        />
      </div>
    </MapMarker>
  );
});
