/*
 * Puts a chosen number of moving people on a real map to show how the markers behave. A timer
 * advances one counter, and each render computes all positions afresh from it, so no position is
 * stored.
 */
import { useEffect, useState } from 'react';
import { GeoPoint } from '#/platform/location/geoPoint';
import { PageAppBar } from '#/widgets/controls/PageAppBar';
import { AppMapView } from '#/widgets/map/AppMapView';
import { PeopleOnMap } from '#/widgets/map/people/PeopleOnMap';
import { useMapViewController } from '#/widgets/map/useMap';
import styles from './gallery.module.css';
import { pictures } from './samples';

export const widgets = ['PeopleOnMap'];

const centre = new GeoPoint(30.2625, 120.1655);

/** Each person walks on a circle of their own, at two metres per second. */
function placeAt(person: number, second: number) {
  // Measured in degrees. The square root spreads people evenly over the area: the fourth walks at
  // 0.0024, twice as far out as the first.
  const reach = 0.0012 * Math.sqrt(person);
  // Dividing by reach keeps the walking speed equal on small and large circles.
  const angle = person * 2.4 + (second * 0.00002) / reach;
  return new GeoPoint(
    centre.latitude + reach * Math.sin(angle),
    centre.longitude + reach * Math.cos(angle) * 1.15,
  );
}

/** People who move once a second. Their number is in the address: `?people=200`. */
export default function PeopleOnMapPage() {
  // Without the parameter the count is 12; an empty value gives 0, since only null falls through.
  const count = Number(new URLSearchParams(window.location.search).get('people') ?? 12);
  const controller = useMapViewController({ target: centre, zoom: 15 });
  const [second, setSecond] = useState(0);
  useEffect(() => {
    const timer = setInterval(() => setSecond((last) => last + 1), 1000);
    return () => clearInterval(timer);
  }, []);
  // Passing index + 1 keeps reach above zero, as placeAt divides by it.
  const people = Array.from({ length: count }, (_, index) => ({
    id: String(index),
    name: index % 5 ? `山友${index}` : '名字很长的一位山友',
    avatarUrl: index % 3 ? pictures.face : '',
    position: placeAt(index + 1, second),
    nearness: `${index * 10}m`,
    speed: '4km/h',
    isMate: index < 3,
  }));
  return (
    <main className={styles.behind}>
      <PageAppBar title="peopleOnMap" />
      <AppMapView controller={controller}>
        <PeopleOnMap people={people} ownPosition={centre} />
      </AppMapView>
    </main>
  );
}
