/*
 * Shows TrackCard with full, sparse and overlong data, and ProgressBanner at 5 and 95 percent. The
 * cards share one duration, creator and button, so their differences come from the props written
 * on each card.
 */
import { create } from '@bufbuild/protobuf';
import { DurationSchema } from '@bufbuild/protobuf/wkt';
import { ProgressBanner } from '#/together/route/offline/RouteDownload';
import { TrackCard } from '#/together/route/shared/TrackCard';
import { PillButton } from '#/widgets/controls/PillButton';
import { pictures } from './samples';

/**
 * A protobuf Duration holds its seconds as a 64-bit integer, hence the bigint: 9000 s are 2 h 30
 * min.
 */
const time = create(DurationSchema, { seconds: 9000n });
const creator = { nickname: '阿岚', avatarUrl: pictures.face };
/**
 * It has no onClick, so a tap leads nowhere here.
 */
const open = (
  <PillButton size="small" tone="dark">
    查看轨迹
  </PillButton>
);

/**
 * The last card spreads the shared creator and replaces only the nickname, so it keeps the avatar.
 */
export const examples = {
  'TrackCard: a route, a walk without figures, long words': (
    <>
      <TrackCard
        picture={pictures.wide}
        label="溪流"
        title="九溪十八涧"
        metres={8300}
        time={time}
        climbMetres={25}
        difficulty={3}
        creator={creator}
      >
        {open}
      </TrackCard>
      <TrackCard
        picture={undefined}
        title="清晨的徒步"
        metres={0}
        time={undefined}
        climbMetres={0}
        creator={undefined}
      >
        {open}
      </TrackCard>
      <TrackCard
        picture={pictures.tall}
        label="一条很长很长的标签"
        title="从北高峰一路翻过美人峰、龙门山再回到灵隐寺的大环线"
        metres={108_300}
        time={time}
        climbMetres={5400}
        difficulty={5}
        creator={{ ...creator, nickname: '名字也很长很长很长的一位领队' }}
      >
        {open}
      </TrackCard>
    </>
  ),
  'ProgressBanner: just begun, nearly there': (
    <>
      <ProgressBanner percent={5} />
      <ProgressBanner percent={95} />
    </>
  ),
};
