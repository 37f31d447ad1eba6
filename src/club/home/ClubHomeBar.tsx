/*
 * Builds the app bar of a club page with a share button and, for clubs of others, a button for
 * sharing or reporting. Both use the same share function, and the remaining props go unchanged to
 * CoverAppBar.
 */
import { Ellipsis, Share2 } from 'lucide-react';
import { showShareReportSheet } from '#/profile/shared/report/reportSheets';
import type { GetClubInfoResponse } from '#/proto/gen/peltra/club_pb';
import { CoverAppBar } from '#/widgets/controls/CoverAppBar';
import { IconLabelButton } from '#/widgets/controls/IconLabelButton';
import { isOwnClub } from './ClubInfoModel';
import { shareClub } from './shareClub';

interface ClubHomeBarProps {
  club: GetClubInfoResponse;
  isCollapsed: boolean;
  fades?: boolean;
}

export function ClubHomeBar({ club, ...bar }: ClubHomeBarProps) {
  const { clubId, profile } = club;
  const share = () => shareClub(club);
  // The sheet gets share as its second argument, so sharing from there does the same as the share
  // button. The report names the club by its id and the founder by the profile id, or by an empty
  // id when the profile is missing.
  const report = () =>
    showShareReportSheet(
      { userId: profile?.id ?? '', subject: { case: 'clubId', value: clubId } },
      share,
    );
  return (
    <CoverAppBar
      {...bar}
      title={profile?.nickname ?? ''}
      actions={
        <>
          <IconLabelButton icon={<Share2 size={22} />} name="分享" onClick={share} />
          {!isOwnClub(club) && (
            <IconLabelButton icon={<Ellipsis size={22} />} name="分享或举报" onClick={report} />
          )}
        </>
      }
    />
  );
}
