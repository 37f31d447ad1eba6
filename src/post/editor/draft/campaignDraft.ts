import { generateUuid } from '#/platform/random/generateUuid';
import {
  CampaignJoinLimit,
  CampaignVisibility,
  InsurancePlanCode,
} from '#/proto/gen/peltra/campaign_pb';
import type { ClubStatus } from '#/proto/gen/peltra/club_pb';
import type { InsurancePlan } from '#/proto/gen/peltra/identity_pb';
import type { UploadedMedia } from '#/widgets/upload/MediaUploadListModel';
import type { RefundPolicyPreset, RefundTerms, StandardRefundPolicy } from './refundPolicies';

export type CampaignEditorMode = 'create' | 'edit';

/** `easily` has fixed sign-up rules, `professional` shows all settings. */
export type CampaignTemplateKind = 'easily' | 'professional';

/** The meeting point, in GCJ-02. */
export interface CampaignLocation {
  readonly name: string;
  readonly address: string;
  readonly latitude: number;
  readonly longitude: number;
}

export interface CampaignTimeRange {
  readonly start: Date;
  readonly end: Date;
}

/** The fields that all groups share. Pictures and videos are in the view model's `media`. */
export interface CampaignDraft {
  /** Empty until it is published. */
  readonly postId: string;
  readonly title: string;
  readonly content: string;
  readonly tagId?: number | undefined;
  /** More tags of a loaded campaign. They are dropped when the organiser chooses another tag. */
  readonly furtherTagIds: readonly number[];
  readonly location?: CampaignLocation | undefined;
  readonly start?: Date | undefined;
  readonly end?: Date | undefined;
  readonly visibility: CampaignVisibility;
  readonly questionnaireId?: string | undefined;
  readonly requireQuestionnaire: boolean;
  /** At most one of these two is set. */
  readonly refundPreset?: RefundPolicyPreset | undefined;
  readonly standardRefundPolicy?: StandardRefundPolicy | undefined;
}

/** A sign-up group. Immutable. */
export interface CampaignGroupDraft {
  readonly id: string;
  /** False for a published group. */
  readonly isNew: boolean;
  readonly name: string;
  readonly joinDeadline?: Date | undefined;
  /** The organiser's choice. `getGroupInsurance` returns the plan that applies. */
  readonly insurancePlanCode: InsurancePlanCode;
  readonly headcount: number;
  /** In fen. */
  readonly price?: number | undefined;
  readonly allowOverbook: boolean;
  readonly onePerPerson: boolean;
  /** Undefined if people can sign up at once. */
  readonly startJoinTime?: Date | undefined;
  readonly joinLimit: CampaignJoinLimit;
  readonly memberGroupIds: readonly string[];
  readonly requireInsurance: boolean;
  /** The refund rule of a loaded group. Cleared when the organiser chooses another one. */
  readonly refundTerms?: RefundTerms | undefined;
  /** Applies with `onePerPerson`: a published group may allow more than one ticket. */
  readonly ticketLimit: number;
  readonly forbidTransfer: boolean;
}

/** The whole state of the editor. Immutable. */
export interface CampaignEditorState {
  readonly mode: CampaignEditorMode;
  /** The club that publishes the campaign. */
  readonly clubId: string;
  readonly clubStatus: ClubStatus;
  readonly templateKind: CampaignTemplateKind;
  readonly draft: CampaignDraft;
  /** Never empty. */
  readonly groups: readonly CampaignGroupDraft[];
  /** As loaded. The current ones are in the view model's `media`. */
  readonly loadedMedia: readonly UploadedMedia[];
  /** The last request to publish or save, until its result is known. */
  readonly unanswered?: SentCampaign | undefined;
  /** In edit mode: the last version from the backend. Differences from it are the organiser's changes. */
  readonly published?: PublishedCampaign | undefined;
  /** Whether insurance is offered for this activity and time. */
  readonly insuranceCanApply: boolean;
  /** If `insuranceCanApply`, the first one is "no insurance". */
  readonly insurancePlans: readonly InsurancePlan[];
}

export type PublishedCampaign = Pick<CampaignEditorState, 'draft' | 'groups' | 'loadedMedia'>;

export interface SentCampaign extends PublishedCampaign {
  readonly sentAt: Date;
  /** The connection has broken, so the request doesn't arrive later. Unknown after a restart of the app. */
  readonly hasFailed?: boolean;
}

export const newCampaignDraft = (): CampaignDraft => ({
  postId: '',
  title: '',
  content: '',
  furtherTagIds: [],
  visibility: CampaignVisibility.ALL_USERS,
  requireQuestionnaire: false,
});

export const newCampaignGroup = (name: string): CampaignGroupDraft => ({
  id: generateUuid(),
  isNew: true,
  name,
  insurancePlanCode: InsurancePlanCode.UNSPECIFIED,
  headcount: 0,
  allowOverbook: true,
  onePerPerson: false,
  joinLimit: CampaignJoinLimit.ALL,
  memberGroupIds: [],
  requireInsurance: false,
  ticketLimit: 1,
  forbidTransfer: false,
});
