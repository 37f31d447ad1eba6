/*
 * Opens a bottom sheet with the club chooser in pick mode. The chooser's `onChosen` is the sheet's
 * own `answer` function, which carries the picked club out as a `StuffClub`.
 */
import type { StuffClub } from '#/proto/gen/peltra/club_stuff_pb';
import { useAnswer } from '#/widgets/dialog/useAnswer';
import { showAppBottomSheet } from '#/widgets/sheet/bottomSheet';
import { ManagedClubChooser } from './ManagedClubChooser';

export const showPublishClubChooser = () =>
  showAppBottomSheet<StuffClub>(<PublishClubChooserSheet />, {
    title: '选择发活动的俱乐部',
    height: 378,
  });

function PublishClubChooserSheet() {
  const answer = useAnswer<StuffClub>();
  return <ManagedClubChooser pickMode onChosen={answer} />;
}
