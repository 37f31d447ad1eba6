/*
 * Shows the management menu for the club that the user currently manages. `ManagedClubHost`
 * supplies the club, and the menu creates a view model for its id, which provides the join
 * permission and the merchant status. Rows that need neither are usable before that data arrives.
 * Some rows depend on the user's role in the club, and the pages they open get the club's id and
 * name from here where they need them.
 */
import { openChooseIdentityPage, openOperateStatsPage } from '#/merchant/routes';
import { useEveryAppearance } from '#/navigation/pageHooks';
import { ClubStuffRole } from '#/proto/gen/club_stuff_role_pb';
import type { StuffClub } from '#/proto/gen/peltra/club_stuff_pb';
import { getService } from '#/services/locator';
import { UserStateService } from '#/services/userState';
import { Page } from '#/widgets/controls/Page';
import { FormRow } from '#/widgets/row/FormRow';
import { FormSection } from '#/widgets/row/FormSection';
import { Skeleton, SkeletonText } from '#/widgets/stateViews/Skeleton';
import { usePageViewModel, useValue } from '#/widgets/viewModel/hooks';
import {
  openClubBlocklist,
  openClubCoaches,
  openClubContactEditInfoPage,
  openClubEditInfoPage,
  openClubManagers,
  openClubMembers,
  openClubMomentsManage,
  openSwitchManagedClub,
} from '../routes';
import { ClubManageViewModel } from './ClubManageViewModel';
import { describeJoinPermission, showJoinPermissionSheet } from './joinPermissionSheet';
import { ManagedClubHost } from './ManagedClubHost';
import styles from './managing.module.css';

/** The management menu of the current club. */
export default function ClubManagePage() {
  // Read separately from the host below, because the title is also shown while there is no club
  // yet. It then falls back to a general one.
  const club = useValue(getService(UserStateService).currentClub);
  return (
    <Page title={club ? `管理·${club.name}` : '俱乐部管理'}>
      <ManagedClubHost loading={<MenuSkeleton />}>
        {(managed) => <ClubMenu key={managed.clubId} club={managed} />}
      </ManagedClubHost>
    </Page>
  );
}

/**
 * Rendered with the club's id as its key. A switch to another club therefore builds a new menu and
 * view model, and no data of the previous club is left in the rows.
 */
function ClubMenu({ club }: { club: StuffClub }) {
  const model = usePageViewModel(() => new ClubManageViewModel(club.clubId));
  // Also covers the return from a page opened here, which may have changed what the rows show.
  useEveryAppearance(model.refresh);
  const { state, data } = model.viewState;
  // Both are undefined until data is there, so `isMerchant` has three cases: true, false and not
  // known.
  const { info, isMerchant } = data ?? {};
  // Decides on two rows below, the one for adding managers and the one for earnings.
  const isBoss = club.role === ClubStuffRole.BOSS;
  // Enough for the coaches, the blocklist and the moments. The pages for members and managers get
  // the logo as well.
  const names = { clubID: club.clubId, clubName: club.name };
  const args = { ...names, clubLogo: club.avatarUrl };

  // Marks the contact entry as seen before the page opens, so the mark doesn't depend on how the
  // visit ends.
  async function openContacts() {
    model.markContactSeen();
    await openClubContactEditInfoPage();
  }

  async function editJoinPermission(needsReview: boolean) {
    const choice = await showJoinPermissionSheet(needsReview);
    // Compares with undefined, since a choice of false has to be saved too. Only a sheet left
    // without a choice changes nothing.
    if (choice !== undefined) await model.changeJoinPermission(choice);
  }

  // The permission row waits while `info` is missing and disappears after a failed load, as there
  // is no setting to start from. The earnings row offers activation only when `isMerchant` is
  // exactly false. While it is undefined, the row shows neither offer nor hint, and a tap opens
  // the statistics.
  return (
    <div className={styles.sections}>
      <FormSection title="基础设置">
        <FormRow title="俱乐部基础信息" onClick={openClubEditInfoPage} />
        {state !== 'failed' && (
          <FormRow
            title="成员加入权限"
            hint={info && describeJoinPermission(info.joinClubNeedVerify)}
            onClick={() => editJoinPermission(info?.joinClubNeedVerify ?? false)}
            isWaiting={!info}
          />
        )}
        <FormRow
          title="俱乐部联系方式"
          hint="维护微信号/手机号"
          badge={model.isContactNew ? 'new' : undefined}
          onClick={openContacts}
        />
      </FormSection>
      <FormSection title="成员管理">
        <FormRow
          title="成员管理"
          hint="支持成员分组管理"
          onClick={async () =>
            openClubMembers({ ...args, clubUserID: await model.findClubUserId() })
          }
        />
        {isBoss && <FormRow title="添加管理员" onClick={() => openClubManagers(args)} />}
        <FormRow title="教练管理" onClick={() => openClubCoaches(names)} />
        <FormRow title="黑名单" onClick={() => openClubBlocklist(names)} />
      </FormSection>
      <FormSection title="经营管理">
        {isBoss && (
          <FormRow
            title="我赚到的"
            value={isMerchant === false && <span className={styles.offer}>点击开通</span>}
            hint={isMerchant ? '查看明细' : undefined}
            onClick={() =>
              isMerchant === false ? openChooseIdentityPage() : openOperateStatsPage(club.clubId)
            }
          />
        )}
        <FormRow title="俱乐部瞬间" onClick={() => openClubMomentsManage(names)} />
      </FormSection>
      <FormSection>
        <FormRow title="切换俱乐部" hint={club.name} onClick={openSwitchManagedClub} />
      </FormSection>
    </div>
  );
}

/**
 * Has 3, 4 and 2 rows, like the titled sections of the loaded menu for a boss. The numbers also
 * serve as keys, so they must differ from each other.
 */
function MenuSkeleton() {
  return (
    <Skeleton className={styles.sections}>
      {[3, 4, 2].map((rows) => (
        <FormSection key={rows} title={<SkeletonText width={64} />}>
          {Array.from({ length: rows }, (_, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: all are alike
            <FormRow key={index} title={<SkeletonText width={96} />} />
          ))}
        </FormSection>
      ))}
    </Skeleton>
  );
}
