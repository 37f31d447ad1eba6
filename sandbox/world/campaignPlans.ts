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
  /** What the pictures show, in the order of the day: at least the first three, the cover first. */
  motifs: Motif[];
  place: keyof typeof meetingPoints;
  /** The next such day; `week` and `weeks` count the weeks after it, negative ones before it. */
  when?: ['mon' | 'tue' | 'wed' | 'thu' | 'fri' | 'sat' | 'sun', string];
  week?: number;
  /** One post for each of these weeks. */
  weeks?: number[];
  /** Hours from now, in place of a weekday. */
  startsIn?: number;
  hours: number;
  /** Days from now until joining begins. */
  opensIn?: number;
  /** Hours between the last moment to join and the start. */
  closesBefore?: number;
  isInsured?: boolean;
  /** Nobody signs up without naming who is insured. */
  isInsuranceRequired?: boolean;
  /** What the organiser asks, and whether it must be answered before signing up. */
  questionnaire?: QuestionnaireName;
  isQuestionnaireRequired?: boolean;
  /** What the people with a well-known number have done about it. */
  visitors?: 'paid' | 'unpaid';
  groups: GroupPlan[];
  /** The cover is higher than it is wide. */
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
  /** How many of them are taken; some when left out. */
  taken?: number;
  waitingPlaces?: number;
  waiting?: number;
  /** Why some of them want their money back, the latest first. */
  refundsAsked?: string[];
  closesBefore?: number;
  /** Without a percentage the organiser decides about late refunds. */
  refund?: { hoursBefore: number; refundPercent?: number };
  isForMembers?: boolean;
  ticketLimit?: number;
}

export const postPlans: PostPlan[] = [...hangzhouPlans, ...huzhouPlans];
