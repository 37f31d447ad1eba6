/*
 * Draws what a RouteMapModel holds: a line for each route around, or the chosen route with its
 * track, points, photos, ends and the people near it. RouteLayer follows the model and passes it
 * down, and the parts below read the selection and the people from it while they render. Taps on
 * markers go back to the model, which notifies, and so the layer is drawn again. The order of the
 * markers matters, because later ones lie above earlier ones.
 */
import { useEffect, useState } from 'react';
import { usePageVisibility } from '#/navigation/pageHooks';
import { distanceKm } from '#/platform/location/distance';
import type { LineLook } from '#/platform/map/mapEngine';
import { useCurrentLocation } from '#/widgets/location/useCurrentLocation';
import { MapMarker, MapTrack, useMapZoom } from '#/widgets/map/AppMapView';
import { describeNearness } from '#/widgets/map/people/describeNearness';
import { PeopleOnMap } from '#/widgets/map/people/PeopleOnMap';
import { useRefreshAfterChange, useViewModel } from '#/widgets/viewModel/hooks';
import { openReplyIntelligence } from '../../routes';
import type { RouteCardItem } from '../RouteCardItem';
import type { RouteOnMap } from '../routeChoice';
import { choosePointNames } from './choosePointNames';
import type { RouteMapModel, RouteMarker } from './RouteMapModel';
import { PhotoMarker, PointMarker, RouteLabel, TrackEnd } from './routeMarkers';

const lineLooks: Record<RouteMapModel['mode'], LineLook> = {
  list: { color: '--color-action', width: 4 },
  detail: { color: '--color-blue-50', width: 4 },
};
const trackLook: LineLook = { color: '--color-blue', width: 10, hasArrows: true };
/** The label appears when the user has seen the whole route. */
const labelDelayMs = 1500;

interface RouteLayerProps {
  model: RouteMapModel;
  /** Called when the user taps a line or its label. */
  onRouteTap?: (item: RouteCardItem) => void;
}

/** Draws the routes of the model on the surrounding map. */
export function RouteLayer({ model, onRouteTap }: RouteLayerProps) {
  // While a chosen route loads, routesAround is empty already and chosen is still undefined, so
  // neither is drawn.
  const { mode, routesAround, chosen } = useViewModel(model);
  // Reports are written in a sheet, which doesn't cover the map.
  useRefreshAfterChange('route', model.refreshChosen, usePageVisibility());
  return (
    <>
      {routesAround.map(({ item, route }) => (
        <RouteLine
          key={item.id}
          route={route}
          mode={mode}
          onTap={onRouteTap && (() => onRouteTap(item))}
        />
      ))}
      {chosen && <ChosenRoute key={chosen.id} route={chosen} model={model} />}
    </>
  );
}

interface RouteLineProps {
  route: RouteOnMap;
  mode: RouteMapModel['mode'];
  onTap: (() => void) | undefined;
}

/**
 * Only mode "detail" puts a label at the last point of the track. An empty track has no last point
 * and gets none.
 */
function RouteLine({ route, mode, onTap }: RouteLineProps) {
  const end = route.track.at(-1);
  return (
    <>
      <MapTrack points={route.track} look={lineLooks[mode]} onTap={onTap} />
      {mode === 'detail' && end && (
        <MapMarker position={end}>
          <RouteLabel title={route.title} lengthMetres={route.lengthMetres} onTap={onTap} />
        </MapMarker>
      )}
    </>
  );
}

function ChosenRoute({ route, model }: { route: RouteOnMap; model: RouteMapModel }) {
  const { track, points, intelligence } = route;
  const { selected } = model;
  // The delay starts when this component mounts. RouteLayer uses the route's id as its key, so
  // another route waits again, while a refresh of the same route keeps its label.
  const hasLabel = useDelay(labelDelayMs);
  const start = track[0];
  const end = track.at(-1);
  // On its own page, the panel shows the name.
  const label = hasLabel && model.mode === 'list' ? end : undefined;
  const zoom = useMapZoom();
  // Read once per mount, not on each render, so a later change of the font size has no effect
  // until another route is chosen.
  const [textScale] = useState(readTextScale);
  const places = points.flatMap(({ id, name, locationGcj02: position }) =>
    position ? { id, name, position } : [],
  );
  // A report needs both a position and at least one photo or other medium to get a marker. Only
  // the first medium is used.
  const photos = intelligence.flatMap((item) => {
    const { id = '', content = '', locationGcj02: position, media = [] } = item.intelligence ?? {};
    const [photo] = media;
    return position && photo ? { item, id, url: photo.url, label: content, position } : [];
  });
  const people = model.peopleNearby.flatMap(({ pointGcj02 }) => pointGcj02 ?? []);
  // Depends on the zoom and on what else is drawn, so it is worked out on each render. The result
  // decides whether a point shows its name and also in which layer it lies.
  const named = choosePointNames(
    places,
    { photos: photos.map(({ position }) => position), people, label },
    zoom,
    textScale,
  );

  // Tapping the selected marker clears the selection, and tapping another one replaces it. The
  // kind is compared as well as the id, so a point and a report with equal ids aren't both
  // selected.
  const describe = (kind: RouteMarker['kind'], id: string) => {
    const isSelected = selected?.kind === kind && selected.id === id;
    return { isSelected, onTap: () => model.select(isSelected ? undefined : { kind, id }) };
  };

  const drawPoint = ({ id, name, position }: (typeof places)[number]) => {
    const state = describe('point', id);
    return (
      <MapMarker key={id} position={position} isRaised={state.isSelected}>
        <PointMarker name={name} hasName={named.has(id)} {...state} />
      </MapMarker>
    );
  };

  // Points with and without a name share one array with the label, so a point that gains or loses
  // its name while zooming keeps its key and is moved, not mounted anew.
  return (
    <>
      <MapTrack points={track} look={trackLook} />
      {/* Below the route's own markers: people often stand at the start. */}
      <PeopleNearby people={model.peopleNearby} />
      {/* Points without a name have a large touch area, so they lie below the names, also below the route's own. */}
      {[
        ...places.filter(({ id }) => !named.has(id)).map(drawPoint),
        label && (
          <MapMarker key="label" position={label}>
            <RouteLabel title={route.title} lengthMetres={route.lengthMetres} />
          </MapMarker>
        ),
        ...places.filter(({ id }) => named.has(id)).map(drawPoint),
      ]}
      {/* From north to south, so that the upper part of each stays free and can be tapped. */}
      {photos
        .toSorted((one, other) => other.position.latitude - one.position.latitude)
        .map(({ item, id, url, label, position }) => {
          // Only the page of the route shows a card for the selected marker.
          const state =
            model.mode === 'detail'
              ? describe('report', id)
              : { isSelected: undefined, onTap: () => openReplyIntelligence(route.id, item) };
          // In mode "list" isSelected is undefined, so no photo is raised, and a tap opens the
          // report instead of selecting it.
          return (
            // Below the position, since a point there has its name above.
            <MapMarker key={id} position={position} anchor="top" isRaised={state.isSelected}>
              <PhotoMarker photoUrl={url} label={label} {...state} />
            </MapMarker>
          );
        })}
      {end && (
        <MapMarker position={end} anchor="center">
          <TrackEnd kind="end" />
        </MapMarker>
      )}
      {start && (
        <MapMarker position={start} anchor="center">
          <TrackEnd kind="start" />
        </MapMarker>
      )}
    </>
  );
}

function PeopleNearby({ people }: { people: RouteMapModel['peopleNearby'] }) {
  const person = useCurrentLocation();
  // Leaves out people without a user or a position. Until the user's own location is known, the
  // others are still passed on, but without a nearness. The distance is turned into metres: 0.25
  // km becomes 250.
  const placed = people.flatMap(({ user, pointGcj02 }) => {
    if (!user || !pointGcj02) return [];
    return {
      id: user.id,
      name: user.nickname,
      avatarUrl: user.avatarUrl,
      position: pointGcj02,
      nearness: person && describeNearness(distanceKm(person, pointGcj02) * 1000),
    };
  });
  return <PeopleOnMap people={placed} />;
}

/**
 * Compares the root font size with the usual 16 px: "20px" gives 1.25.
 */
const readTextScale = () =>
  Number.parseFloat(getComputedStyle(document.documentElement).fontSize) / 16;

/**
 * Turns true once and then stays so, even if delayMs changes later. The cleanup stops the timer
 * when the component goes away before the time is over.
 */
function useDelay(delayMs: number): boolean {
  const [isOver, setIsOver] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setIsOver(true), delayMs);
    return () => clearTimeout(timer);
  }, [delayMs]);
  return isOver;
}
