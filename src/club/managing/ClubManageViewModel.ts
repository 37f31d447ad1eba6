import { peltraClient } from '#/data/clients';
import { userKeyValueCache } from '#/data/stores/keyValueCache';
import { wrapAsViewState } from '#/data/viewState';
import { getMerchantInfo } from '#/merchant/shared/merchantInfoCache';
import { isAccountOpen } from '#/merchant/shared/reviewedAccount';
import type { GetClubInfoResponse } from '#/proto/gen/peltra/club_pb';
import { showLoadingWhile } from '#/widgets/toast/toasts';
import { PagedListViewModel } from '#/widgets/viewModel/PagedListViewModel';
import { changeClub } from '../shared/changeClub';

const contactSeenKey = '_KeyClubContactHasShowed';

interface ManagingFacts {
  info: GetClubInfoResponse;
  /** Whether the user has a payment account; undefined if it couldn't be loaded. */
  isMerchant: boolean | undefined;
}

export class ClubManageViewModel extends PagedListViewModel<ManagingFacts> {
  /** True until the user has opened the contact page once. */
  isContactNew = false;
  private readonly cache = userKeyValueCache.box;

  constructor(private readonly clubId: string) {
    super();
  }

  /** Doesn't load here: the page calls `refresh` whenever it appears. */
  override onStart(): void {
    void this.readContactSeen();
  }

  readonly markContactSeen = (): void => {
    this.isContactNew = false;
    this.notify();
    void this.cache.putKeyValue(contactSeenKey, true);
  };

  /** The id of the club's account. Loads it if the page hasn't finished loading. */
  async findClubUserId(): Promise<string> {
    const facts = this.viewState.data ?? (await wrapAsViewState(this.load())).data;
    return facts?.info.profile?.id ?? '';
  }

  async changeJoinPermission(joinClubNeedVerify: boolean): Promise<void> {
    const change = changeClub(this.clubId, (options) =>
      peltraClient().callUpdateClubInfo({ joinClubNeedVerify }, options),
    );
    await showLoadingWhile('变更中...', change.then(this.refresh));
  }

  protected async load(): Promise<ManagingFacts> {
    const { clubId } = this;
    const [info, merchant] = await Promise.all([
      peltraClient().callGetClubInfo({ clubId }),
      getMerchantInfo(),
    ]);
    const isMerchant = merchant.state === 'success' ? isAccountOpen(merchant.data) : undefined;
    return { info, isMerchant };
  }

  private async readContactSeen(): Promise<void> {
    this.isContactNew = !(await this.cache.readKeyValueBool(contactSeenKey));
    this.notify();
  }
}
