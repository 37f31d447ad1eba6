import { days } from './time.ts';

/** The pictures in a brand's posts and search results. */
export interface Skin {
  id: string;
  /** The scene of its pictures. */
  scene: string;
  /** The club that uses it in search results. */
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
