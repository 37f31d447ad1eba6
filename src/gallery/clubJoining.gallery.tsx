/*
 * Shows the pieces that a person meets when joining a club: application cards, join buttons and
 * welcome cards. Most of them render at once from fixed data, but the join buttons wait for the
 * sandbox login.
 */
import { create } from '@bufbuild/protobuf';
import { timestampFromDate } from '@bufbuild/protobuf/wkt';
import { ClubJoinButton } from '#/club/joining/ClubJoinButton';
import { ClubWelcomeCard } from '#/club/joining/ClubWelcomeCard';
import { AnswerButtons } from '#/club/messages/AnswerButtons';
import { ApplicationCard } from '#/club/shared/applications/ApplicationCard';
import { ClubMemberState } from '#/proto/gen/peltra/club_member_pb';
import { GetClubInfoResponseSchema } from '#/proto/gen/peltra/club_pb';
import styles from './gallery.module.css';
import { pictures } from './samples';
import { useSandboxLogin } from './sandboxSession';

/**
 * Both messages share one profile and differ only in clubId, which is also the key of the join
 * buttons. The first profile is used again by a welcome card.
 */
const clubs = ['c102', 'c103'].map((clubId) =>
  create(GetClubInfoResponseSchema, {
    clubId,
    profile: { nickname: '西湖桨板俱乐部', avatarUrl: pictures.face },
  }),
);

function JoinButtons() {
  // While this is false the row is rendered empty, so no ClubJoinButton mounts before the login is
  // there.
  const isLoggedIn = useSandboxLogin();
  return (
    <div className={styles.row} style={{ background: 'var(--color-ink-50)' }}>
      {isLoggedIn && clubs.map((club) => <ClubJoinButton key={club.clubId} club={club} />)}
    </div>
  );
}

/**
 * Months count from zero in the Date constructor, so 4 means May: 2 May 2026, 09:30 in the local
 * time zone.
 */
const createdAt = timestampFromDate(new Date(2026, 4, 2, 9, 30));
const doNothing = () => {};

/**
 * The open application gets its answer buttons as children; the refused one passes none and has no
 * picture address either.
 */
export const examples = {
  'ApplicationCard, open and refused': (
    <>
      <ApplicationCard
        application={{ state: ClubMemberState.APPLYING, createdAt }}
        name="山里的小满"
        avatarUrl={pictures.face}
        onOpen={doNothing}
        message="理由：想跟你们一起冬训"
      >
        <AnswerButtons onAgree={doNothing} onRefuse={doNothing} />
      </ApplicationCard>
      <ApplicationCard
        application={{ state: ClubMemberState.REJECTED, createdAt }}
        name="名字特别特别长的一家周末徒步俱乐部"
        avatarUrl=""
        onOpen={doNothing}
        message="拒绝理由：今年的名额满了，明年春天再来吧"
      />
    </>
  ),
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
