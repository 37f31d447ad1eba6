import { useState } from 'react';
import type { Coordinates } from '#/platform/location/geoPoint';
import { MapMarker, useMapZoom } from '../AppMapView';
import { gatherPeople } from './gatherPeople';
import { OthersBesideOneself, PersonMarker } from './PersonMarker';

export interface PersonOnMap {
  id: string;
  name: string;
  avatarUrl: string | undefined;
  position: Coordinates;
  /** Left out while nobody knows where the phone is. */
  nearness?: string | undefined;
  /** Of somebody who is on their way. */
  speed?: string | undefined;
  /** Belongs to the person's own team. */
  isMate?: boolean;
}

interface PeopleOnMapProps {
  /** Those who matter most come first. */
  people: readonly PersonOnMap[];
  /** Where the map shows the person themself: whoever is so near stands behind them. */
  ownPosition?: Coordinates | undefined;
}

/** They stand in the map around them and move with their positions. */
export function PeopleOnMap({ people, ownPosition }: PeopleOnMapProps) {
  const zoom = useMapZoom();
  const [last] = useState<{ groups: Place[][] }>({ groups: [] });
  const own: Place[] = ownPosition ? [{ id: '', position: ownPosition }] : [];
  const groups = gatherPeople<Place>([...own, ...people], zoom, last.groups);
  last.groups = groups;
  return groups.map(([{ id, position, ...person }, ...others]) =>
    'name' in person ? (
      <MapMarker key={id} position={position} anchor="center" isMoving>
        <PersonMarker {...person} othersCount={others.length} />
      </MapMarker>
    ) : (
      others.length > 0 && (
        <MapMarker key={id} position={position} anchor="center" isRaised>
          <OthersBesideOneself count={others.length} />
        </MapMarker>
      )
    ),
  );
}

type Place = PersonOnMap | Pick<PersonOnMap, 'id' | 'position'>;
