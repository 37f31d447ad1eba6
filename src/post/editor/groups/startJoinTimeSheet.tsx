/*
 * Lets the organiser set when sign-up for a group opens, or leave it without such a time.
 * chooseStartJoinTime asks the gate, shows the sheet and stores the answer in the group. The sheet
 * keeps two separate states, the time on the wheels and whether it is used, so the row above today
 * can switch the time off without losing it.
 */
import { useCallback, useState } from 'react';
import { AppButton } from '#/widgets/controls/AppButton';
import { useAnswer } from '#/widgets/dialog/useAnswer';
import { buildDateColumns, clampDate } from '#/widgets/input/dateColumns';
import { WheelColumn } from '#/widgets/input/WheelColumn';
import { Wheels } from '#/widgets/input/Wheels';
import { pushSheet } from '#/widgets/sheet/Sheet';
import { ValueSheet } from '#/widgets/sheet/ValueSheet';
import type { CampaignGroupDraft } from '../draft/campaignDraft';
import type { EditorViewModel } from '../EditorViewModel';
import styles from './groups.module.css';
import { passGate } from './passGate';

export const noStartJoinTime = '不使用定时报名';

/** An object, so that "no time" differs from a closed sheet. */
interface StartJoinTimeChoice {
  startJoinTime: Date | undefined;
}

export async function chooseStartJoinTime(
  model: EditorViewModel,
  group: CampaignGroupDraft,
): Promise<void> {
  if (!(await passGate(model, 'startJoinTime', { group }))) return;
  const choice = await pushSheet<StartJoinTimeChoice>(
    <StartJoinTimeSheet initialTime={group.startJoinTime} />,
  );
  if (choice) model.changeGroup(group.id, choice);
}

const rowHeight = 40;

function StartJoinTimeSheet({ initialTime }: { initialTime: Date | undefined }) {
  const answer = useAnswer<StartJoinTimeChoice>();
  // Kept for the life of the sheet, so that the first day doesn't move if midnight passes while it
  // is open. setHours returns a number, hence the outer Date.
  const [today] = useState(() => new Date(new Date().setHours(0, 0, 0, 0)));
  const [isUsed, setIsUsed] = useState(initialTime !== undefined);
  const [time, setTime] = useState(() => clampDate(initialTime ?? today, { min: today }));
  // The day column is taken out because it alone gets an extra row.
  const [day, ...clock] = buildDateColumns('dateAndTime', time, { min: today });
  // If the first day is 0, the extra row below gets the value -1.
  const [firstDay, labelDay] = [day?.first ?? 0, day?.label];
  /** The row above today means "no opening time". */
  const noDay = firstDay - 1;
  // Stays the same function until noDay or labelDay changes, rather than being a new one on each
  // render.
  const label = useCallback(
    (value: number) => (value === noDay ? noStartJoinTime : (labelDay?.(value) ?? '')),
    [noDay, labelDay],
  );

  function turnDay(turned: number) {
    setIsUsed(turned !== noDay);
    // The extra row has no date behind it, so turnTo is not called for it. The time keeps its last
    // day for when the user turns back.
    if (turned !== noDay && day) setTime(day.turnTo(turned));
  }

  // Turning the clock changes the time but not isUsed, so with the extra row chosen the answer
  // stays undefined whatever the clock shows.
  const confirm = () => answer({ startJoinTime: isUsed ? time : undefined });
  return (
    <ValueSheet
      title="定时报名"
      next={
        <AppButton kind="primary" onClick={confirm}>
          确定
        </AppButton>
      }
    >
      <div className={styles.wheels} data-unused={!isUsed || undefined}>
        <Wheels rowHeight={rowHeight}>
          {day && (
            <WheelColumn
              {...day}
              first={noDay}
              value={isUsed ? day.value : noDay}
              label={label}
              rowHeight={rowHeight}
              onChange={turnDay}
            />
          )}
          {clock.map(({ turnTo, ...column }) => (
            <WheelColumn
              key={column.name}
              {...column}
              rowHeight={rowHeight}
              onChange={(turned) => setTime(turnTo(turned))}
            />
          ))}
        </Wheels>
      </div>
    </ValueSheet>
  );
}
