/*
 * Shows the sign-up settings of one group: three rows for deadline, audience and opening time,
 * then two checkboxes. Values come from `group`, while locks depend on the editor's mode and on
 * whether the group is new. Each tap goes to an action or a sheet with the model and the group,
 * and nothing is stored here.
 */
import { ClubStatus } from '#/proto/gen/peltra/club_pb';
import { FormRow } from '#/widgets/row/FormRow';
import { FormSection } from '#/widgets/row/FormSection';
import { formatPickerDateTime } from '../../shared/campaignTimes';
import type { GroupProps } from './BasicRows';
import { CheckCard } from './CheckCard';
import { type GatedControl, isLocked } from './gates';
import { chooseJoinDeadline, toggleRule } from './groupActions';
import styles from './groups.module.css';
import { chooseJoinLimit, joinLimitTexts } from './joinLimitSheet';
import { lockedText } from './passGate';
import { chooseStartJoinTime, noStartJoinTime } from './startJoinTimeSheet';

/** Settings for who can sign up, and when. Only in the professional template. */
export function SignUpRows({ model, group }: GroupProps) {
  // The deadline row gets no `lockedReason`, since its gate rule has no lock: it can still be
  // moved after publishing.
  const { mode, clubStatus } = model.state;
  const { joinDeadline, startJoinTime, joinLimit } = group;
  // Rows take the reason as text, and `undefined` leaves them unlocked. The cards below take a
  // boolean instead, so they call `isLocked` themselves.
  const findLock = (control: GatedControl) =>
    isLocked(control, mode, group) ? lockedText : undefined;
  return (
    <>
      <FormSection hasLines>
        <FormRow
          title="报名截止时间"
          value={joinDeadline && <TimeText time={joinDeadline} />}
          hint="请选择"
          onClick={() => chooseJoinDeadline(model, group)}
        />
        <FormRow
          title="报名范围"
          value={joinLimitTexts[joinLimit]}
          hint="请选择"
          lockedReason={findLock('joinLimit')}
          // A club that isn't founded yet has no members to choose.
          {...(clubStatus !== ClubStatus.PRE_SET && {
            // Spreading `false` adds no props, so for such a club the row gets no `onClick` at
            // all.
            onClick: () => chooseJoinLimit(model, group),
          })}
        />
        <FormRow
          title="定时报名"
          value={startJoinTime ? <TimeText time={startJoinTime} /> : noStartJoinTime}
          lockedReason={findLock('startJoinTime')}
          onClick={() => chooseStartJoinTime(model, group)}
        />
      </FormSection>
      <div className={styles.switches}>
        <CheckCard
          title="候补"
          note="满座后允许排队"
          isChecked={group.allowOverbook}
          isLocked={isLocked('allowOverbook', mode, group)}
          onToggle={() => toggleRule(model, group, 'allowOverbook')}
        />
        <CheckCard
          title="限购"
          note="每人只能买一张"
          isChecked={group.onePerPerson}
          isLocked={isLocked('onePerPerson', mode, group)}
          onToggle={() => toggleRule(model, group, 'onePerPerson')}
        />
      </div>
    </>
  );
}

/** An element wraps when the text is large. A plain string would be cut off before the hour. */
const TimeText = ({ time }: { time: Date }) => <span>{formatPickerDateTime(time)}</span>;
