import { create } from '@bufbuild/protobuf';
import { ClubJoinButton } from '#/club/joining/ClubJoinButton';
import { ClubWelcomeCard } from '#/club/joining/ClubWelcomeCard';
import { GetClubInfoResponseSchema } from '#/proto/gen/peltra/club_pb';
import styles from './gallery.module.css';
import { pictures } from './samples';
import { useSandboxLogin } from './sandboxSession';

const clubs = ['c102', 'c103'].map((clubId) =>
  create(GetClubInfoResponseSchema, {
    clubId,
    profile: { nickname: '西湖桨板俱乐部', avatarUrl: pictures.face },
  }),
);

function JoinButtons() {
  const isLoggedIn = useSandboxLogin();
  return (
    <div className={styles.row} style={{ background: 'var(--color-ink-50)' }}>
      {isLoggedIn && clubs.map((club) => <ClubJoinButton key={club.clubId} club={club} />)}
    </div>
  );
}

export const examples = {
  'ClubJoinButton, on a dark cover': <JoinButtons />,
  'ClubWelcomeCard, also with a long name': (
    <>
      <ClubWelcomeCard club={clubs[0]?.profile} memberIndex={28} />
      <ClubWelcomeCard
        club={{ nickname: '名字特别特别长的一家周末徒步俱乐部', avatarUrl: '' }}
        memberIndex={3000}
      />
    </>
  ),
};
