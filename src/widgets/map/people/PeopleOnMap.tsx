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
  /** The distance as text. Undefined while the user's position isn't known. */
  nearness?: string | undefined;
  /** The speed as text, for people who are moving. */
  speed?: string | undefined;
  /** True for members of the user's team. */
  isMate?: boolean;
}

interface PeopleOnMapProps {
  /** The most important ones first: a marker that stands for several people shows the first of them. */
  people: readonly PersonOnMap[];
  /** The user's position. People next to it are merged into a count beside the user's marker. */
  ownPosition?: Coordinates | undefined;
}

/** Draws people on the surrounding map and merges markers that overlap. */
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
