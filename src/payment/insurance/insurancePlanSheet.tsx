import { showAppBottomSheet } from '#/widgets/sheet/bottomSheet';
import { StateView } from '#/widgets/stateViews/StateView';

/** What the campaign's insurance covers. */
export const showInsurancePlanSheet = (_campaignId: string): Promise<unknown> =>
  showAppBottomSheet(<StateView title="保险方案还没有准备好" />, { title: '保险方案' });
