import { create } from '@bufbuild/protobuf';
import { timestampDate } from '@bufbuild/protobuf/wkt';
import { peltraClient } from '#/data/clients';
import {
  ListClubMessageSummaryRequestSchema,
  type ListClubMessageSummaryResponse_Item,
} from '#/proto/gen/peltra/club_pb';
import { getService } from '#/services/locator';
import { UserStateService } from '#/services/userState';
import { Page } from '#/widgets/controls/Page';
import { PageAppBar } from '#/widgets/controls/PageAppBar';
import { formatRelativeTime } from '#/widgets/format/dateTime';
import { AppImage } from '#/widgets/image/AppImage';
import { EmptyStateView } from '#/widgets/stateViews/EmptyStateView';
import { CountBadge } from '#/widgets/text/CountBadge';
import { usePageViewModel } from '#/widgets/viewModel/hooks';
import { PagedListViewModel } from '#/widgets/viewModel/PagedListViewModel';
import { ViewModelHost } from '#/widgets/viewModel/ViewModelHost';
import styles from './messageTab.module.css';
import { ParticipationMessagesEntry } from './ParticipationMessagesEntry';

class ClubMessagesTabViewModel extends PagedListViewModel<ListClubMessageSummaryResponse_Item[]> {
  protected async load(): Promise<ListClubMessageSummaryResponse_Item[]> {
    const request = create(ListClubMessageSummaryRequestSchema);
    const { items } = await peltraClient().callListClubMessageSummary(request);
    const total = items.reduce((sum, { messageCount }) => sum + messageCount, 0);
    if (!this.isDisposed) getService(UserStateService).clubMessageCount.setValue(total);
    return items;
  }
}

export default function MessageTabPage() {
  const model = usePageViewModel(() => new ClubMessagesTabViewModel());
  return (
    <Page bar={<PageAppBar title="消息" hasBackButton={false} className={styles.bar} />}>
      <ParticipationMessagesEntry />
      <ViewModelHost
        model={model}
        empty={<EmptyStateView title="还没聊过天" message="聊天，是Peltra的第一步～" />}
      >
        {(items) => (
          <ul className={styles.list}>
            {items.map((item) => (
              <ClubMessageSummaryRow key={item.club?.clubId} item={item} />
            ))}
          </ul>
        )}
      </ViewModelHost>
    </Page>
  );
}

function ClubMessageSummaryRow({ item }: { item: ListClubMessageSummaryResponse_Item }) {
  const { club, messageCount, content, messageTime } = item;
  return (
    <li className={styles.row}>
      <AppImage src={club?.avatarUrl} width={48} height={48} radius="circle" />
      <div className={styles.text}>
        <p className={styles.line}>
          <span className={styles.name}>{club?.nickname}</span>
          <span className={styles.club}>Club</span>
          <span className={styles.count}>
            <CountBadge count={messageCount} overflow="numberPlus" />
          </span>
        </p>
        <p className={styles.line}>
          <span className={styles.content} data-unread={messageCount > 0}>
            {content}
          </span>
          {messageTime && <time>{formatRelativeTime(timestampDate(messageTime), new Date())}</time>}
        </p>
      </div>
    </li>
  );
}
