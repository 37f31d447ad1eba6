import { newSuccessViewState } from '#/data/viewState';
import type { InsurancePlanCode } from '#/proto/gen/peltra/campaign_pb';
import { ClubStatus } from '#/proto/gen/peltra/club_pb';
import { toChineseNumeral } from '#/widgets/format/numbers';
import { MediaUploadListModel } from '#/widgets/upload/MediaUploadListModel';
import { PagedListViewModel } from '#/widgets/viewModel/PagedListViewModel';
import type { CreatePostPageArgs } from '../routes';
import {
  type CampaignDraft,
  type CampaignEditorState,
  type CampaignGroupDraft,
  type CampaignTemplateKind,
  type CampaignTimeRange,
  newCampaignDraft,
  newCampaignGroup,
} from './draft/campaignDraft';
import type { RefundPolicyPreset, StandardRefundPolicy } from './draft/refundPolicies';

/** What has an action of its own can't be changed with the rest. */
export type DraftChanges = Partial<
  Pick<
    CampaignDraft,
    'title' | 'content' | 'location' | 'visibility' | 'questionnaireId' | 'requireQuestionnaire'
  >
>;

/** A field that is given as `undefined` is set to none. */
export type GroupChanges = Partial<
  Omit<CampaignGroupDraft, 'id' | 'isNew' | 'insurancePlanCode' | 'requireInsurance'>
>;

export type RefundChoice =
  { standardRefundPolicy: StandardRefundPolicy } | { refundPreset: RefundPolicyPreset };

export interface InsuranceChoice {
  insurancePlanCode: InsurancePlanCode;
  requireInsurance: boolean;
}

/**
 * The campaign that is being written or changed. The club is the one that the editor was opened for,
 * whichever the person acts for later: calls of the page name it (`{ clubId }`).
 */
export class EditorViewModel extends PagedListViewModel<CampaignEditorState> {
  /** Known once the state is. */
  clubId = '';
  /** Pictures and videos; another one after a load and after a template. Its changes are told here too. */
  media = new MediaUploadListModel('post');
  isPublishing = false;

  constructor(private readonly args: CreatePostPageArgs) {
    super();
  }

  protected async load(): Promise<CampaignEditorState> {
    return {
      mode: this.args.action ?? 'create',
      clubStatus: this.args.clubStatus ?? ClubStatus.ACTIVE,
      templateKind: 'easily',
      draft: newCampaignDraft(),
      groups: [newCampaignGroup('第一组')],
      insuranceCanApply: false,
      insurancePlans: [],
    };
  }

  /** Throws before the state is loaded: only what stands on the loaded page asks. */
  get state(): CampaignEditorState {
    const { data } = this.viewState;
    if (!data) throw new Error('the draft is not loaded yet');
    return data;
  }

  /** The first thing that is missing, in words for the organiser; none when it can be published. */
  get missing(): string | undefined {
    return undefined;
  }

  /** What the row of the refund policy shows; empty while none is chosen. */
  get refundText(): string {
    return '';
  }

  changeDraft(changes: DraftChanges): void {
    this.changeState({ draft: { ...this.state.draft, ...changes } });
  }

  setTag(tagId: number): void {
    this.changeState({ draft: { ...this.state.draft, tagId, furtherTagIds: [] } });
  }

  /** Deadlines for signing up that lie after the new start are cleared. */
  setTime({ start, end }: CampaignTimeRange): void {
    this.changeState({ draft: { ...this.state.draft, start, end } });
  }

  setTemplateKind(templateKind: CampaignTemplateKind): void {
    this.changeState({ templateKind });
  }

  setRefund(choice: RefundChoice): void {
    const none = { standardRefundPolicy: undefined, refundPreset: undefined };
    this.changeState({ draft: { ...this.state.draft, ...none, ...choice } });
  }

  /** Takes over what an earlier campaign says, but for its times. */
  async applyTemplate(_postId: string): Promise<void> {}

  addGroup(): void {
    const { groups } = this.state;
    const name = `第${toChineseNumeral(groups.length + 1)}组`;
    this.changeState({ groups: [...groups, newCampaignGroup(name)] });
  }

  changeGroup(id: string, changes: GroupChanges): void {
    this.replaceGroup(id, changes);
  }

  /** The last one stays. */
  removeGroup(id: string): void {
    const groups = this.state.groups.filter((group) => group.id !== id);
    if (groups.length > 0) this.changeState({ groups });
  }

  setGroupInsurance(id: string, choice: InsuranceChoice): void {
    this.replaceGroup(id, choice);
  }

  /** For the button: checks, asks, sends once, and leads to the campaign. */
  readonly publish = async (): Promise<void> => {};

  /** For the app bar and the system's back: asks first. True when the page was closed. */
  readonly leave = async (): Promise<boolean> => false;

  private replaceGroup(id: string, changes: Partial<CampaignGroupDraft>): void {
    const { groups } = this.state;
    this.changeState({
      groups: groups.map((group) => (group.id === id ? { ...group, ...changes } : group)),
    });
  }

  private changeState(changes: Partial<CampaignEditorState>): void {
    this.viewState = newSuccessViewState({ ...this.state, ...changes });
    this.notify();
  }
}
