/*
 * Carries out the taps on the group rows. Most actions pass a gate, ask for a value in a sheet and
 * then change the group in the model by its id. A dismissed sheet or a closed gate leaves the
 * model as it was.
 */
import { wrapAsViewState } from '#/data/viewState';
import { listCampaignDetails } from '#/post/shared/campaignQueries';
import { showDateTimePickerSheet } from '#/widgets/sheet/dateTimePickerSheet';
import { showNumericKeypadSheet } from '#/widgets/sheet/numericKeypadSheet';
import { showTextInputSheet } from '#/widgets/sheet/textInputSheet';
import { awaitViewStateWithToast } from '#/widgets/toast/awaitViewStateWithToast';
import { showTextToast } from '#/widgets/toast/toasts';
import type { CampaignGroupDraft } from '../draft/campaignDraft';
import type { EditorViewModel } from '../EditorViewModel';
import { passGate } from './passGate';

export async function addGroup(model: EditorViewModel): Promise<void> {
  // The gate wants the count after adding: with three groups it checks 4.
  const wanted = model.state.groups.length + 1;
  if (await passGate(model, 'addGroup', { wanted })) model.addGroup();
}

export async function renameGroup(
  model: EditorViewModel,
  { id, name: initialValue }: CampaignGroupDraft,
): Promise<void> {
  const name = await showTextInputSheet('设置分组名称', { initialValue, maxLength: 20 });
  // An empty name is ignored too, so a name can be replaced here but not cleared.
  if (name) model.changeGroup(id, { name });
}

/** Checks first that nobody has signed up: the backend would refuse the whole edit. */
export async function removeGroup(
  model: EditorViewModel,
  { id, isNew }: CampaignGroupDraft,
): Promise<void> {
  // A group added in this edit isn't published yet, so there are no sign-ups to ask for.
  if (isNew) return model.removeGroup(id);
  const answer = wrapAsViewState(listCampaignDetails({ campaignId: id }));
  await awaitViewStateWithToast(answer, ({ details }) => {
    const group = details.find(({ campaignInfo }) => campaignInfo?.id === id);
    if (group?.participateCount) showTextToast('已有人报名，不能删除');
    else model.removeGroup(id);
  });
}

export async function enterHeadcount(
  model: EditorViewModel,
  { id, headcount: known }: CampaignGroupDraft,
): Promise<void> {
  const headcount = await showNumericKeypadSheet('设置活动人数', {
    hint: '每组多少人',
    initialValue: known || undefined,
    // The gate runs on the number just entered, as part of saving it in the keypad, because the
    // limit depends on that number.
    save: (wanted) => passGate(model, 'headcount', { wanted }),
  });
  // Skips 0 as well as a dismissed keypad, since 0 means not chosen.
  if (headcount) model.changeGroup(id, { headcount });
}

export async function enterPrice(
  model: EditorViewModel,
  { id, price }: CampaignGroupDraft,
): Promise<void> {
  const yuan = await showNumericKeypadSheet('每人多少钱', {
    hint: '0.00',
    hasDecimals: true,
    initialValue: price === undefined ? undefined : price / 100,
  });
  // The model keeps hundredths. Rounding is needed because 19.99 * 100 gives 1998.9999999999998,
  // which must become 1999. A price of 0 is accepted, hence the check for `undefined`.
  if (yuan !== undefined) model.changeGroup(id, { price: Math.round(yuan * 100) });
}

export async function chooseJoinDeadline(
  model: EditorViewModel,
  { id, joinDeadline: known }: CampaignGroupDraft,
): Promise<void> {
  if (!(await passGate(model, 'joinDeadline'))) return;
  const { start, end } = model.state.draft;
  if (!start || !end) return showTextToast('请先选择活动时间');
  const now = new Date();
  // Once the start has passed, `min` falls back to it, so the range never begins after its end.
  const joinDeadline = await showDateTimePickerSheet('dateAndTime', '设置报名截止时间', {
    min: now < start ? now : start,
    max: start,
    initialValue: known ?? start,
    confirmText: '确定',
  });
  if (joinDeadline) model.changeGroup(id, { joinDeadline });
}

export async function toggleRule(
  model: EditorViewModel,
  group: CampaignGroupDraft,
  rule: 'allowOverbook' | 'onePerPerson',
): Promise<void> {
  if (await passGate(model, rule, { group })) model.changeGroup(group.id, { [rule]: !group[rule] });
}
