import type { Light } from '../pictures/light.ts';
import type { Motif } from '../pictures/scene.ts';
import type { RouteCategoryId } from './routeLabels.ts';
import { hangzhouHikes } from './routesOfHangzhou.ts';
import { huzhouRoutes } from './routesOfHuzhou.ts';
import { cityWalks } from './routesThroughHangzhou.ts';

/** `motifs` names the pictures that show it. With "～" before its name, a path of its own kind begins. */
type StopPlan = [
  name: string,
  latitude: number,
  longitude: number,
  motifs: string,
  description?: string,
];

/** Replies are written as "甲：你好"; "乙@甲：你好" answers what the first one said last. */
type ReportPlan = [
  by: string,
  percentOfWay: number,
  content: string,
  motifs: string,
  ...replies: string[],
];

export interface RoutePlan {
  id: string;
  kind: RouteCategoryId;
  title: string;
  by: string;
  about: string;
  address: string;
  cover: Motif;
  /** The hour that people come for; its pictures show it. */
  light?: Light['name'];
  labels: string;
  ownLabels?: string;
  stops: StopPlan[];
  reports: ReportPlan[];
  /** How many people have put into the album. */
  photos?: number;
}

/** The ones that most people love stand first. */
export const routePlans: readonly RoutePlan[] = [...hangzhouHikes, ...cityWalks, ...huzhouRoutes];
