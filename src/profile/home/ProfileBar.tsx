/*
 * Chooses the buttons of the profile's top bar from whose profile it is, where it is shown and
 * whether the account still exists. Everyone can share. The owner gets the settings, while others
 * get a sheet for sharing or reporting that reuses the same share action.
 */
import { Ellipsis, ScanLine, Settings, Share2 } from 'lucide-react';
import { openRoute } from '#/navigation/openRoute';
import { UserStatus, UserType } from '#/proto/gen/peltra/person_pb';
import type { GetProfileV2Response } from '#/proto/gen/peltra/profile_pb';
import { CoverAppBar } from '#/widgets/controls/CoverAppBar';
import { IconLabelButton } from '#/widgets/controls/IconLabelButton';
import { scanLoginRoute, settingsRoute } from '../routes';
import { showShareReportSheet } from '../shared/report/reportSheets';
import styles from './profileBar.module.css';
import { shareProfile } from './shareProfile';

interface ProfileBarProps {
  profile: GetProfileV2Response;
  isOwn: boolean;
  /**
   * As a tab, the bar has no back button, and a club account gets the scanner in the leading
   * place.
   */
  isTab: boolean;
  /**
   * Passed in by the page, which watches whether the photos are scrolled away.
   */
  isCollapsed: boolean;
}

/** Transparent above the photos, and a normal bar when they are scrolled away. */
export function ProfileBar({ profile, isOwn, isTab, isCollapsed }: ProfileBarProps) {
  // Without a base the name and id are empty, and the missing status doesn't count as deactivated.
  const { nickname = '', id = '', status, userType } = profile.base ?? {};
  // A deactivated account gets no actions at all, neither sharing nor reporting.
  const hasLeft = status === UserStatus.DEACTIVATED;
  const share = () => shareProfile(profile);
  // Compares for exactly `CLUB`, so other user types don't see the scanner, nor does a club that
  // opens its profile as a separate page.
  const canScan = isTab && userType === UserType.CLUB;
  return (
    <CoverAppBar
      isCollapsed={isCollapsed}
      hasBackButton={!isTab}
      leading={canScan ? <ScanButton /> : undefined}
      title={nickname}
      actions={
        !hasLeft && (
          <>
            <IconLabelButton icon={<Share2 size={22} />} name="分享" onClick={share} />
            {isOwn ? (
              <IconLabelButton
                icon={<Settings size={22} />}
                name="设置"
                onClick={() => openRoute(settingsRoute)}
              />
            ) : (
              <IconLabelButton
                icon={<Ellipsis size={22} />}
                name="分享或举报"
                onClick={() => showShareReportSheet({ userId: id }, share)}
              />
            )}
          </>
        )
      }
    />
  );
}

/** Opens the scanner for the log-in on the web pages for clubs. */
function ScanButton() {
  return (
    <IconLabelButton
      className={styles.scan}
      icon={<ScanLine size={22} />}
      name="扫一扫"
      onClick={() => openRoute(scanLoginRoute)}
    />
  );
}
