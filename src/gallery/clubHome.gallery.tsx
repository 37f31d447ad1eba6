/*
 * Shows the building blocks of a club's home and partner lists, in filled, empty and loading
 * states. Plain sample objects are turned into protobuf messages once, when the module loads, and
 * the examples share them. Callbacks are empty functions, so pressing something that only calls
 * back changes nothing here.
 */
import { create } from '@bufbuild/protobuf';
import { PhotoWall } from '#/club/home/brand/PhotoWall';
import { ClubStaffStrip, StaffSkeleton } from '#/club/home/ClubStaffStrip';
import { IncomeCard } from '#/club/home/IncomeCard';
import { OutdatedNotice } from '#/club/home/OutdatedNotice';
import { OrganiserCard, OrganiserSkeleton } from '#/club/partners/OrganiserCard';
import { PartnerTile } from '#/club/partners/PartnerTile';
import { UpgradeBanner } from '#/club/shared/UpgradeBanner';
import { ListPartnersResponse_ItemSchema } from '#/proto/gen/brand_pb';
import { ClubStuffRole } from '#/proto/gen/club_stuff_role_pb';
import { ClubStuffSchema } from '#/proto/gen/peltra/club_stuff_pb';
import { ObjectInfoSchema } from '#/proto/gen/peltra/common_pb';
import { pictures } from './samples';

const { BOSS, MANAGER, COACH } = ClubStuffRole;

/**
 * The index becomes the userId, "0" to "2". The coach has no nickname, only professionInfo with a
 * name and a label, so the strip also has to cope with a person described that way.
 */
const staff = [
  { role: BOSS, nickname: '陈屿' },
  { role: COACH, professionInfo: { name: '名字很长很长的教练', label: '野外急救导师和高山协作' } },
  { role: MANAGER, nickname: '阿木' },
].map((one, index) =>
  create(ClubStuffSchema, { ...one, userId: `${index}`, avatarUrl: pictures.face }),
);

/**
 * The partner's name is copied to user.nickname, which later serves as the React key, so the names
 * must differ. The second partner combines a very long name with an empty tag list.
 */
const partners = [
  { name: '周野', tags: ['骑行', '攀岩'] },
  { name: '名字特别特别特别长的一位露营主理人', tags: [] },
].map((partnerInfo) =>
  create(ListPartnersResponse_ItemSchema, {
    partnerInfo,
    user: { nickname: partnerInfo.name, avatarUrl: pictures.face },
    postCount: 12,
  }),
);

const photos = [pictures.wide, pictures.tall, pictures.face].map((url) =>
  create(ObjectInfoSchema, { url }),
);

/**
 * Shared by the staff and income examples, so that those pieces stand on the same background.
 */
const ground = { background: 'var(--color-ink-soft)', paddingBottom: 16 };

/**
 * IncomeCard takes its amounts as strings; the empty income object with a count of 0 is the case
 * without an answer. UpgradeBanner appears once without and once with onClose. Organiser cards and
 * partner tiles reuse the same keys, which React accepts because they come from two separate
 * arrays.
 */
export const examples = {
  'ClubStaffStrip, and while it loads': (
    <div style={ground}>
      <ClubStaffStrip staff={staff} />
      <StaffSkeleton />
    </div>
  ),
  'IncomeCard with and without an answer, UpgradeBanner': (
    <div style={ground}>
      <IncomeCard
        clubId="c101"
        income={{ earned: '87815.50', balance: '12' }}
        participantCount={330}
      />
      <UpgradeBanner clubId="c102" />
      <UpgradeBanner clubId="c102" onClose={() => {}} />
      <IncomeCard clubId="c101" income={{}} participantCount={0} />
    </div>
  ),
  'PhotoWall of three photos': <PhotoWall photos={photos} onOpen={() => {}} />,
  'OrganiserCard, and while it loads; PartnerTile': (
    <>
      {partners.map((partner, index) => (
        <OrganiserCard
          key={partner.user?.nickname}
          item={partner}
          index={index}
          model={undefined}
        />
      ))}
      <OrganiserSkeleton />
      {partners.map((partner) => (
        <PartnerTile key={partner.user?.nickname} partner={partner} />
      ))}
    </>
  ),
  'OutdatedNotice, below a club as it was seen last': <OutdatedNotice onRetry={() => {}} />,
};
