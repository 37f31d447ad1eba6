import { adClient } from '#/data/clients';
import { followChanges } from '#/services/changes';
import { AnswerCache } from '#/widgets/viewModel/AnswerCache';

/** The extra cards that the operators have chosen, by city and tab. */
export const curatedPosts = new AnswerCache(async (key) => {
  const [cityCode, tagId] = key.split(' ');
  const request = { cityCode, tagId: Number(tagId) };
  const { curatePosts } = await adClient().callListCuratedPost(request);
  return curatePosts;
});

export const curatedPostsKey = (cityCode: string, tagId: number) => `${cityCode} ${tagId}`;

followChanges(({ subject }) => subject === 'campaign' && curatedPosts.refresh());
