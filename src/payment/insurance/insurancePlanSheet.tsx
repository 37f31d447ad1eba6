/*
 * Shows a sheet of tabs: first the picture of the campaign's insurance plan, then the insurer's
 * clauses. The view model loads the plan from the backend, and `ViewModelHost` renders `PlanTabs`
 * with it. Only then does `useClauses` fetch the clauses, a static JSON list, so tabs are added
 * when it arrives. If that fails, a toast says so and the picture stays.
 */
import { useEffect, useState } from 'react';
import { peltraClient } from '#/data/clients';
import {
  type GetInsurancePlanOfCampaignResponse,
  InsurancePlatform,
} from '#/proto/gen/peltra/identity_pb';
import { AppShellService } from '#/services/appShell';
import { getService } from '#/services/locator';
import { TextTabBar } from '#/widgets/controls/TextTabBar';
import { AppImage } from '#/widgets/image/AppImage';
import { showAppBottomSheet } from '#/widgets/sheet/bottomSheet';
import { showTextToast } from '#/widgets/toast/toasts';
import { usePageViewModel } from '#/widgets/viewModel/hooks';
import { PagedListViewModel } from '#/widgets/viewModel/PagedListViewModel';
import { ViewModelHost } from '#/widgets/viewModel/ViewModelHost';
import styles from './insurancePlan.module.css';
import { type PlanEntry, readPlanEntries } from './planEntries';

/** Shows the insurance plan of the campaign and the insurer's clauses. */
export const showInsurancePlanSheet = (campaignId: string): Promise<unknown> =>
  showAppBottomSheet(<InsurancePlanSheet campaignId={campaignId} />, { title: '保险方案' });

class InsurancePlanViewModel extends PagedListViewModel<GetInsurancePlanOfCampaignResponse> {
  constructor(private readonly campaignId: string) {
    super();
  }

  protected load() {
    const { campaignId } = this;
    return peltraClient().callGetInsurancePlanOfCampaign({ campaignId });
  }
}

function InsurancePlanSheet({ campaignId }: { campaignId: string }) {
  const model = usePageViewModel(() => new InsurancePlanViewModel(campaignId));
  return (
    <div className={styles.plan}>
      <ViewModelHost model={model}>{(plan) => <PlanTabs plan={plan} />}</ViewModelHost>
    </div>
  );
}

function PlanTabs({ plan }: { plan: GetInsurancePlanOfCampaignResponse }) {
  const [selectedIndex, select] = useState(0);
  const picture: PlanEntry = { title: '保险方案', type: 'image', url: plan.picUrl20240427 };
  // The picture has index 0 before and after the clauses arrive, so a late list doesn't change
  // what the selected tab shows.
  const entries = [picture, ...useClauses(plan.insurancePlatform)];
  // An index without an entry falls back to the picture, as `EntryView` can't render `undefined`.
  const entry = entries[selectedIndex] ?? picture;
  return (
    <>
      <TextTabBar
        className={styles.tabs}
        items={entries.map(({ title }) => ({ name: title }))}
        selectedIndex={selectedIndex}
        onSelect={select}
      />
      <div key={selectedIndex} className={styles.content} role="tabpanel">
        <EntryView entry={entry} />
      </div>
    </>
  );
}

/** Loaded separately, so that the plan's picture doesn't wait for another server. */
function useClauses(platform: InsurancePlatform): PlanEntry[] {
  const [clauses, setClauses] = useState<PlanEntry[]>([]);
  useEffect(() => {
    // Other platforms fetch nothing, so a plan of theirs has the picture as its only tab.
    if (platform !== InsurancePlatform.ZHONGAN) return;
    // The second callback gets each failure of the chain: no connection, an error status, broken
    // JSON, or JSON that isn't a list.
    loadClauses().then(setClauses, () => showTextToast('保险条款没有加载出来'));
  }, [platform]);
  return clauses;
}

async function loadClauses(): Promise<PlanEntry[]> {
  const url = getService(AppShellService).addressOf('/static/insurance/zhongan.json');
  const response = await fetch(url);
  // `fetch` also resolves for a status such as 404. Without this check, an error page would be
  // read as the list.
  if (!response.ok) throw new Error(`The clauses answered ${response.status}`);
  return readPlanEntries(await response.json(), url);
}

function EntryView({ entry }: { entry: PlanEntry }) {
  if (entry.type === 'image') {
    return <AppImage className={styles.picture} fit="contain" src={entry.url} alt={entry.title} />;
  }
  // Without images, both remaining types have `content`: the words of a text, or the absolute
  // address of a link.
  const { title, type, content } = entry;
  if (type === 'text') return <p className={styles.text}>{content}</p>;
  return (
    <button
      type="button"
      className={styles.link}
      onClick={() => getService(AppShellService).openWebPage(title, content)}
    >
      {`点击${title}查看协议内容`}
    </button>
  );
}
