/*
 * Renders the text part of a profile: name, counts, signature and tags. Its numbers come from two
 * sources: the profile response holds the followers, followings and praise, while the caches in
 * profileFacts hold the joined clubs and the players met, keyed by user id. ProfileWords decides
 * once whether the response can be believed and hands that down as isKnown, so that a dash or a
 * blank paragraph stands in for what isn't loaded yet.
 */
import { PencilLine, Plus, Quote } from 'lucide-react';
import { openUserJoinedClubsPage } from '#/club/routes';
import { openRoute } from '#/navigation/openRoute';
import { PageTitle } from '#/navigation/PageTitle';
import { UserType } from '#/proto/gen/peltra/person_pb';
import type { GetProfileV2Response } from '#/proto/gen/peltra/profile_pb';
import { GenderIcon } from '#/widgets/people/GenderIcon';
import { useAnswerOf } from '#/widgets/viewModel/AnswerCache';
import { isOwnProfileKept } from '../profileRepository';
import { editProfileRoute, type FollowListType, openFollowPage } from '../routes';
import { joinedClubCounts, playerCounts } from './profileFacts';
import styles from './profileWords.module.css';

interface ProfileWordsProps {
  profile: GetProfileV2Response;
  isOwn: boolean;
}

/** Name, description, tags and counts of a person. */
export function ProfileWords({
  profile,
  isOwn,
  onEditTags,
}: ProfileWordsProps & { onEditTags: () => unknown }) {
  const { base, tags } = profile;
  // The counts need the user id from the base, so nothing is shown without it.
  if (!base) return null;
  const { nickname, gender, userType, sign } = base;
  // Before the first answer, the own profile has only a name.
  const isKnown = !isOwn || isOwnProfileKept();
  return (
    <section className={styles.words}>
      <div className={styles.name}>
        <PageTitle>{nickname || '新朋友'}</PageTitle>
        <GenderIcon gender={gender} />
        {!isOwn && userType > UserType.NORMAL && <span className={styles.badge}>主理人</span>}
      </div>
      <Counts profile={profile} userId={base.id} isOwn={isOwn} isKnown={isKnown} />
      <Sign sign={sign} isOwn={isOwn} />
      {isKnown ? (
        <Tags tags={tags} onAdd={isOwn ? onEditTags : undefined} />
      ) : (
        <p className={styles.unknownTags} />
      )}
    </section>
  );
}

/**
 * isKnown guards just the three counts from the profile response, since a placeholder response
 * would show them as 0. The two cached counts need no guard: they are undefined until their own
 * answer arrives.
 */
function Counts({
  profile,
  userId,
  isOwn,
  isKnown,
}: ProfileWordsProps & { userId: string; isKnown: boolean }) {
  const joinedClubs = useAnswerOf(joinedClubCounts, userId);
  const players = useAnswerOf(playerCounts, userId);
  const openFollows = (type: FollowListType) => openFollowPage({ userId, type });
  return (
    <>
      <ul className={styles.counts}>
        <Count
          value={isKnown ? profile.followingCount : undefined}
          name="关注"
          onClick={() => openFollows('following')}
        />
        <Count
          value={isKnown ? profile.followerCount : undefined}
          name="粉丝"
          onClick={() => openFollows('follower')}
        />
        <Count value={joinedClubs} name="加入" onClick={() => openUserJoinedClubsPage(userId)} />
      </ul>
      <ul className={styles.praise}>
        <Count value={players} name="一起玩过" />
        <Count
          value={isKnown ? profile.praisedCount : undefined}
          name={isOwn ? '夸过我' : '夸过TA'}
        />
      </ul>
    </>
  );
}

interface CountProps {
  /** Undefined until it is loaded. */
  value: number | undefined;
  name: string;
  /**
   * Without a handler the count is plain text instead of a button, as in the praise row.
   */
  onClick?: () => unknown;
}

function Count({ value, name, onClick }: CountProps) {
  // A loaded 0 is shown as "0", because ?? replaces only a missing value with the dash; || would
  // hide real zeros.
  const content = (
    <>
      <strong>{value ?? '–'}</strong> {name}
    </>
  );
  return (
    <li>
      {onClick ? (
        <button type="button" onClick={onClick}>
          {content}
        </button>
      ) : (
        content
      )}
    </li>
  );
}

function Sign({ sign, isOwn }: { sign: string; isOwn: boolean }) {
  const invitation = isOwn ? '说说你的特别之处，让大家印象深刻...' : 'TA还很懒，没有留下什么...';
  // An empty signature sets data-empty, any other leaves the attribute out. A plain false wouldn't
  // do, since React writes it as data-empty="false", which a CSS selector for the attribute still
  // matches.
  const text = (
    <span className={styles.sign} data-empty={!sign || undefined}>
      {sign || invitation}
    </span>
  );
  // Only the own signature is a button that leads to the editor.
  if (!isOwn) {
    return (
      <p className={styles.about}>
        <Quote size={14} aria-hidden />
        {text}
      </p>
    );
  }
  return (
    <button type="button" className={styles.about} onClick={() => openRoute(editProfileRoute)}>
      <Quote size={14} aria-hidden />
      {text}
      <PencilLine size={16} aria-label="编辑" />
    </button>
  );
}

/**
 * The tag text is the React key, so a tag must not occur twice in the list.
 */
function Tags({ tags, onAdd }: { tags: readonly string[]; onAdd: (() => unknown) | undefined }) {
  // With onAdd the list stays even when there are no tags, since it holds the button for choosing
  // the first one.
  if (tags.length === 0 && !onAdd) return null;
  return (
    <ul className={styles.tags}>
      {tags.map((tag) => (
        <li key={tag} className={styles.tag}>
          {tag}
        </li>
      ))}
      {onAdd && (
        <li>
          <button type="button" className={styles.add} onClick={onAdd}>
            <Plus size={14} aria-hidden />
            {tags.length > 0 ? '新增标签' : '选择个性标签，丰富有趣的你'}
          </button>
        </li>
      )}
    </ul>
  );
}
