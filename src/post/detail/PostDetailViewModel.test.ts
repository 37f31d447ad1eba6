/*
 * Checks how the view model deals with overlapping loads, page transitions and failures. The
 * modules that fetch data are mocked and the clock is fake, so a test queues answers, starts loads
 * and then moves the time. Answers are used up in the order of the calls, so each `answer` has to
 * precede the load it serves.
 */
import { create } from '@bufbuild/protobuf';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { beginMotion } from '#/navigation/rest';
import { CampaignSchema, PostSchema } from '#/proto/gen/peltra/campaign_pb';
import { loadOtherClubCampaigns } from './otherCampaigns';
import { PostDetailViewModel } from './PostDetailViewModel';
import { loadJoinStatuses, loadPostDetailData, type PostDetailData } from './postDetailData';

vi.mock('./postDetailData');
vi.mock('./otherCampaigns');

const campaignCalled = (title: string): PostDetailData => ({
  campaign: create(CampaignSchema, { title }),
  post: create(PostSchema),
  groups: [],
});

/** The backend answers after `delay` ms, and fails if `title` is undefined. */
function answer(title: string | undefined, delay: number) {
  // Holds for one call, so two queued answers can have different delays and arrive in reverse
  // order.
  vi.mocked(loadPostDetailData).mockImplementationOnce(async () => {
    await new Promise((resolve) => setTimeout(resolve, delay));
    if (!title) throw new TypeError('Failed to fetch');
    return campaignCalled(title);
  });
}

/**
 * The title once there is data, otherwise the state, such as 'loading' or 'failed'.
 */
const shownTitle = ({ detail }: PostDetailViewModel) => detail.data?.campaign.title ?? detail.state;

beforeEach(() => {
  vi.useFakeTimers();
  vi.mocked(loadOtherClubCampaigns).mockResolvedValue([]);
  // The sign-up statuses fail unless a test says otherwise; the view model turns that into a
  // failed state and the detail isn't affected.
  vi.mocked(loadJoinStatuses).mockRejectedValue(new TypeError('Failed to fetch'));
});
afterEach(() => vi.useRealTimers());

it.each([
  [100, 249, 250],
  [400, 399, 400],
])('shows an answer of %i ms once the page has slid in', async (delay, before, after) => {
  // `beginMotion` is called at once, and the function it returns ends the motion after 250 ms. An
  // answer at 100 ms is held back until 250, while one at 400 ms appears at 400.
  setTimeout(beginMotion(), 250);
  answer('山', delay);
  const model = new PostDetailViewModel({ postId: 'p', campaignId: '' });
  model.load();
  await vi.advanceTimersByTimeAsync(before);
  expect(shownTitle(model)).toBe('loading');
  await vi.advanceTimersByTimeAsync(after - before);
  expect(shownTitle(model)).toBe('山');
});

it('keeps the old content when a refresh fails, and drops outdated responses', async () => {
  answer('山', 0);
  const model = new PostDetailViewModel({ postId: 'p', campaignId: '' });
  model.load();
  await vi.runAllTimersAsync();

  // Rejects after 10 ms. The detail was already loaded, so the failure is not shown.
  answer(undefined, 10);
  model.refresh();
  await vi.runAllTimersAsync();
  expect(shownTitle(model)).toBe('山');

  // The first refresh gets its answer after 300 ms and the second after 10. The slow one arrives
  // last, but is no longer the newest and is dropped.
  answer('旧', 300);
  answer('新', 10);
  model.refresh();
  model.refresh();
  await vi.runAllTimersAsync();
  expect(shownTitle(model)).toBe('新');

  answer('离开以后', 10);
  model.refresh();
  // The answer is still 10 ms away when the model is disposed, and must not change it any more.
  model.dispose();
  await vi.runAllTimersAsync();
  expect(shownTitle(model)).toBe('新');
});

it("shows the club's other campaigns, also when a newer load has overtaken the first", async () => {
  const other = { post: create(PostSchema, { id: 'other' }), campaign: create(CampaignSchema) };
  vi.mocked(loadOtherClubCampaigns).mockResolvedValue([other]);
  answer('旧', 10);
  // The refresh overtakes the load, whose answer at 10 ms is dropped; the other campaigns then
  // come from the run that ends at 300 ms.
  answer('新', 300);
  const model = new PostDetailViewModel({ postId: 'p', campaignId: '' });
  model.load();
  model.refresh();
  await vi.runAllTimersAsync();
  expect(model.otherCampaigns).toEqual([other]);
});

it('shows that the first load has failed, and loads again', async () => {
  // Nothing has been loaded before, so this failure becomes the state on show.
  answer(undefined, 0);
  const model = new PostDetailViewModel({ postId: 'p', campaignId: '' });
  model.load();
  await vi.runAllTimersAsync();
  expect(shownTitle(model)).toBe('failed');

  answer('山', 0);
  model.load();
  await vi.runAllTimersAsync();
  expect(shownTitle(model)).toBe('山');
});
