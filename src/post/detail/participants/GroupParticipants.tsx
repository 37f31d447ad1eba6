/*
 * Shows one sign-up group: its size, its free places and the faces of the first participants.
 * Tapping the header opens the full list in a bottom sheet, or runs the organiser's action if one
 * is given, while tapping a face opens that person's profile. Both the faces and the sheet read
 * their people through the same function, so they agree on who is listed.
 */
import { ChevronRight } from 'lucide-react';
import { openProfilePage } from '#/profile/routes';
import { useBusyAction } from '#/widgets/controls/useBusyAction';
import { AppImage } from '#/widgets/image/AppImage';
import { ItemList, type RowProps } from '#/widgets/list/ItemList';
import { Avatar } from '#/widgets/people/Avatar';
import { showTitledBottomSheet } from '#/widgets/sheet/bottomSheet';
import type { CampaignGroup } from '../../shared/campaignQueries';
import { originAvatarUrl } from './originAvatarUrl';
import { type Participant, ParticipantRow } from './ParticipantRow';
import styles from './participants.module.css';

/**
 * `GroupParticipantsSkeleton` draws the same number of faces. Change both together, or the layout
 * shifts when the data arrives.
 */
const maxFaces = 6;
const nobodyText = '还没有人上车～';

interface GroupParticipantsProps {
  group: CampaignGroup;
  /** For the organiser: replaces the public list. Also offered for an empty group, since people may have joined. */
  onManage?: ((group: CampaignGroup) => unknown) | undefined;
}

/** A sign-up group with its size and its participants. */
export function GroupParticipants({ group, onManage }: GroupParticipantsProps) {
  const participants = listParticipants(group);
  const [open] = useBusyAction(() => (onManage ?? showParticipants)(group));
  // Counts the people who can be shown, not `participateCount`: a group whose entries all lack a
  // user is treated as empty.
  const isEmpty = participants.length === 0;
  // With nobody to list and nothing to manage, a tap would have no use, so the header is plain
  // text and not a button.
  if (isEmpty && !onManage) {
    return (
      <section className={styles.group}>
        <div className={styles.header}>
          <GroupSize group={group} />
          <span className={styles.count}>{nobodyText}</span>
        </div>
      </section>
    );
  }
  // The faces stand beside the header button, not inside it, since HTML forbids nested buttons.
  // `data-empty` becomes undefined when there are people, because React would otherwise write the
  // attribute as "false", and a selector for its presence would still match.
  return (
    <section className={styles.group}>
      <button type="button" className={styles.header} onClick={open}>
        <GroupSize group={group} />
        <span className={styles.free} data-empty={isEmpty || undefined}>
          {isEmpty ? nobodyText : describeFreePlaces(group)}
          <ChevronRight size={14} />
        </span>
      </button>
      {!isEmpty && (
        <div className={styles.faces}>
          {participants.slice(0, maxFaces).map(({ user }) => (
            <button
              key={user.id}
              type="button"
              aria-label={user.nickname || '新朋友'}
              onClick={() => openProfilePage(user.id, user)}
            >
              <Avatar className={styles.avatar} url={originAvatarUrl(user.avatarUrl)} />
            </button>
          ))}
        </div>
      )}
    </section>
  );
}

/** For a `Skeleton`. */
export function GroupParticipantsSkeleton() {
  return (
    <div className={styles.group}>
      <div className={styles.header} />
      <div className={styles.faces}>
        {[1, 2, 3, 4, 5, 6].map((face) => (
          <AppImage key={face} className={styles.avatar} src={undefined} radius="circle" />
        ))}
      </div>
    </div>
  );
}

/**
 * The size is free places plus places taken: 3 free and 5 taken read '8人一起'. The dot appears only
 * after a name.
 */
function GroupSize({
  group: { groupName, remainCount, participateCount },
}: {
  group: CampaignGroup;
}) {
  return (
    <span className={styles.size}>
      {groupName && <b>{groupName}</b>}
      <span className={styles.count}>
        {groupName && '·'}
        {remainCount + participateCount}人一起
      </span>
    </span>
  );
}

/**
 * Also the title of the sheet. Zero or fewer free places read as full.
 */
const describeFreePlaces = ({ remainCount }: CampaignGroup) =>
  remainCount > 0 ? `仅剩${remainCount}个名额` : '已满座';

/**
 * Entries without a user are dropped, since a row can't be drawn or opened without one. The user's
 * id serves as the list key, so a person should occur only once in a group.
 */
const listParticipants = ({ participateInfos }: CampaignGroup): Participant[] =>
  participateInfos.flatMap(({ user, ticketNumber }) => (user ? { user, ticketNumber } : []));

/**
 * Adapts the list's `item` to the row's `participant`. No note is passed, so the row shows the
 * person's profile text.
 */
const PublicRow = ({ item }: RowProps<Participant>) => <ParticipantRow participant={item} />;

/**
 * The sheet is built from the group as it was when tapped. `GroupSize` is repeated inside, because
 * the title only tells the free places.
 */
function showParticipants(group: CampaignGroup) {
  return showTitledBottomSheet(
    describeFreePlaces(group),
    425,
    <div className={styles.sheet}>
      <p className={styles.sheetHeader}>
        <GroupSize group={group} />
      </p>
      <div className={styles.list}>
        <ItemList
          items={listParticipants(group)}
          model={group}
          row={PublicRow}
          getKey={({ user }) => user.id}
        />
      </div>
    </div>,
  );
}
