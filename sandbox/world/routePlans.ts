import type { Light } from '../pictures/light.ts';
import type { Motif } from '../pictures/scene.ts';
import type { RouteCategoryId } from './routeLabels.ts';
import { hangzhouHikes } from './routesOfHangzhou.ts';
import { huzhouRoutes } from './routesOfHuzhou.ts';
import { cityWalks } from './routesThroughHangzhou.ts';

/** `motifs` are the scenes of its pictures. A "～" before the name starts a special part of the path. */
type StopPlan = [
  name: string,
  latitude: number,
  longitude: number,
  motifs: string,
  description?: string,
];

/** Replies have the form "甲：你好". "乙@甲：你好" answers the last reply of 甲. */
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
  /** The best time of day, which the pictures show. */
  light?: Light['name'];
  labels: string;
  ownLabels?: string;
  stops: StopPlan[];
  reports: ReportPlan[];
  /** The number of photos in the album. */
  photos?: number;
}

/** Most popular first. */
export const routePlans: readonly RoutePlan[] = [...hangzhouHikes, ...cityWalks, ...huzhouRoutes];
