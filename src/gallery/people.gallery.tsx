/*
 * Collects the widgets that show people, along with the body data controls and two decorations.
 * Lists of users, faces and profiles are built once and reused, so the same person can be compared
 * across variants. Most examples are plain elements; the follow buttons need a component because
 * they log in to the sandbox through a hook.
 */
import { create } from '@bufbuild/protobuf';
import { showBodyInfoSheet } from '#/profile/shared/bodyInfoSheet';
import { FollowButton } from '#/profile/shared/FollowButton';
import { UserListTile } from '#/profile/shared/UserListTile';
import { GenderOfPeltra, UserBaseProfileSchema } from '#/proto/gen/peltra/person_pb';
import { GetProfileV2ResponseSchema } from '#/proto/gen/peltra/profile_pb';
import { PillButton } from '#/widgets/controls/PillButton';
import { BreathingFade } from '#/widgets/decoration/BreathingFade';
import { DashedDivider } from '#/widgets/decoration/DashedDivider';
import { Avatar } from '#/widgets/people/Avatar';
import { AvatarStack } from '#/widgets/people/AvatarStack';
import { RulerValuePicker } from '#/widgets/ruler/RulerValuePicker';
import { showTextToast } from '#/widgets/toast/toasts';
import styles from './gallery.module.css';
import { pictures } from './samples';
import { useSandboxLogin } from './sandboxSession';

/**
 * The three users carry less and less data: the second has no avatar, and the third has only an id
 * and a nickname.
 */
const users = [
  {
    id: '1',
    nickname: '山里的小满',
    gender: GenderOfPeltra.GENDER_FEMALE,
    sign: '周末不在家',
    avatarUrl: pictures.face,
  },
  {
    id: '2',
    nickname: '名字特别特别长的一位徒步爱好者',
    gender: GenderOfPeltra.GENDER_MALE,
    sign: '走过四季，走过山川，走过每一条没有名字的小路',
  },
  { id: '3', nickname: '阿岩' },
].map((user) => create(UserBaseProfileSchema, user));

const faces = [pictures.face, pictures.wide, pictures.tall];

/**
 * The two profiles differ in their following flag, which gives the button both of its starting
 * states.
 */
const profiles = [
  { base: { id: 'u1001' }, following: false },
  { base: { id: 'u1002' }, following: true },
].map((profile) => create(GetProfileV2ResponseSchema, profile));

/**
 * The hook is called for its login alone. Its result isn't used, so the buttons are drawn without
 * waiting for it.
 */
function FollowButtons() {
  useSandboxLogin();
  return (
    <div className={styles.row}>
      {profiles.map((profile) => (
        <FollowButton key={profile.base?.id} profile={profile} />
      ))}
    </div>
  );
}

/**
 * The weight ruler counts in half kilos, so its numbers are double the real ones: 65.3 kg goes in
 * as 130.6, and the limits 20 and 600 stand for 10 and 300 kg. Both formatters divide by two
 * again, which turns 130.6 back into 65.3. A new limit must be doubled as well. Removing a user
 * only shows a toast, so the row stays in the list, and the body sheet's callback resolves to true
 * without storing anything.
 */
export const examples = {
  'FollowButton, before and after': <FollowButtons />,
  'Avatar, and one without a picture': (
    <div className={styles.row}>
      <Avatar url={pictures.face} size={48} />
      <Avatar url="" size={48} />
    </div>
  ),
  'AvatarStack, 16 and 20 high': (
    <div className={styles.row}>
      <AvatarStack urls={faces} size={16} overlap={8} />
      <AvatarStack urls={faces} size={20} overlap={10} />
      <AvatarStack urls={['', '']} size={20} overlap={10} />
    </div>
  ),
  'UserListTile, which opens the profile': (
    <div>
      {users.map((user) => (
        <UserListTile key={user.id} user={user} />
      ))}
    </div>
  ),
  'UserListTile on a list that people can be taken off': (
    <div>
      {users.map((user) => (
        <UserListTile
          key={user.id}
          user={user}
          onRemove={({ nickname }) => showTextToast(`移出${nickname}`)}
        />
      ))}
    </div>
  ),
  showBodyInfoSheet: (
    <PillButton
      size="small"
      onClick={() => showBodyInfoSheet({ heightCm: 160, weightKg: 50 }, async () => true)}
    >
      运动档案
    </PillButton>
  ),
  'RulerValuePicker: whole steps, half steps': (
    <>
      <RulerValuePicker
        label="身高"
        unit="厘米"
        startValue={160}
        min={10}
        max={300}
        formatValue={String}
        formatTick={String}
        onChange={() => {}}
      />
      <RulerValuePicker
        label="体重"
        unit="kg"
        startValue={65.3 * 2}
        min={20}
        max={600}
        formatValue={(value) => (value / 2).toFixed(1)}
        formatTick={(value) => String(value / 2)}
        onChange={() => {}}
      />
    </>
  ),
  BreathingFade: (
    <BreathingFade delay={500}>
      <strong>等待对方确认</strong>
    </BreathingFade>
  ),
  DashedDivider: (
    <div style={{ height: 60 }}>
      <DashedDivider dashes={12} />
    </div>
  ),
};
