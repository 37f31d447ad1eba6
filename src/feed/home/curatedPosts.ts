import { adClient } from '#/data/clients';
import type { CuratedPost } from '#/proto/gen/ad_pb';
import { AnswerCache, useAnswerOf } from '#/widgets/viewModel/AnswerCache';

/** What the operators place between the campaigns of a city and tab; asked for once in a run. */
export const curatedPosts = new AnswerCache(async (key) => {
  const [cityCode, tagId] = key.split(' ');
  const request = { cityCode, tagId: Number(tagId) };
  const { curatePosts } = await adClient().callListCuratedPost(request);
  return curatePosts;
});

export const curatedPostsKey = (cityCode: string, tagId: number) => `${cityCode} ${tagId}`;

export function useCuratedPost(
  position: number,
  cityCode: string,
  tagId: number,
): CuratedPost | undefined {
  const posts = useAnswerOf(curatedPosts, curatedPostsKey(cityCode, tagId));
  return posts?.find(({ index }) => index === position);
}
