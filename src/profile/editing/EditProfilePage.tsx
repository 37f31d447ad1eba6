/*
 * Lets users edit their own profile row by row. The view model loads the profile and the host
 * draws the sections once it is there, with a skeleton until then. A tap on a row opens a sheet
 * filled with the current value, and the sheet's result goes to saveField, which updates the model
 * and so the rows. No form state is held here: each field is sent separately. The coach section
 * appears only if the profile contains profession info.
 */
import { create } from '@bufbuild/protobuf';
import { useState } from 'react';
import { GenderOfPeltra, UserBaseProfileSchema } from '#/proto/gen/peltra/person_pb';
import type { GetProfileV2Response } from '#/proto/gen/peltra/profile_pb';
import { Page } from '#/widgets/controls/Page';
import { PageAppBar } from '#/widgets/controls/PageAppBar';
import { AppImage } from '#/widgets/image/AppImage';
import { CopyOnMultiTap } from '#/widgets/media/CopyOnMultiTap';
import { FormRow } from '#/widgets/row/FormRow';
import { FormSection } from '#/widgets/row/FormSection';
import { showActionSheet } from '#/widgets/sheet/actionSheet';
import { showDateTimePickerSheet } from '#/widgets/sheet/dateTimePickerSheet';
import { showTextInputSheet } from '#/widgets/sheet/textInputSheet';
import { Skeleton, SkeletonText } from '#/widgets/stateViews/Skeleton';
import { usePageViewModel } from '#/widgets/viewModel/hooks';
import { ViewModelHost } from '#/widgets/viewModel/ViewModelHost';
import { readBirthday, toBirthday } from '../birthday';
import { ProfilePhotoRow } from '../photos/ProfilePhotoRow';
import { showBodyInfoSheet } from '../shared/bodyInfoSheet';
import { EditProfileViewModel } from './EditProfileViewModel';
import styles from './editProfile.module.css';
import { ProfessionInfoSection } from './ProfessionInfoSection';
import { describeBirthday, describeBody, describeGender } from './profileTexts';
import { QuickTools } from './QuickTools';

export default function EditProfilePage() {
  const model = usePageViewModel(() => new EditProfileViewModel());
  // Set by repeated taps on the section title. Nothing sets it back, so the tools stay until the
  // page is left.
  const [hasQuickTools, setHasQuickTools] = useState(false);
  const title = (
    <CopyOnMultiTap text="" action={() => setHasQuickTools(true)}>
      <span className={styles.title}>基本信息</span>
    </CopyOnMultiTap>
  );
  return (
    <Page bar={<PageAppBar title="个人资料" className={styles.bar} />}>
      <ViewModelHost model={model} loading={<LoadingRows />}>
        {(profile) => (
          <div className={styles.sections}>
            <FormSection title={title} className={styles.section}>
              <ProfilePhotoRow images={profile.imgList} />
              <FieldRows profile={profile} saveField={model.saveField} />
            </FormSection>
            {profile.professionInfo && (
              <ProfessionInfoSection info={profile.professionInfo} model={model} />
            )}
            {hasQuickTools && <QuickTools />}
          </div>
        )}
      </ViewModelHost>
    </Page>
  );
}

interface FieldRowsProps {
  profile: GetProfileV2Response;
  saveField: EditProfileViewModel['saveField'];
}

/**
 * The order matters: the action sheet answers with an index into this list.
 */
const genders = [GenderOfPeltra.GENDER_MALE, GenderOfPeltra.GENDER_FEMALE];

/** The initial value of the date picker without a birthday. */
const likelyBirthday = new Date(1995, 0, 1);

/**
 * Works on an empty message when the profile has no base, so the rows can read default values
 * without checks. The edit functions send only the field they are about.
 */
function FieldRows({ profile: { base }, saveField }: FieldRowsProps) {
  const profile = base ?? create(UserBaseProfileSchema);
  const { nickname, gender, birthday, sign, heightCentimeter, weightGram } = profile;

  const editNickname = () =>
    showTextInputSheet('修改昵称', {
      initialValue: nickname,
      // An unchanged nickname gives true without a request, which the sheet receives just like a
      // successful save.
      save: async (text) => text === nickname || saveField({ nickname: text }),
    });

  async function editGender() {
    const option = await showActionSheet(genders.map(describeGender));
    // Compares with undefined because 0 is a valid choice, the first gender in the list. A truth
    // test would ignore it.
    if (option !== undefined) await saveField({ gender: genders[option] });
  }

  async function editBirthday() {
    // An incomplete birthday reads as undefined, so the picker opens at the fallback date instead
    // of an odd one.
    const initialValue = readBirthday(birthday) ?? likelyBirthday;
    const date = await showDateTimePickerSheet('date', '修改生日', { initialValue });
    // Leaving the picker without a date saves nothing.
    if (date) await saveField({ birthday: toBirthday(date) });
  }

  // The text is read from sign but sent as nullableSign. Unlike the nickname, it may be empty, so
  // users can clear it. The comparison again avoids a request for unchanged text.
  const editSign = () =>
    showTextInputSheet('修改关于我', {
      initialValue: sign,
      maxLength: 200,
      canBeEmpty: true,
      isLong: true,
      draftName: 'about me',
      save: async (text) => text === sign || saveField({ nullableSign: text }),
    });

  // The sheet works in kilograms, the profile in grams: 62500 g is shown as 62.5 kg and sent back
  // as 62500. A height or weight of 0 counts as not given, so the sheet opens at 160 cm or 50 kg.
  // Both values are sent together, even if only one was changed.
  const editBody = () =>
    showBodyInfoSheet(
      { heightCm: heightCentimeter || 160, weightKg: weightGram / 1000 || 50 },
      ({ heightCm, weightKg }) =>
        saveField({ heightCentimeter: heightCm, weightGram: Math.trunc(weightKg * 1000) }),
    );

  return (
    <>
      <FormRow title="昵称" hint={nickname} onClick={editNickname} />
      <FormRow title="性别" hint={describeGender(gender)} onClick={editGender} />
      <FormRow title="生日" hint={describeBirthday(birthday)} onClick={editBirthday} />
      <FormRow title="关于我" hint={sign} onClick={editSign} />
      <FormRow title="运动档案" hint={describeBody(profile)} onClick={editBody} />
    </>
  );
}

/**
 * Imitates the loaded section, so that the layout moves little when the data arrives: four
 * pictures for the photo row and five rows for the ones in FieldRows. A new row there needs a
 * higher count here.
 */
function LoadingRows() {
  return (
    <div className={styles.sections}>
      <FormSection title="基本信息">
        <Skeleton className={styles.photosSkeleton}>
          {[0, 1, 2, 3].map((index) => (
            <AppImage key={index} src={undefined} width={48} height={48} radius={5} />
          ))}
        </Skeleton>
        <Skeleton count={5}>
          <FormRow title={<SkeletonText width={64} />} value={<SkeletonText width={96} />} />
        </Skeleton>
      </FormSection>
    </div>
  );
}
