/*
 * Shows the name and size of one downloaded city map, and leaves the deletion to the parent.
 */
import type { KeptCity } from '#/platform/map/keptCities';
import { PillButton } from '#/widgets/controls/PillButton';
import { isAmount, noValue } from '#/widgets/format/numbers';
import styles from './cityMaps.module.css';

interface CityMapRowProps {
  city: KeptCity;
  onDelete: () => unknown;
}

export function CityMapRow({ city, onDelete }: CityMapRowProps) {
  return (
    <li className={styles.city}>
      <div>
        <h2>{city.cityName}</h2>
        <p>{formatMapSize(city.size)}</p>
      </div>
      <PillButton size="small" onClick={onDelete}>
        删除
      </PillButton>
    </li>
  );
}

/**
 * Divides by 2 ** 20, so 5242880 bytes become "5.00 MB". A size that isAmount rejects is shown as
 * noValue.
 */
const formatMapSize = (bytes: number) =>
  isAmount(bytes) ? `${(bytes / 2 ** 20).toFixed(2)} MB` : noValue;
