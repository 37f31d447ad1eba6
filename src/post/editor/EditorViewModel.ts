import { openClubHomePage } from '#/club/routes';
import { peltraClient } from '#/data/clients';
import { AppException, isRefusal } from '#/data/errors';
import { LoadOrder } from '#/data/LoadOrder';
import { onceOnlyTimeoutMs, type RpcCallOptions } from '#/data/postRpc';
import { setCurrentClubHeader } from '#/data/requestContext';
import { userKeyValueCache } from '#/data/stores/keyValueCache';
import { areValuesEqual } from '#/data/valueEquality';
import { newSuccessViewState } from '#/data/viewState';
import { registerAppLifecycleObserver } from '#/navigation/appLifecycle';
import { navigation } from '#/navigation/navigator';
import { buildRouteLocation } from '#/navigation/routeDef';
import type { InsurancePlanCode } from '#/proto/gen/peltra/campaign_pb';
import { ClubStatus } from '#/proto/gen/peltra/club_pb';
import { tellChange } from '#/services/changes';
import { getService } from '#/services/locator';
import { UserStateService } from '#/services/userState';
import { askInConfirmDialog, showConfirmDialog } from '#/widgets/dialog/confirmDialog';
import { tellStillSending } from '#/widgets/dialog/useUnsavedGuard';
import {
  showLoadingWhile,
  showTextToast,
  showToastWithOptions,
  showWaitForResult,
} from '#/widgets/toast/toasts';
import { MediaUploadListModel, type UploadedMedia } from '#/widgets/upload/MediaUploadListModel';
import { PagedListViewModel } from '#/widgets/viewModel/PagedListViewModel';
import { type CreatePostPageArgs, postDetailRoute } from '../routes';
import type {
  CampaignDraft,
  CampaignEditorState,
  CampaignGroupDraft,
  CampaignTemplateKind,
  CampaignTimeRange,
  PublishedCampaign,
  SentCampaign,
} from './draft/campaignDraft';
import { catchUp, nameConflicts, nameDeletedGroups } from './draft/carryOver';
import {
  addGroup,
  chooseRefund,
  describeRefund,
  dropsJoinRules,
  findMissing,
  hasEarlyDeadline,
  moveDeadlines,
} from './draft/draftRules';
import { awaitSentCampaign } from './draft/findSentCampaign';
import { endsInsurance, loadInsuranceOffer, paysForInsurance } from './draft/insurance';
import { DraftKeeper } from './draft/keptDrafts';
import { findCurrentClub, loadEditorState, loadTemplate } from './draft/loadEditorState';
import { findUnreachableGroup } from './draft/memberGroups';
import { changesFixedFields, isSameEvent, toEdit, toNewCampaign } from './draft/publishedDraft';
import { type CampaignSource, loadCampaignSource } from './draft/readCampaign';
import type { RefundChoice } from './draft/refundPolicies';
import { buildCreateRequest, buildUpdateRequest } from './draft/requests';

export type { RefundChoice };

/** The other fields have their own actions. */
export type DraftChanges = Partial<
  Pick<
    CampaignDraft,
    'title' | 'content' | 'location' | 'visibility' | 'questionnaireId' | 'requireQuestionnaire'
  >
>;

/** Pass `undefined` to clear a field. */
export type GroupChanges = Partial<
  Omit<CampaignGroupDraft, 'id' | 'isNew' | 'insurancePlanCode' | 'requireInsurance'>
>;

export interface InsuranceChoice {
  insurancePlanCode: InsurancePlanCode;
  requireInsurance: boolean;
}

const firstCreateKey = 'first_time_create_post';
const guidanceShownKey = 'club_guidance_showed';

/**
 * The campaign in the editor. Calls must name its club (`{ clubId }`), since the user may switch to another club
 * meanwhile.
 */
export class EditorViewModel extends PagedListViewModel<CampaignEditorState> {
  /** The pictures and videos. Replaced after a load and after a template. Its changes also notify this model. */
  media = new MediaUploadListModel('post');
  isPublishing = false;
  /** How often publishing has failed, or must be confirmed by another tap. */
  refusalCount = 0;
  private keeper?: DraftKeeper;
  /** The draft that the organiser has called a correction, so that another try doesn't ask again. */
  private correction?: CampaignDraft | undefined;
  private readonly insuranceLoads = this.track(new LoadOrder());
  private insurance?: Promise<void>;

  constructor(private readonly args: CreatePostPageArgs) {
    super();
  }

  override onStart(): void {
    super.onStart();
    // The phone may close the page while a file picker or another app is open.
    this.track(registerAppLifecycleObserver({ onAppPaused: () => this.keeper?.keepNow() }));
  }

  override dispose(): void {
    this.keeper?.keepNow();
    super.dispose();
    this.media.dispose();
  }

  /** Empty until the draft is loaded. */
  get clubId(): string {
    return this.viewState.data?.clubId ?? '';
  }

  /** Empty until the draft is loaded. */
  get draftName(): string {
    return this.keeper?.editor ?? '';
  }

  /** Throws before the draft is loaded. */
  get state(): CampaignEditorState {
    const { data } = this.viewState;
    if (!data) throw new Error('the draft is not loaded yet');
    return data;
  }

  /** The state with the current pictures and videos. */
  private get written(): CampaignEditorState {
    const loadedMedia = this.media.entries.map(({ item, objectId }) => ({ item, objectId }));
    return { ...this.state, loadedMedia };
  }

  /** The message about the first missing field. Undefined if the campaign can be published. */
  get missing(): string | undefined {
    return findMissing(this.state, this.media.entries);
  }

  /** The text in the row of the refund policy. Empty if none is chosen. */
  get refundText(): string {
    return describeRefund(this.state);
  }

  protected async load(): Promise<CampaignEditorState> {
    const { postId = '', action } = this.args;
    const clubId = postId ? '' : await findCurrentClub(this.args.clubStatus);
    const editor = postId ? `${action === 'edit' ? 'edit' : 'copy'} ${postId}` : `new ${clubId}`;
    this.keeper ??= new DraftKeeper(userKeyValueCache.box, editor, () => this.written);
    const kept = await this.keeper.read();
    const state = await loadEditorState(this.args, clubId, kept);
    if (!kept) return state;
    const conflicts = state.published ? nameConflicts(kept, state.published) : [];
    const deleted = state.published ? nameDeletedGroups(kept, state.published) : [];
    const notes = [tellAbout(conflicts, '期间被别人改过'), tellAbout(deleted, '期间被别人删除')];
    showLongToast(['已恢复上次没发完的内容', ...notes.flat()].join('，'));
    // With the older version, saving finds the conflict again and asks: this note is easily missed.
    return conflicts.length > 0 ? { ...state, published: kept.published } : state;
  }

  override setViewStateSuccess(state: CampaignEditorState): void {
    super.setViewStateSuccess(state);
    this.showMedia(state.loadedMedia);
    this.refreshInsurance();
  }

  private showMedia(known: readonly UploadedMedia[]): void {
    this.media.dispose();
    const media = new MediaUploadListModel('post', known);
    media.subscribe(() => this.noteChange());
    for (const entry of media.entries) if (!entry.objectId) void media.uploadMediaEntry(entry);
    this.media = media;
  }

  /** Copies an earlier campaign without its times. Keeps the current input if that fails. */
  async applyTemplate(postId: string): Promise<void> {
    await this.startLoad(async () => {
      const isFirst = (await userKeyValueCache.box.readKeyValueBool(firstCreateKey)) ?? true;
      const template = await loadTemplate(postId, this.state);
      // The first time, organisers must choose the refund policy themselves.
      return { ...this.state, ...template, ...(isFirst && chooseRefund(template)) };
    });
    this.noteChange();
  }

  changeDraft(changes: DraftChanges): void {
    this.changeState({ draft: { ...this.state.draft, ...changes } });
  }

  setTag(tagId: number): void {
    if (tagId === this.state.draft.tagId) return;
    this.changeState({ draft: { ...this.state.draft, tagId, furtherTagIds: [] } });
    this.refreshInsurance();
  }

  setTime({ start, end }: CampaignTimeRange): void {
    const { draft, groups } = this.state;
    this.changeState({
      draft: { ...draft, start, end },
      groups: moveDeadlines(groups, draft.start, start, new Date()),
    });
    this.refreshInsurance();
  }

  setTemplateKind(templateKind: CampaignTemplateKind): void {
    this.changeState({ templateKind });
  }

  setRefund(choice: RefundChoice): void {
    this.changeState(chooseRefund(this.state, choice));
  }

  addGroup(): void {
    this.changeState({ groups: addGroup(this.state) });
  }

  changeGroup(id: string, changes: GroupChanges): void {
    this.replaceGroup(id, changes);
  }

  setGroupInsurance(id: string, choice: InsuranceChoice): void {
    this.replaceGroup(id, choice);
  }

  private replaceGroup(id: string, changes: Partial<CampaignGroupDraft>): void {
    const { groups } = this.state;
    this.changeState({
      groups: groups.map((group) => (group.id === id ? { ...group, ...changes } : group)),
    });
  }

  /** Keeps the last group. */
  removeGroup(id: string): void {
    const groups = this.state.groups.filter((group) => group.id !== id);
    if (groups.length > 0) this.changeState({ groups });
  }

  private changeState(changes: Partial<CampaignEditorState>): void {
    this.viewState = newSuccessViewState({ ...this.state, ...changes });
    this.noteChange();
  }

  private noteChange(): void {
    this.notify();
    this.keeper?.keepSoon();
  }

  private refreshInsurance(): void {
    this.insurance = this.loadInsurance();
    this.insurance.catch((error) => console.debug('insurance plans not loaded:', error));
  }

  private async loadInsurance(): Promise<void> {
    const isNewest = this.insuranceLoads.begin();
    const offer = await loadInsuranceOffer(this.state);
    if (!offer || !isNewest()) return;
    this.viewState = newSuccessViewState({ ...this.state, ...offer });
    this.notify();
  }

  /** Retries a failed load, so that a campaign isn't published without its insurance. */
  private async awaitInsurance(): Promise<void> {
    await this.insurance?.catch(() => this.loadInsurance());
  }

  /** Validates, asks for confirmations, sends the campaign once, and opens its page. */
  readonly publish = async (): Promise<void> => {
    if (this.isPublishing) return;
    const { missing } = this;
    if (missing) return showTextToast(missing);
    this.setPublishing(true);
    try {
      await this.settleMode();
      await showLoadingWhile('确认中...', this.awaitInsurance());
      for (const [isDoubtful, message] of doubts) {
        if (!isDoubtful(this.state)) continue;
        if (!(await confirmBeforePublishing(message))) return this.setPublishing(false);
        // Another tab may have published the draft meanwhile.
        if (this.state.mode === 'create') await this.settleMode();
      }
      const isEdit = this.state.mode === 'edit';
      const postId = await showLoadingWhile(
        isEdit ? '编辑活动...' : '创建中...',
        isEdit ? this.updatePost() : this.createCampaign(),
      );
      tellChange('campaign', postId);
      // `isPublishing` stays true, so that the closing page ignores taps.
      await this.finish(postId);
    } catch (error) {
      showLongToast(error instanceof AppException ? error.message : '未知错误');
      tellChange('campaign', this.state.draft.postId);
      this.refusalCount++;
      this.setPublishing(false);
    }
  };

  private setPublishing(isPublishing: boolean): void {
    this.isPublishing = isPublishing;
    this.notify();
  }

  /**
   * An unanswered request may have published the draft. Then the draft becomes an edit of that campaign, unless the
   * organiser has written another one over it.
   */
  private async settleMode(): Promise<void> {
    const { mode, clubId, draft, groups, published, unanswered } = this.state;
    if (this.args.action === 'edit') return;
    if (mode === 'edit') {
      if (!(await this.confirmCorrection([published, unanswered]))) await this.startNewCampaign();
      return;
    }
    const readSent = async () => this.keeper?.findSent();
    if (!(await readSent())) return;
    const found = await showLoadingWhile(
      '确认中...',
      awaitSentCampaign(clubId, readSent, () => showWaitForResult('发布')),
    );
    if (!found) return;
    const isCorrection = await this.confirmCorrection([found.sent], found.isDoubtful);
    if (!isCorrection) return this.startNewCampaign();
    // If this fails, the next tap must still find what the organiser has changed.
    const source = await showLoadingWhile('确认中...', loadCampaignSource(found.postId));
    this.changeState(toEdit(this.state, found));
    this.takeOver(source);
    if (changesFixedFields({ draft, groups }, found.sent)) {
      throw new AppException('活动已经发布，退款政策、问卷、保险和报名限制不能再修改');
    }
  }

  /** Whether the draft is the campaign of one of these versions. Asks if only the organiser knows. */
  private async confirmCorrection(
    versions: readonly (PublishedCampaign | undefined)[],
    isDoubtful = false,
  ): Promise<boolean> {
    const { draft } = this.state;
    const known = versions.flatMap((version) => version?.draft ?? []);
    const certain = isDoubtful ? [] : known;
    if ([this.correction, ...certain].some((one) => one && isSameEvent(one, draft))) return true;
    const answer = await askInConfirmDialog('上次的活动已经发布', {
      message: `要修改“${known[0]?.title}”，还是另外发布一个活动？`,
      cancelText: '另外发布',
      confirmText: '修改',
    });
    if (!answer) throw new AppException('这次的内容还没有发布');
    this.correction = answer === 'right' ? draft : undefined;
    return answer === 'right';
  }

  private async startNewCampaign(): Promise<void> {
    this.changeState(toNewCampaign(this.state));
    await this.keeper?.noteSent(undefined);
  }

  private async createCampaign(): Promise<string> {
    const cache = userKeyValueCache.box;
    await this.checkMemberGroups();
    const request = buildCreateRequest(this.state, this.listObjectIds());
    try {
      const { campaignBaseInfo } = await this.sendNoted((options) =>
        peltraClient().callCreateCampaignV2(request, options),
      );
      return campaignBaseInfo?.postId ?? '';
    } finally {
      await cache.putKeyValue(firstCreateKey, false);
    }
  }

  private async updatePost(): Promise<string> {
    await this.readAgain();
    await this.checkMemberGroups();
    await this.awaitInsurance();
    const request = buildUpdateRequest(this.state, this.listObjectIds());
    const { postId } = await this.sendNoted((options) =>
      peltraClient().callUpdatePost(request, options),
    );
    return postId;
  }

  /**
   * Loads the campaign again and keeps only the changes that were made here: other people, or a request with a lost
   * answer, may have changed it.
   */
  private async readAgain(): Promise<void> {
    this.takeOver(await loadCampaignSource(this.state.draft.postId));
  }

  private takeOver(source: CampaignSource): void {
    const { campaign, joined, conflicts, deleted } = catchUp(this.written, source, new Date());
    this.changeState(campaign);
    const objectIds = campaign.loadedMedia.map(({ objectId }) => objectId);
    if (!areValuesEqual(objectIds, this.listObjectIds())) this.showMedia(campaign.loadedMedia);
    this.refreshInsurance();
    const obstacles = [
      tellAbout(joined, '已有人报名，不能删除'),
      tellAbout(conflicts, '刚被别人改过，再点一次就以你的为准'),
      tellAbout(deleted, '刚被别人删除，再点一次就保存其他内容'),
    ].flat();
    if (obstacles.length > 0) throw new AppException(obstacles.join('；'));
  }

  private async checkMemberGroups(): Promise<void> {
    const unreachable = await findUnreachableGroup(this.state);
    if (!unreachable) return;
    this.changeGroup(unreachable.id, { memberGroupIds: [] });
    throw new AppException(`${unreachable.name}报名范围里的分组已被删除，请重新选择`);
  }

  private listObjectIds(): string[] {
    return this.media.entries.map(({ objectId }) => objectId);
  }

  /** Stores the request until its answer arrives, so that a restarted app can find out whether it has succeeded. */
  private async sendNoted<Answer>(
    send: (options: RpcCallOptions) => Promise<Answer>,
  ): Promise<Answer> {
    const { clubId, draft, groups, loadedMedia } = this.written;
    const sent = { draft, groups, loadedMedia, sentAt: new Date() };
    await this.noteSent(sent);
    try {
      return await send({ clubId, timeoutMs: onceOnlyTimeoutMs });
    } catch (error) {
      await this.noteSent(isRefusal(error) ? undefined : { ...sent, hasFailed: true });
      throw error;
    }
  }

  private async noteSent(unanswered: SentCampaign | undefined): Promise<void> {
    this.changeState({ unanswered });
    await this.keeper?.keepNow();
    if (this.state.mode === 'create') await this.keeper?.noteSent(unanswered);
  }

  private async finish(postId: string): Promise<void> {
    const { clubStatus, clubId } = this.state;
    const cache = userKeyValueCache.box;
    await this.keeper?.discard();
    const needsGuidance =
      this.args.action !== 'edit' &&
      clubStatus === ClubStatus.PRE_SET &&
      !(await cache.readKeyValueBool(guidanceShownKey));
    if (needsGuidance) {
      void openClubHomePage(clubId, { scene: 'showClubGuidance', postID: postId, replace: true });
      await cache.putKeyValue(guidanceShownKey, true);
    } else {
      await navigation.goLocation(buildRouteLocation(postDetailRoute, { postId, campaignId: '' }));
    }
  }

  /** Asks first. Resolves with true if the page was closed. */
  readonly leave = async (): Promise<boolean> => {
    if (this.isPublishing) {
      tellStillSending();
      return false;
    }
    const answer = await askInConfirmDialog('没发完就走了?', {
      message: this.state.unanswered ? '上次的提交没有收到结果，可能已经成功' : '',
      cancelText: '离开',
      confirmText: '继续',
    });
    if (answer !== 'left') return false;
    await this.keeper?.discard();
    this.leavePresetClub();
    await navigation.popOrGoHome();
    return true;
  };

  /** Without a campaign the club isn't founded, and the user acts for no club again. */
  private leavePresetClub(): void {
    const { clubStatus, clubId } = this.state;
    const userState = getService(UserStateService);
    if (clubStatus !== ClubStatus.PRE_SET || userState.currentClubId !== clubId) return;
    setCurrentClubHeader(userState, undefined, { force: true });
  }
}

/** Gives people time to read it: the next tap may replace what others have changed. */
const showLongToast = (text: string) =>
  showToastWithOptions({ text, duration: 1500 + text.length * 120 });

/** Says the same about all these names. Empty without a name. */
const tellAbout = (names: readonly string[], news: string): string[] =>
  names.length > 0 ? [`${names.join('、')}${news}`] : [];

/** Settings that may be a mistake, with the question for the organiser before publishing. */
const doubts: readonly [(state: CampaignEditorState) => boolean, string][] = [
  [hasEarlyDeadline, '报名截止时间过早，请确认是否填写正确'],
  [dropsJoinRules, '快捷模式没有报名范围、定时报名、限购和问卷，所有人都能直接报名'],
  [paysForInsurance, '报名费低于保险价格，不足的部分将由你承担'],
  [endsInsurance, '这个时间或标签不能投保，已报名的人也会失去保障'],
];

async function confirmBeforePublishing(message: string): Promise<boolean> {
  const answer = await showConfirmDialog('发布前确认', { message, cancelText: '去检查' });
  return answer === 'right';
}
