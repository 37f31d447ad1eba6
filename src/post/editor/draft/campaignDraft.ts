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

/** Quick, with fixed rules for signing up, or professional, with all settings. */
export type CampaignTemplateKind = 'easily' | 'professional';

/** Where people meet, in GCJ-02. */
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

/** What all groups of a campaign share. Its pictures and videos are in the view model's `media`. */
export interface CampaignDraft {
  /** Empty until it is published. */
  readonly postId: string;
  readonly title: string;
  readonly content: string;
  readonly tagId?: number | undefined;
  /** Further ones that a campaign came with: they go when another tag is chosen. */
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

/** One group to sign up for. It is replaced when it changes. */
export interface CampaignGroupDraft {
  readonly id: string;
  /** False for a group that people can sign up for already. */
  readonly isNew: boolean;
  readonly name: string;
  readonly joinDeadline?: Date | undefined;
  /** What was chosen; `getGroupInsurance` tells what counts. */
  readonly insurancePlanCode: InsurancePlanCode;
  readonly headcount: number;
  /** In fen. */
  readonly price?: number | undefined;
  readonly allowOverbook: boolean;
  readonly onePerPerson: boolean;
  /** None: people can sign up at once. */
  readonly startJoinTime?: Date | undefined;
  readonly joinLimit: CampaignJoinLimit;
  readonly memberGroupIds: readonly string[];
  readonly requireInsurance: boolean;
  /** The rule that a published group came with. It stays until the organiser chooses another one. */
  readonly refundTerms?: RefundTerms | undefined;
  /** For `onePerPerson`: a published group may allow more than one ticket. */
  readonly ticketLimit: number;
  readonly forbidTransfer: boolean;
}

/** All that the editor holds. Every change makes a new one. */
export interface CampaignEditorState {
  readonly mode: CampaignEditorMode;
  /** The one that the campaign is for. */
  readonly clubId: string;
  readonly clubStatus: ClubStatus;
  readonly templateKind: CampaignTemplateKind;
  readonly draft: CampaignDraft;
  /** Never empty. */
  readonly groups: readonly CampaignGroupDraft[];
  /** As it was loaded: the view model's `media` has what became of it. */
  readonly loadedMedia: readonly UploadedMedia[];
  /** The last try to publish or to save, while nobody knows whether it arrived. */
  readonly unanswered?: SentCampaign | undefined;
  /** While editing: the campaign as it was last read. What differs from it was changed here. */
  readonly published?: PublishedCampaign | undefined;
  /** Whether the activity can be insured at its time. */
  readonly insuranceCanApply: boolean;
  /** With the choice to go without one at the head. */
  readonly insurancePlans: readonly InsurancePlan[];
}

export type PublishedCampaign = Pick<CampaignEditorState, 'draft' | 'groups' | 'loadedMedia'>;

export interface SentCampaign extends PublishedCampaign {
  readonly sentAt: Date;
}

/** Unlike any other, also among those that the backend gives. */
export const newDraftId = (): string =>
  crypto.getRandomValues(new Uint32Array(4)).reduce((id, part) => `${id}-${part}`, 'new');

export const newCampaignDraft = (): CampaignDraft => ({
  postId: '',
  title: '',
  content: '',
  furtherTagIds: [],
  visibility: CampaignVisibility.ALL_USERS,
  requireQuestionnaire: false,
});

export const newCampaignGroup = (name: string): CampaignGroupDraft => ({
  id: newDraftId(),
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
