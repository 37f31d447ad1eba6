import type { Motif } from '../pictures/scene.ts';
import type { Theme } from './activities.ts';
import { hangzhouPlans } from './campaignsOfHangzhou.ts';
import { huzhouPlans } from './campaignsOfHuzhou.ts';
import type { meetingPoints } from './meetingPoints.ts';
import type { QuestionnaireName } from './questionnaires.ts';

export interface PostPlan {
  id: string;
  club: string;
  title: string;
  themes: Theme[];
  /** The scenes of the pictures, in the order of the day. The first one is the cover. At least three. */
  motifs: Motif[];
  place: keyof typeof meetingPoints;
  /** A weekday and a time. `week` and `weeks` count from the next such day; negative weeks are before it. */
  when?: ['mon' | 'tue' | 'wed' | 'thu' | 'fri' | 'sat' | 'sun', string];
  week?: number;
  /** One post for each of these weeks. */
  weeks?: number[];
  /** Hours from now, instead of `when`. */
  startsIn?: number;
  hours: number;
  /** Days from now until joining begins. */
  opensIn?: number;
  /** Hours between the deadline for joining and the start. */
  closesBefore?: number;
  isInsured?: boolean;
  /** People must name who is insured before they join. */
  isInsuranceRequired?: boolean;
  /** The questionnaire, and whether people must answer it before they join. */
  questionnaire?: QuestionnaireName;
  isQuestionnaireRequired?: boolean;
  /** The orders of the people with a well-known number. */
  visitors?: 'paid' | 'unpaid';
  groups: GroupPlan[];
  isPortrait?: boolean;
  skinId?: string;
  curatedIndex?: number;
  text: string[];
}

export interface GroupPlan {
  name?: string;
  /** In yuan. */
  price: number;
  places: number;
  /** The number of taken places. By default a random one. */
  taken?: number;
  waitingPlaces?: number;
  waiting?: number;
  /** Reasons of open refund requests, newest first. */
  refundsAsked?: string[];
  closesBefore?: number;
  /** Without `refundPercent`, the organiser decides about late refunds. */
  refund?: { hoursBefore: number; refundPercent?: number };
  isForMembers?: boolean;
  ticketLimit?: number;
}

export const postPlans: PostPlan[] = [...hangzhouPlans, ...huzhouPlans];
