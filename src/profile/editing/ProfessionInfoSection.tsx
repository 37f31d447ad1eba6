/*
 * Shows the coach's name, label and headshot as rows that can be edited. The two texts are saved
 * by the input sheet through the model. The headshot has its own path: the model picks, uploads
 * and saves the picture, while this section tracks whether that is still running.
 */
import type { ProfessionInfo } from '#/proto/gen/peltra/club_stuff_pb';
import { useBusyAction } from '#/widgets/controls/useBusyAction';
import { useUnsavedGuard } from '#/widgets/dialog/useUnsavedGuard';
import { AppImage } from '#/widgets/image/AppImage';
import { FormRow } from '#/widgets/row/FormRow';
import { FormSection } from '#/widgets/row/FormSection';
import { showTextInputSheet } from '#/widgets/sheet/textInputSheet';
import type { EditProfileViewModel } from './EditProfileViewModel';
import styles from './editProfile.module.css';

interface ProfessionInfoSectionProps {
  info: ProfessionInfo;
  model: EditProfileViewModel;
}

/** The public information about a coach of a club. */
export function ProfessionInfoSection({ info, model }: ProfessionInfoSectionProps) {
  const { name, label, headshotUrl } = info;
  const [changeHeadshot, isChanging] = useBusyAction(model.changeHeadshot);
  // Leaving the page aborts the upload, so the guard is on for as long as the change runs.
  useUnsavedGuard(isChanging);

  const editName = () =>
    showTextInputSheet('教练姓名', {
      initialValue: name,
      // The sheet gets the promise of the save, so it can learn whether the save succeeded.
      // Unchanged text is sent too.
      save: (text) => model.saveCoachText({ name: text }),
    });

  const editLabel = () =>
    showTextInputSheet('教练标签', {
      initialValue: label,
      // Only the label is sent, so the name remains as it is.
      save: (text) => model.saveCoachText({ label: text }),
    });

  return (
    <FormSection title="教练信息" className={styles.section}>
      <FormRow title="姓名" hint={name} onClick={editName} />
      <FormRow title="我的标签" hint={label} onClick={editLabel} />
      <div className={styles.headshot}>
        <FormRow
          title="个人形象照"
          value={headshotUrl && <AppImage src={headshotUrl} width={48} height={64} radius={4} />}
          onClick={changeHeadshot}
        />
      </div>
    </FormSection>
  );
}
