/*
 * Renders the view model in two steps. The layer redraws when items notifies, and shows the way
 * and, unless a workout is ongoing, the markers. Markers also listens to the groups and turns each
 * cluster into a Marker, which stays visible until its leaving animation has ended.
 */
import { memo, useState } from 'react';
import type { LineLook } from '#/platform/map/mapEngine';
import { MapMarker, MapTrack } from '#/widgets/map/AppMapView';
import { useViewModel } from '#/widgets/viewModel/hooks';
import type { MapItemCluster } from '../MapItemGroups';
import { describeItem } from '../mapItems';
import { MapItemMarkerView } from '../markers';
import styles from './mapItemsLayer.module.css';
import type { TogetherMapItems } from './TogetherMapItems';

const wayLook: LineLook = { color: '--color-ink', width: 4 };

/** Draws the items and the way to one of them on the surrounding map. */
export function TogetherMapItemsLayer({ items }: { items: TogetherMapItems }) {
  const { walk, hasMarkers } = useViewModel(items);
  return (
    <>
      {walk?.way && <MapTrack points={walk.way} look={wayLook} />}
      {hasMarkers && <Markers items={items} />}
    </>
  );
}

/**
 * Reads nearIds and focusedId without subscribing to items. Their changes arrive because the
 * parent renders this again at each notification, which memo would prevent.
 */
function Markers({ items }: { items: TogetherMapItems }) {
  const { clusters } = useViewModel(items.groups);
  const layerOf = ({ item }: MapItemCluster) => describeItem(item).layer;
  return clusters
    .toSorted((one, other) => layerOf(one) - layerOf(other))
    .map((cluster) => (
      <Marker
        key={cluster.item.id}
        {...cluster}
        isNear={items.nearIds.has(cluster.item.id)}
        isFocused={items.focusedId === cluster.item.id}
        onTap={items.handleMapItemTap}
      />
    ));
}

interface MarkerProps extends MapItemCluster {
  isNear: boolean;
  isFocused: boolean;
  onTap: TogetherMapItems['handleMapItemTap'];
}

/** When a marker joins a group, it moves to the group's marker and disappears. */
const Marker = memo(function Marker(props: MarkerProps) {
  const { item, groupSize, isBare, away, isNear, isFocused, onTap } = props;
  // A marker first rendered with away set starts hidden, without an animation. One that gets away
  // later is still drawn until onAnimationEnd sets isAway.
  const [isAway, setAway] = useState(away !== undefined);
  // Setting the state during rendering makes React run the component again at once, so a marker
  // that leaves its group reappears without an effect.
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
          isBare={isBare}
          isNear={isNear}
          onTap={() => onTap(item, groupSize)}
        />
      </div>
    </MapMarker>
  );
});
