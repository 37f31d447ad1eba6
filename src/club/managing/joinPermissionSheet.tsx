/*
 * Asks in a bottom sheet whether people may join a club at once or only after a manual check, and
 * resolves with the chosen boolean. The same wording function labels the rows and is exported for
 * use elsewhere.
 */
import { useAnswer } from '#/widgets/dialog/useAnswer';
import { ChoiceRow } from '#/widgets/row/ChoiceRow';
import { showAppBottomSheet } from '#/widgets/sheet/bottomSheet';

const title = '成员加入权限';

export const describeJoinPermission = (needsReview: boolean) =>
  needsReview ? '加入时需手动审核' : '无需审核自动加入';

/** Resolves with true if the club wants to review applications. */
export const showJoinPermissionSheet = (needsReview: boolean) =>
  showAppBottomSheet<boolean>(<JoinPermissions needsReview={needsReview} />, { title });

/**
 * The row that equals the present setting is marked as chosen. Tapping it answers too, so a caller
 * can receive the value it passed in.
 */
function JoinPermissions({ needsReview }: { needsReview: boolean }) {
  const answer = useAnswer<boolean>();
  return (
    <div role="radiogroup" aria-label={title}>
      {[false, true].map((choice) => (
        <ChoiceRow
          key={String(choice)}
          isChosen={choice === needsReview}
          onChoose={() => answer(choice)}
        >
          {describeJoinPermission(choice)}
        </ChoiceRow>
      ))}
    </div>
  );
}
