/*
 * Shows club cards and the search history. The cards need a logged-in user, so each goes through
 * Club, which waits for the shared sandbox login; the history works on fixed keywords and answers
 * with toasts.
 */
import { create, type MessageInitShape } from '@bufbuild/protobuf';
import { ClubCard } from '#/club/shared/ClubCard';
import { ClubType, SearchClubResponse_ItemSchema } from '#/proto/gen/peltra/club_pb';
import { SearchHistory } from '#/search/shared/SearchHistory';
import { showTextToast } from '#/widgets/toast/toasts';
import { pictures } from './samples';
import { useSandboxLogin } from './sandboxSession';

/**
 * Plain init shapes, which Club turns into messages when it renders. The second leaves out the
 * avatar and the sign to show a card without them.
 */
const clubs = {
  'ClubCard: a common club': {
    club: { id: 'c1', name: '山野户外', avatarUrl: pictures.face, sign: '每个周末去山里走一走' },
    clubType: ClubType.COMMON,
    memberCount: 46,
  },
  'ClubCard: a brand with a campaign': {
    club: { id: 'c101', name: '名字特别特别长的一个品牌俱乐部' },
    clubType: ClubType.BRAND,
    memberCount: 12_046,
    hasOngoingCampaign: true,
  },
};

/** The sandbox returns the next campaign of this club. */
function Club({ club }: { club: MessageInitShape<typeof SearchClubResponse_ItemSchema> }) {
  // Until this is true the component returns false, which React draws as nothing. ClubCard
  // therefore mounts after the login, and its requests find a session.
  const isLoggedIn = useSandboxLogin();
  return isLoggedIn && <ClubCard item={create(SearchClubResponse_ItemSchema, club)} />;
}

/**
 * Each heading keeps its place as key while its data is replaced by an element. showTextToast is
 * passed as onSearch directly, so the keyword it is called with becomes the text of the toast.
 */
export const examples = {
  ...Object.fromEntries(
    Object.entries(clubs).map(([heading, club]) => [heading, <Club key={heading} club={club} />]),
  ),
  SearchHistory: (
    <SearchHistory
      keywords={['露营', '桨板', '周末想去一个很远很远的地方看看海也看看山']}
      onSearch={showTextToast}
      onClear={() => showTextToast('清空')}
    />
  ),
  'SearchHistory, empty': <SearchHistory keywords={[]} onSearch={() => {}} onClear={() => {}} />,
};
