/*
 * Shows the distance label for one fixed place, given in degrees.
 */
import { DistanceLabel } from '#/widgets/location/DistanceLabel';

const westLake = { latitude: 30.2425, longitude: 120.1487 };

export const examples = {
  'DistanceLabel: with the distance once the position may be known': (
    <DistanceLabel place={westLake} text="西湖断桥" />
  ),
};
