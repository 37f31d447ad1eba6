import type { ClubEdition } from '#/club/shared/clubEdition';
import { ClubStatus } from '#/proto/gen/peltra/club_pb';
import type { CampaignEditorMode } from '../draft/campaignDraft';

type Limits = NonNullable<ClubEdition['limits']>;

interface GateRule {
  /** After publishing, the setting is locked in published groups, or in the whole campaign. */
  lock?: 'publishedGroup' | 'publishedCampaign';
  /** A maximum that depends on the edition. */
  limit?: { name: 'groupLimit' | 'participantsLimit'; unit: string };
  /** The right that the edition must have. */
  flag?: {
    [Name in keyof Limits]-?: Limits[Name] extends boolean ? Name : never;
  }[keyof Limits];
  /** Shown to people who can't buy the edition. */
  refusal?: string;
}

const unavailable = '暂不可用';
const askBoss = '请联系主理人升级专业版';

const gateRules = {
  addGroup: { limit: { name: 'groupLimit', unit: '个分组' } },
  headcount: { limit: { name: 'participantsLimit', unit: '人' } },
  insurance: { lock: 'publishedGroup' },
  joinDeadline: { flag: 'setJoinDeadLine', refusal: unavailable },
  startJoinTime: { lock: 'publishedGroup', flag: 'setJoinStartTime', refusal: unavailable },
  allowOverbook: { lock: 'publishedGroup', flag: 'setOverbook', refusal: unavailable },
  onePerPerson: { lock: 'publishedGroup', flag: 'setJoinLimit', refusal: unavailable },
  joinLimit: { lock: 'publishedGroup', flag: 'setJoinMemberRangeLimit', refusal: askBoss },
  refundPolicy: { lock: 'publishedCampaign', flag: 'setRefundRule', refusal: askBoss },
  questionnaire: { lock: 'publishedCampaign', flag: 'setQuestionnaire', refusal: askBoss },
} as const satisfies Record<string, GateRule>;

export type GatedControl = keyof typeof gateRules;

/** "sell" means: show the offer of the professional edition. */
export type GateAnswer = 'open' | 'sell' | { refusal: string };

const open: GateAnswer = 'open';

export function isLocked(
  control: GatedControl,
  mode: CampaignEditorMode,
  { isNew } = { isNew: false },
): boolean {
  const { lock }: GateRule = gateRules[control];
  return mode === 'edit' && (lock === 'publishedCampaign' || (lock === 'publishedGroup' && !isNew));
}

/** `wanted` is the new count, for controls with a limit. */
export function checkGate(
  control: GatedControl,
  { isOnSale, isProfessional, isBoss, limits }: ClubEdition,
  wanted = 0,
): GateAnswer {
  const { limit, flag, refusal = '' }: GateRule = gateRules[control];
  if (limit) {
    const max = limits?.[limit.name] ?? 0;
    if (wanted <= max) return open;
    if (isOnSale && isBoss && !isProfessional) return 'sell';
    return { refusal: `发布活动最多支持${max}${limit.unit}` };
  }
  if (!flag || !isOnSale || limits?.[flag]) return open;
  if (!isBoss) return { refusal };
  // The professional edition is the largest: nothing is left to sell.
  return isProfessional ? { refusal: unavailable } : 'sell';
}

/** Checks the switch from the quick template to the professional one. */
export function checkProfessionalTemplate(
  { isOnSale, isProfessional, isBoss }: ClubEdition,
  clubStatus: ClubStatus,
): GateAnswer {
  if (clubStatus === ClubStatus.PRE_SET) return { refusal: '发布成功后，才可以使用专业版' };
  if (!isOnSale || isProfessional) return open;
  return isBoss ? 'sell' : { refusal: askBoss };
}
