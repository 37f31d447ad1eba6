/*
 * Opens a sheet that celebrates a new club and answers true when its single button is pressed.
 */
import { useId } from 'react';
import { PillButton } from '#/widgets/controls/PillButton';
import { useAnswer } from '#/widgets/dialog/useAnswer';
import { pushSheet, Sheet } from '#/widgets/sheet/Sheet';
import coverUrl from './assets/cover.svg';
import styles from './clubFoundedSheet.module.css';

/** The result is true when the user wants to publish a campaign now. */
export const showClubFoundedSheet = () => pushSheet<boolean>(<ClubFoundedSheet />);

function ClubFoundedSheet() {
  const answer = useAnswer<boolean>();
  // Links the heading to the sheet as its title; useId keeps the id unique even if other
  // components on the page make ids too.
  const titleId = useId();
  return (
    <Sheet titleId={titleId}>
      <div className={styles.founded}>
        <img src={coverUrl} alt="" />
        <h2 id={titleId}>俱乐部开张啦</h2>
        <p>发布第一场活动，喊大家一起出门吧</p>
        <PillButton onClick={() => answer(true)}>发布活动</PillButton>
      </div>
    </Sheet>
  );
}
