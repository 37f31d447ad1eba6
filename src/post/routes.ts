import { openRoute } from '#/navigation/openRoute';
import { readTexts, requireExtra } from '#/navigation/routeArgs';
import type { FullScreenRouteDef, PageRouteDef } from '#/navigation/routeDef';
import type { Campaign, Post } from '#/proto/gen/peltra/campaign_pb';
import type { ClubStatus } from '#/proto/gen/peltra/club_pb';
import type { CampaignItem } from './shared/campaignItem';

export interface PostDetailRouteArgs {
  postId: string;
  campaignId: string;
  /** The data of the tapped card. Shown until the page has loaded. */
  preview?: CampaignItem | undefined;
}

export const postDetailRoute: PageRouteDef<PostDetailRouteArgs> = {
  prefix: '/',
  name: 'post_detail',
  page: () => import('./detail/PostDetailPage'),
  readArgs: ({ query, extra }) => ({
    ...readTexts(query, 'postId', 'campaignId'),
    preview: extra as CampaignItem | undefined,
  }),
};

export const openPostDetail = ({
  postId = '',
  campaignId = '',
  preview,
}: Partial<PostDetailRouteArgs>) => openRoute(postDetailRoute, { postId, campaignId }, preview);

/** Also records that the person has seen the post. */
export function openPostFromCard(post: Post, campaign: Campaign) {
  import('./shared/campaignQueries').then(
    (queries) => queries.recordPostFavorite(post.id),
    (error) => console.debug('post not remembered', error),
  );
  return openPostDetail({
    postId: post.id,
    campaignId: campaign.id,
    preview: { post, campaign },
  });
}

export interface CreatePostPageArgs {
  postId?: string;
  action?: 'create' | 'edit';
  clubStatus?: ClubStatus;
}

export const createPostRoute: PageRouteDef<CreatePostPageArgs> = {
  prefix: '/',
  name: 'create_post',
  page: () => import('./editor/page/EditorPage'),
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

export interface ConfirmWithContentArgs {
  /** Runs before the dialog closes. If it returns false, the dialog stays open and keeps the reason. */
  remove: (reason: string) => Promise<boolean>;
}

/** Asks the organiser for the reason when they remove a participant. */
export const confirmWithContentRoute: FullScreenRouteDef<ConfirmWithContentArgs> = {
  prefix: '',
  name: '/confirm_with_content_page',
  translucent: true,
  barrier: 'var(--color-barrier)',
  page: () => import('./participants/ConfirmWithContentPage'),
  readArgs: requireExtra,
};

/** Resolves with the reason, which may be empty, once the participant is removed. */
export const openConfirmWithContent = (args: ConfirmWithContentArgs) =>
  openRoute<string>(confirmWithContentRoute, {}, args);
