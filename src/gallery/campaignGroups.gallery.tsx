/*
 * Shows the groups part of the campaign editor with sample data. Importing the module registers
 * stub services, `SampleEditor` replaces the loading of the real view model with a fixed state,
 * and `Sample` renders the real widgets on that model. Each example names only the fields in which
 * it differs from `written`.
 */
import { create } from '@bufbuild/protobuf';
import { newSuccessViewState } from '#/data/viewState';
import {
  type CampaignEditorState,
  newCampaignDraft,
  newCampaignGroup,
} from '#/post/editor/draft/campaignDraft';
import { EditorViewModel } from '#/post/editor/EditorViewModel';
import { GroupsEditor } from '#/post/editor/groups/GroupsEditor';
import { RefundPolicyRow } from '#/post/editor/groups/RefundPolicyRow';
import { CampaignJoinLimit, InsurancePlanCode } from '#/proto/gen/peltra/campaign_pb';
import { ClubStatus } from '#/proto/gen/peltra/club_pb';
import { InsurancePlanSchema } from '#/proto/gen/peltra/identity_pb';
import { GetStatusResponseSchema } from '#/proto/gen/subscription_pb';
import { FeatureControlService } from '#/services/featureControl';
import { registerService } from '#/services/locator';
import { UserStateService } from '#/services/userState';
import { FormSection } from '#/widgets/row/FormSection';
import { usePageViewModel } from '#/widgets/viewModel/hooks';
import { ViewModelHost } from '#/widgets/viewModel/ViewModelHost';

/**
 * The sample data keeps within these numbers: `written` has two groups, with headcounts of 30 and
 * 50.
 */
const postLimitation = {
  groupLimit: 3,
  participantsLimit: 50,
  setJoinMemberRangeLimit: true,
  setJoinDeadLine: true,
  setJoinStartTime: true,
  setRefundRule: true,
  setOverbook: true,
};
const subscription = create(GetStatusResponseSchema, { tier: { limitation: { postLimitation } } });
const isClubSubscriptionFeatureEnabled = async () => true;
// Runs on import, so the stub is there before an example renders. The cast hides that it has a
// single method: if a widget comes to call another one, add it here.
registerService(FeatureControlService, {
  isClubSubscriptionFeatureEnabled,
} as FeatureControlService);
registerService(UserStateService, {
  currentClubId: '',
  // Each call gets the same message, so the examples share one set of limits.
  getClubSubscriptionStatus: async () => subscription,
  refreshStaffClubs: async () => newSuccessViewState([]),
} as unknown as UserStateService);

const { WITH_OUT, LOW_202304, HIGH_202304 } = InsurancePlanCode;
/**
 * All plans have the same two prices and differ only in code, title and amount.
 */
const plan = (insurancePlanCode: InsurancePlanCode, title: string, insuranceAmount: string) =>
  create(InsurancePlanSchema, {
    insurancePlanCode,
    title,
    insuranceAmount,
    price: '3',
    originalPrice: '5',
  });

/**
 * Also used alone in the first example. `written` spreads it into a new object, so the headcount
 * and price set there don't show up in that example.
 */
const group = newCampaignGroup('第一组');
/**
 * 72 × 3,600,000 ms is three days after the import. A fixed date would sooner or later lie in the
 * past.
 */
const start = new Date(Date.now() + 72 * 3_600_000);
/**
 * The second group covers the awkward cases: a name too long for one line, a price of 0 and a
 * restricted `joinLimit`. The draft ends one hour after its start.
 */
const written: CampaignEditorState = {
  mode: 'create',
  clubId: '',
  loadedMedia: [],
  clubStatus: ClubStatus.ACTIVE,
  templateKind: 'professional',
  draft: { ...newCampaignDraft(), start, end: new Date(start.getTime() + 3_600_000) },
  groups: [
    { ...group, headcount: 30, price: 69_950, joinDeadline: start },
    {
      ...newCampaignGroup('亲子大帐（两大一小），名字长得一行写不下了'),
      headcount: 50,
      price: 0,
      startJoinTime: new Date(),
      joinLimit: CampaignJoinLimit.CLUB_MEMBER_GROUPS,
      onePerPerson: true,
    },
  ],
  insuranceCanApply: true,
  insurancePlans: [
    plan(WITH_OUT, '无保障', '自行承担风险'),
    plan(LOW_202304, '基础保障', '10万保额'),
    plan(HIGH_202304, '升级保障', '50万保额'),
  ],
};

/**
 * Overrides nothing but `load`, so the widgets otherwise work with the behaviour of the real
 * editor.
 */
class SampleEditor extends EditorViewModel {
  constructor(private readonly sample: Partial<CampaignEditorState>) {
    super({});
  }

  protected override async load(): Promise<CampaignEditorState> {
    // A shallow merge: `groups` in a sample replaces the whole list of `written` and isn't
    // combined with it.
    return { ...written, ...this.sample };
  }
}

/**
 * The props are themselves fields of the editor's state, so an example sets them as attributes.
 */
function Sample(sample: Partial<CampaignEditorState>) {
  const model = usePageViewModel(() => new SampleEditor(sample));
  return (
    <ViewModelHost model={model}>
      {({ templateKind }) => (
        <>
          {templateKind === 'professional' && (
            <FormSection>
              <RefundPolicyRow model={model} />
            </FormSection>
          )}
          <GroupsEditor model={model} />
        </>
      )}
    </ViewModelHost>
  );
}

/**
 * The first example isn't 'professional', so it has no `RefundPolicyRow`. The last one sets
 * `isNew` to false on copies, which leaves the groups of `written` unchanged for the example
 * before it.
 */
export const examples = {
  'GroupsEditor, as it begins': (
    <Sample templateKind="easily" groups={[group]} insuranceCanApply={false} />
  ),
  'GroupsEditor, professional': <Sample />,
  'GroupsEditor of a published campaign': (
    <Sample mode="edit" groups={written.groups.map((one) => ({ ...one, isNew: false }))} />
  ),
};
