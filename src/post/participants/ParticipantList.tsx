/*
 * Renders the loaded participants as rows with a contact and a manage button, and the waiting list
 * below them as plain rows. The rows hold no state: their buttons open action sheets, whose
 * entries call the view model, open a chat or open the call sheet. Changed data comes back through
 * the people prop once the model has reloaded.
 */
import { Ellipsis, MessageCircle } from 'lucide-react';
import { openChatWithConversationId, toC2cConversationId } from '#/chat/routes';
import type { UserBaseProfile } from '#/proto/gen/peltra/person_pb';
import { showParticipantAnswers } from '#/questionnaire/shared/ParticipantAnswers';
import { IconLabelButton } from '#/widgets/controls/IconLabelButton';
import { AppImage } from '#/widgets/image/AppImage';
import { ItemList, type RowProps } from '#/widgets/list/ItemList';
import { offerActions } from '#/widgets/sheet/actionSheet';
import { EmptyStateView } from '#/widgets/stateViews/EmptyStateView';
import { Skeleton, SkeletonText } from '#/widgets/stateViews/Skeleton';
import { ParticipantRow } from '../detail/participants/ParticipantRow';
import type { ParticipantListData, ParticipantListItem } from './loadParticipants';
import type { ParticipantsViewModel } from './ParticipantsViewModel';
import { showPrivacyCallSheet } from './PrivacyCallSheet';
import styles from './participants.module.css';

interface ParticipantListProps {
  people: ParticipantListData;
  model: ParticipantsViewModel;
}

/** The participants with the organiser's actions, and the waiting list. */
export function ParticipantList({ people: { items, waiting }, model }: ParticipantListProps) {
  // Both lists must be empty for this. With no participants but two people waiting, the heading
  // and the two waiting rows still appear.
  if (items.length + waiting.length === 0) return <EmptyStateView title="还没有人上车～" />;
  return (
    <>
      <ItemList items={items} model={model} row={ManagedRow} getKey={personIdOf} />
      {waiting.length > 0 && (
        <>
          <h3 className={styles.waiting}>候补等位·{waiting.length}人</h3>
          <ItemList items={waiting} model={model} row={WaitingRow} getKey={idOf} />
        </>
      )}
    </>
  );
}

const idOf = ({ id }: UserBaseProfile) => id;
/**
 * Unique as a key because groupByPerson makes one item per person, however many tickets they hold.
 */
const personIdOf = ({ user }: ParticipantListItem) => user.id;

/**
 * The button names include the person's name, so that a screen reader can tell the rows apart.
 */
const ManagedRow = ({ item, model }: RowProps<ParticipantListItem, ParticipantsViewModel>) => (
  <div className={styles.person}>
    <PersonRow item={item} />
    <IconLabelButton
      icon={<MessageCircle size={22} />}
      name={`联系${nameOf(item)}`}
      onClick={() => contact(item.user, model)}
    />
    <IconLabelButton
      icon={<Ellipsis size={22} />}
      name={`管理${nameOf(item)}`}
      onClick={() => manage(item, model)}
    />
  </div>
);

/**
 * The waiting list holds bare profiles without tickets, so the count that ParticipantRow takes is
 * fixed at 1.
 */
const WaitingRow = ({ item: user }: RowProps<UserBaseProfile>) => (
  <ParticipantRow participant={{ user, ticketNumber: 1 }} />
);

/**
 * Uses || rather than ??, because an unset protobuf string is empty, not undefined.
 */
const nameOf = ({ user }: ParticipantListItem) => user.nickname || '新朋友';

/**
 * Used in the list and again with the answers, so the person looks the same in both places.
 */
const PersonRow = ({ item }: { item: ParticipantListItem }) => (
  <ParticipantRow
    participant={item}
    note={item.info}
    isInsured={item.isInsured}
    isCheckedIn={item.isCheckedIn}
  />
);

export const ParticipantListSkeleton = () => (
  <Skeleton count={5}>
    <div className={styles.coming}>
      <AppImage src={undefined} width={48} height={48} radius="circle" />
      <div>
        <SkeletonText width={96} />
        <SkeletonText width={180} />
      </div>
    </div>
  </Skeleton>
);

const contact = (user: UserBaseProfile, { campaignId, post }: ParticipantsViewModel) =>
  offerActions([
    {
      label: '在线联系',
      // The chat finds the person by imId, whereas the call sheet below takes the user id.
      run: () => openChatWithConversationId(toC2cConversationId(user.imId), user.nickname),
    },
    {
      label: '拨打电话',
      run: () => showPrivacyCallSheet({ userId: user.id, campaignId, clubId: post.clubId }),
    },
  ]);

/**
 * Offers removal and the check-in reminder for everybody, and the answers as a third entry if the
 * post has a questionnaire.
 */
function manage(item: ParticipantListItem, model: ParticipantsViewModel): Promise<void> {
  const { questionnaireId, clubId } = model.post;
  const options = [
    { label: '将TA移出活动', run: () => model.removeParticipant(item) },
    { label: '验票提醒', run: () => model.remindToSignIn(item) },
  ];
  if (!questionnaireId) return offerActions(options);
  const showAnswers = async () => {
    // For a person with several tickets this is the id of the first one, as groupByPerson keeps
    // it.
    const { participantId } = item;
    await showParticipantAnswers(
      { questionnaireId, participantId, clubId },
      <PersonRow item={item} />,
    );
    // Runs after showParticipantAnswers has resolved, so that the list picks up what changed in
    // the meantime.
    await model.refreshQuietly();
  };
  return offerActions([...options, { label: '查看用户信息', run: showAnswers }]);
}
