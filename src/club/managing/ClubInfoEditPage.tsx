/*
 * Edits a club's logo, name, description and cover, one at a time. `ClubInfoForm` supplies the
 * loaded info and the view model, and the rows turn each tap into a text sheet or a picture change
 * on that model. Nothing is kept here between edits: the rows show what the model's last load
 * returned.
 */
import type { GetClubInfoResponse } from '#/proto/gen/peltra/club_pb';
import { Page } from '#/widgets/controls/Page';
import { useBusyAction } from '#/widgets/controls/useBusyAction';
import { useUnsavedGuard } from '#/widgets/dialog/useUnsavedGuard';
import { AppImage } from '#/widgets/image/AppImage';
import { Avatar } from '#/widgets/people/Avatar';
import { FormRow } from '#/widgets/row/FormRow';
import { showTextInputSheet } from '#/widgets/sheet/textInputSheet';
import type { ClubInfoEditViewModel } from './ClubInfoEditViewModel';
import { ClubInfoForm } from './ClubInfoForm';
import styles from './managing.module.css';

/** Edits the public information about a club. */
export default function ClubInfoEditPage() {
  return (
    <Page title="编辑俱乐部信息">
      <ClubInfoForm title="基本信息" rows={4} className={styles.pictures}>
        {(info, model) => <InfoRows info={info} model={model} />}
      </ClubInfoForm>
    </Page>
  );
}

interface InfoRowsProps {
  info: GetClubInfoResponse;
  model: ClubInfoEditViewModel;
}

/**
 * Calls hooks, so it is a component of its own and not part of the render callback above.
 */
function InfoRows({ info: { clubId, profile, background }, model }: InfoRowsProps) {
  // A club without a profile gets empty texts, so the rows and the sheets start out blank.
  const { avatarUrl = '', nickname = '', sign = '' } = profile ?? {};
  const [changeLogo, isChangingLogo] = useBusyAction(() => model.changePicture('logoId'));
  const [changeCover, isChangingCover] = useBusyAction(() => model.changePicture('backgroundId'));
  // Either picture is enough to turn the guard on. Texts need none here, since they are edited in
  // sheets.
  useUnsavedGuard(isChangingLogo || isChangingCover);

  const editName = () =>
    showTextInputSheet('编辑俱乐部名称', {
      initialValue: nickname,
      // Confirming the same name returns true without a request.
      save: async (name) => name === nickname || model.save({ name }),
    });

  // The draft's name contains the club's id, which keeps an unfinished description of one club
  // apart from that of another.
  const editDescription = () =>
    showTextInputSheet('编辑俱乐部描述', {
      initialValue: sign,
      isLong: true,
      draftName: `club ${clubId}`,
      // The request calls this field `nullableSign`, while the profile calls it `sign`.
      save: async (text) => text === sign || model.save({ nullableSign: text }),
    });

  return (
    <>
      <FormRow title="头像" value={<Avatar url={avatarUrl} size={48} />} onClick={changeLogo} />
      <FormRow title="名称" hint={nickname} onClick={editName} />
      <FormRow title="描述" hint={sign} onClick={editDescription} />
      <FormRow
        title="俱乐部主页背景"
        value={<AppImage src={background} width={48} height={48} radius={4} />}
        onClick={changeCover}
      />
    </>
  );
}
