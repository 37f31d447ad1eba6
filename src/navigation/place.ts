import { navigation } from './navigator';

const readPlace = () => navigation.getPages().at(-1)?.state.location;

/** Returns a function that tells whether the user is still on the same page, for an action that opens another one late. */
export function rememberPlace(): () => boolean {
  const place = readPlace();
  return () => readPlace() === place;
}
