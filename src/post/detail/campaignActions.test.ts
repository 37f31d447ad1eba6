/*
 * Checks what is sent to WeChat when a campaign is shared, and which toast explains that there is
 * no party chat to enter. The WeChat and toast modules are mocked, so the tests look at recorded
 * calls. These records are cleared after each test, and the user service is registered anew before
 * each one.
 */
import { create, type MessageInitShape } from '@bufbuild/protobuf';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { newSuccessViewState, type ViewState } from '#/data/viewState';
import { CampaignSchema, PostSchema } from '#/proto/gen/peltra/campaign_pb';
import type { ObjectInfoSchema } from '#/proto/gen/peltra/common_pb';
import {
  CouldJoinCampaignsResponseSchema,
  ListParticipantStatusResponseSchema,
} from '#/proto/gen/peltra/order_pb';
import { clearServices, registerService } from '#/services/locator';
import { UserStateService } from '#/services/userState';
import { showTextToast } from '#/widgets/toast/toasts';
import { sendWeChatRequest } from '#/widgets/wechat/weChat';
import { shareCampaignToWeChat } from './campaignActions';
import { enterPartyChat } from './partyChat';
import type { ParticipantStatusBundle } from './postDetailData';

vi.mock('#/widgets/wechat/weChat');
vi.mock('#/widgets/toast/toasts');
afterEach(() => vi.clearAllMocks());

const cover: MessageInitShape<typeof ObjectInfoSchema> = { url: 'cover' };
/**
 * A video, whose thumbnail differs from its own url so that the test can tell which of them was
 * sent.
 */
const clip: MessageInitShape<typeof ObjectInfoSchema> = {
  url: 'clip',
  choice: { case: 'videoInfo', value: { thumbnail: 'still' } },
};

// The first medium decides: a picture gives its url, 'cover', and a video gives its thumbnail,
// 'still'. Without media there is no thumbnail, but the campaign is shared all the same.
it.each([
  [[cover, clip], 'cover'],
  [[clip], 'still'],
  [[], undefined],
])(
  'shares a campaign with the thumbnail of its first medium, if any',
  async (images, thumbnail) => {
    const campaign = create(CampaignSchema, { id: 'c1', title: '环湖' });
    await shareCampaignToWeChat({ post: create(PostSchema, { images }), campaign });
    expect(sendWeChatRequest).toHaveBeenCalledWith({
      type: 'shareMiniProgram',
      path: 'packages/details/pages/index/index?campaignId=c1',
      title: '环湖',
      thumbnail,
    });
  },
);

beforeEach(() => {
  clearServices();
  // Has just the two methods these tests need, hence the cast. The club 'own' is in the refreshed
  // list, while 'new' is confirmed by `checkManages` alone.
  registerService(UserStateService, {
    refreshStaffClubs: async () => newSuccessViewState([{ clubId: 'own' }]),
    checkManages: async (clubId: string) => clubId === 'new',
  } as unknown as UserStateService);
});

/** The status of a person who has signed up, or hasn't. */
const statusesOf = (isJoined: boolean) => async (): Promise<ViewState<ParticipantStatusBundle>> =>
  newSuccessViewState({
    statuses: create(ListParticipantStatusResponseSchema, { items: [{ isJoined }] }),
    couldJoin: create(CouldJoinCampaignsResponseSchema),
  });

// Only the stranger is told to sign up first. A sign-up, a club in the list or a positive
// `checkManages` is each enough for the text that this campaign has no chat.
it.each([
  ['a stranger', 'other', false, '上车后可加入群组'],
  ['somebody on board', 'other', true, '当前活动没有群组'],
  ["the club's own people", 'own', false, '当前活动没有群组'],
  ['somebody who has just become a manager', 'new', false, '当前活动没有群组'],
])('tells %s why there is no chat to enter', async (_, clubId, isJoined, toast) => {
  await enterPartyChat({ clubId, partnerPartyId: '' }, statusesOf(isJoined));
  expect(showTextToast).toHaveBeenCalledWith(toast);
});
