/*
 * Shows feed cards for a campaign that is ahead, one under way and one that is over. Each example
 * states its times in hours relative to now, and the card turns them into a post and a campaign
 * message once the sandbox login is there.
 */
import { create } from '@bufbuild/protobuf';
import { timestampFromMs } from '@bufbuild/protobuf/wkt';
import { FeedItemCard } from '#/post/shared/FeedItemCard';
import { CampaignSchema, CampaignStatus, PostSchema } from '#/proto/gen/peltra/campaign_pb';
import { pictures } from './samples';
import { useSandboxLogin } from './sandboxSession';

const hour = 3_600_000;

interface Sample {
  /** The sandbox returns the participants of this post. */
  postId: string;
  title: string;
  /**
   * Hours from now until the start; a negative number means it has already begun.
   */
  startsIn: number;
  /**
   * The duration. A start of -2 with 58 hours ends 56 hours from now, while -30 with 3 ended 27
   * hours ago.
   */
  hours: number;
  pictures: string[];
  club: string;
}

/**
 * The prop pictures is renamed to urls, because pictures in this scope must stay the imported
 * samples that supply the avatar.
 */
function Card({ postId, title, startsIn, hours, pictures: urls, club }: Sample) {
  const isLoggedIn = useSandboxLogin();
  const start = Date.now() + startsIn * hour;
  const post = create(PostSchema, {
    id: postId,
    author: { nickname: club, avatarUrl: pictures.face },
    images: urls.map((url, index) => ({ id: String(index), url })),
    poi: { name: '浙大玉泉校区北门老和山登山口' },
  });
  // The status is ONGOING in all three examples, the finished one included, so only the times tell
  // them apart in this message. The title doubles as id.
  const campaign = create(CampaignSchema, {
    id: title,
    title,
    status: CampaignStatus.ONGOING,
    startTime: timestampFromMs(start),
    endTime: timestampFromMs(start + hours * hour),
  });
  // Gives false before the login, which React renders as nothing.
  return isLoggedIn && <FeedItemCard post={post} campaign={campaign} />;
}

export const examples = {
  'FeedItemCard, before it begins': (
    <Card
      postId="free-places"
      title="九溪烟树 · 轻徒步 8 公里"
      club="山野户外"
      startsIn={30}
      hours={4}
      pictures={[pictures.wide, pictures.tall, pictures.face]}
    />
  ),
  'FeedItemCard, under way for days, with long names': (
    <Card
      postId="under-way"
      title="从绩溪伏岭走到临安浙基田，二十五公里的千年古道，两晚都扎营在云海上面的那片草甸"
      club="名字特别特别长的一个俱乐部，长得一行写不下"
      startsIn={-2}
      hours={58}
      pictures={[pictures.wide]}
    />
  ),
  'FeedItemCard, over, without pictures': (
    <Card
      postId="over"
      title="湘湖日出桨板"
      club="西湖桨板俱乐部"
      startsIn={-30}
      hours={3}
      pictures={[]}
    />
  ),
};
