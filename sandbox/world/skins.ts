import { days } from './time.ts';

/** The pictures with which a brand dresses its posts and its place in the search results. */
export interface Skin {
  id: string;
  /** What its pictures show. */
  scene: string;
  /** The club that wears it in the search results. */
  clubId: string;
  startsAt: number;
  endsAt: number;
}

export function createSkins(now: number): Skin[] {
  const period = { startsAt: now - days(30), endsAt: now + days(90) };
  return [
    { id: 'skin-camping', scene: 'camping-sunset', clubId: 'c107', ...period },
    { id: 'skin-water', scene: 'paddle-morning', clubId: 'c103', ...period },
  ];
}
