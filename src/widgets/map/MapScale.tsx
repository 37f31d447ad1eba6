import { useMapCamera } from './AppMapView';
import { chooseScale } from './chooseScale';
import styles from './map.module.css';

/** A scale bar in the corner of the surrounding map. */
export function MapScale() {
  const metres = useMapCamera((camera) => chooseScale(camera).metres) ?? 0;
  const pixels = useMapCamera((camera) => chooseScale(camera).pixels);
  return (
    <div className={styles.scale} style={{ width: pixels }}>
      {metres < 1000 ? `${metres}米` : `${metres / 1000}公里`}
    </div>
  );
}
