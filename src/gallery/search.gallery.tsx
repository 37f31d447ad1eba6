import { create } from '@bufbuild/protobuf';
import { GetClubLatestCampaignResponseSchema } from '#/proto/gen/peltra/campaign_reading_pb';
import { ClubType, SearchClubResponse_ItemSchema } from '#/proto/gen/peltra/club_pb';
import { ClubSearchResult } from '#/search/ClubSearchResult';
import { SearchHistory } from '#/search/SearchHistory';
import { showTextToast } from '#/widgets/toast/toasts';
import { AnswerCache } from '#/widgets/viewModel/AnswerCache';
import { pictures } from './samples';

const latestCampaigns = new AnswerCache(async () =>
  create(GetClubLatestCampaignResponseSchema, {
    post: { id: 'p1', images: [{ url: pictures.wide }] },
    campaign: { title: '名字长得一行写不下的一场徒步，从早晨走到傍晚' },
  }),
);

const clubs = {
  'ClubSearchResult: a common club': {
    club: { id: 'c1', name: '山野户外', avatarUrl: pictures.face, sign: '每个周末去山里走一走' },
    clubType: ClubType.COMMON,
    memberCount: 46,
  },
  'ClubSearchResult: a brand with a campaign': {
    club: { id: 'c2', name: '名字特别特别长的一个品牌俱乐部' },
    clubType: ClubType.BRAND,
    memberCount: 12_046,
    hasOngoingCampaign: true,
  },
};

export const examples = {
  ...Object.fromEntries(
    Object.entries(clubs).map(([heading, club]) => [
      heading,
      <ClubSearchResult
        key={heading}
        result={create(SearchClubResponse_ItemSchema, club)}
        latestCampaigns={latestCampaigns}
      />,
    ]),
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
