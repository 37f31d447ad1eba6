import { openRoute } from '#/navigation/openRoute';
import { pageToCome } from '#/navigation/pageToCome';
import { readTexts } from '#/navigation/routeArgs';
import type { FullScreenRouteDef, PageRouteDef } from '#/navigation/routeDef';
import type { Campaign, Post } from '#/proto/gen/peltra/campaign_pb';
import type { ClubStatus } from '#/proto/gen/peltra/club_pb';

/** What a list knows of the campaign already: shown until the page has its own answer. */
export interface PostDetailPreview {
  post: Post;
  campaign: Campaign;
}

export interface PostDetailRouteArgs {
  postId: string;
  campaignId: string;
}

export const postDetailRoute: PageRouteDef<PostDetailRouteArgs & { preview?: PostDetailPreview }> =
  {
    prefix: '/',
    name: 'post_detail',
    page: () => import('./detail/PostDetailPage'),
    readArgs: ({ query, extra }) => ({
      ...readTexts(query, 'postId', 'campaignId'),
      preview: extra as PostDetailPreview | undefined,
    }),
  };

export const openPostDetail = (
  { postId = '', campaignId = '' }: Partial<PostDetailRouteArgs>,
  preview?: PostDetailPreview,
) => openRoute(postDetailRoute, { postId, campaignId }, preview);

/** For the tap on a campaign's card. */
export function openPostFromCard(post: Post, campaign: Campaign) {
  import('#/data/campaignQueries').then(
    (queries) => queries.recordPostFavorite(post.id),
    (error) => console.debug('post not remembered', error),
  );
  return openPostDetail({ postId: post.id, campaignId: campaign.id }, { post, campaign });
}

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

/** Asks for the reason when a participant is removed. */
export const confirmWithContentRoute: FullScreenRouteDef = {
  prefix: '',
  name: '/confirm_with_content_page',
  translucent: true,
  page: pageToCome,
};
