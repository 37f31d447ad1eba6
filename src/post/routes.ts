import { openRoute } from '#/navigation/openRoute';
import { pageToCome } from '#/navigation/pageToCome';
import { readTexts, requireExtra } from '#/navigation/routeArgs';
import type { FullScreenRouteDef, PageRouteDef } from '#/navigation/routeDef';
import type { ClubStatus } from '#/proto/gen/peltra/club_pb';
import type { PostTagConfig_Item } from '#/proto/gen/peltra/config_pb';

/** Shown until the post has loaded. */
export interface PostDetailPreview {
  cover: string;
  title: string;
}

export interface PostDetailRouteArgs {
  postId: string;
  campaignId: string;
}

export const postDetailRoute: PageRouteDef<PostDetailRouteArgs & { preview?: PostDetailPreview }> =
  {
    prefix: '/',
    name: 'post_detail',
    page: pageToCome,
    readArgs: ({ query, extra }) => ({
      ...readTexts(query, 'postId', 'campaignId'),
      preview: extra as PostDetailPreview | undefined,
    }),
  };

export const openPostDetail = (
  { postId = '', campaignId = '' }: Partial<PostDetailRouteArgs>,
  preview?: PostDetailPreview,
) => openRoute(postDetailRoute, { postId, campaignId }, preview);

export interface CreatePostPageArgs {
  postId?: string;
  action?: 'create' | 'edit';
  clubStatus?: ClubStatus;
}

export const createPostRoute: PageRouteDef<CreatePostPageArgs> = {
  prefix: '/',
  name: 'create_post',
  page: pageToCome,
  readArgs: ({ query }) => {
    const { postId, action, clubStatus } = readTexts(query, 'postId', 'action', 'clubStatus');
    return {
      postId: postId === 'null' ? undefined : postId || undefined,
      action: action === 'create' || action === 'edit' ? action : undefined,
      clubStatus: /^\d+$/.test(clubStatus) ? Number(clubStatus) : undefined,
    };
  },
};

export const openCreatePost = (args: CreatePostPageArgs) => openRoute(createPostRoute, args);

export interface DateRange {
  start: Date;
  end: Date;
}

export interface DateRangeSelectorArgs {
  /** Where the panel begins, counted from the top of the screen. */
  top: number;
  range?: DateRange;
}

export const dateRangeSelectorRoute: FullScreenRouteDef<DateRangeSelectorArgs> = {
  prefix: '',
  name: '/date_rage_selector',
  translucent: true,
  page: pageToCome,
  readArgs: requireExtra,
};

export const openDateRangeSelector = (args: DateRangeSelectorArgs) =>
  openRoute<DateRange>(dateRangeSelectorRoute, {}, args);

export interface TagSelectorArgs {
  /** Where the panel begins, counted from the top of the screen. */
  top: number;
  tag?: PostTagConfig_Item;
}

export interface TagSelection {
  action: 'select' | 'reset' | 'cancel';
  tag?: PostTagConfig_Item;
}

export const tagSelectorRoute: FullScreenRouteDef<TagSelectorArgs> = {
  prefix: '',
  name: '/tag_selector',
  translucent: true,
  page: pageToCome,
  readArgs: requireExtra,
};

export const openTagSelector = (args: TagSelectorArgs) =>
  openRoute<TagSelection>(tagSelectorRoute, {}, args);

/** Asks for the reason when a participant is removed. */
export const confirmWithContentRoute: FullScreenRouteDef = {
  prefix: '',
  name: '/confirm_with_content_page',
  translucent: true,
  page: pageToCome,
};
