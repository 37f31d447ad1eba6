/*
 * Shows the pets met during a workout as map markers while its track is replayed. Each marker
 * subscribes to the shared progress on its own and stays hidden until that progress reaches the
 * pet's share.
 */
import { useSyncExternalStore } from 'react';
import type { ValueReader } from '#/services/notifier';
import { MapMarker } from '#/widgets/map/AppMapView';
import type { MetPet } from '../track/listMetPets';
import styles from './metPets.module.css';

interface MetPetsProps {
  pets: readonly MetPet[];
  /** The progress of the replay, from 0 to 1. A pet appears when the track reaches it. */
  share: ValueReader<number>;
}

export const MetPets = ({ pets, share }: MetPetsProps) =>
  pets.map((pet) => <MetPetMarker key={pet.id} pet={pet} share={share} />);

function MetPetMarker({ pet, share }: { pet: MetPet; share: ValueReader<number> }) {
  // The snapshot is a boolean, so a marker renders again only when it flips, not at each step of
  // the replay.
  const isReached = useSyncExternalStore(share.subscribe, () => share.getValue() >= pet.share);
  if (!isReached) return null;
  return (
    <MapMarker position={pet.position}>
      <img className={styles.pet} src={pet.picture} alt={`遇到${pet.name}`} />
    </MapMarker>
  );
}
