/*
 * Lays out a campaign's page from the cover down to the banner at the end. The post and campaign
 * are needed from the start, while the groups may come later: until then a skeleton takes their
 * place. The sections take their data from the props, and those without content are left out. The
 * only state kept here is whether the list of groups is unfolded.
 */
import { Clock3, MapPin } from 'lucide-react';
import { memo, useState } from 'react';
import { PageTitle } from '#/navigation/PageTitle';
import { usePresentTime } from '#/navigation/pageHooks';
import { SkinPosition } from '#/proto/gen/brand_pb';
import type { Campaign, Post } from '#/proto/gen/peltra/campaign_pb';
import type { POI } from '#/proto/gen/peltra/common_pb';
import { openPlaceMap } from '#/together/location/routes';
import { AppImage } from '#/widgets/image/AppImage';
import { NoMoreBanner } from '#/widgets/list/NoMoreBanner';
import { DistanceLabel } from '#/widgets/location/DistanceLabel';
import { CopyOnMultiTap } from '#/widgets/media/CopyOnMultiTap';
import { Skeleton } from '#/widgets/stateViews/Skeleton';
import { ExpandableText } from '#/widgets/text/ExpandableText';
import { useBrandSkinImage } from '../shared/brandSkins';
import type { CampaignItem } from '../shared/campaignItem';
import type { CampaignGroup } from '../shared/campaignQueries';
import { formatCampaignTimeRange } from '../shared/campaignTimes';
import { RefundPolicySummaryTag } from '../shared/refund/RefundPolicySummaryTag';
import { effectiveRefundPolicy } from '../shared/refund/refundTiers';
import mapUrl from './assets/location.svg';
import { CampaignMediaGallery } from './CampaignMediaGallery';
import { DetailPictures } from './DetailPictures';
import { listGroupsOnSale } from './joining/groupRules';
import { OtherCampaigns } from './OtherCampaigns';
import { PriceTag } from './PriceTag';
import { GroupParticipants, GroupParticipantsSkeleton } from './participants/GroupParticipants';
import styles from './postDetail.module.css';
import { readPriceRange } from './priceRange';
import { SectionCard } from './SectionCard';

/**
 * `memo` compares these props by identity. A parent that passes a new array or a new
 * `onManageGroup` at each of its renders makes the whole body render again.
 */
interface PostDetailBodyProps {
  post: Post;
  campaign: Campaign;
  /** Undefined while the page shows only the data of the tapped card. */
  groups: readonly CampaignGroup[] | undefined;
  otherCampaigns: readonly CampaignItem[];
  /** Undefined if the user isn't the organiser. */
  onManageGroup: ((group: CampaignGroup) => unknown) | undefined;
}

/** Everything that is the same for all users. Memoized, since the rest of the page updates often. */
export const PostDetailBody = memo(function PostDetailBody({
  post,
  campaign,
  groups,
  otherCampaigns,
  onManageGroup,
}: PostDetailBodyProps) {
  return (
    <article className={styles.body}>
      <div>
        <Cover post={post} groups={groups ?? []} />
        <div className={styles.head}>
          <CopyOnMultiTap text={campaign.id}>
            <PageTitle className={styles.title}>{campaign.title}</PageTitle>
          </CopyOnMultiTap>
          <div className={styles.refund}>
            <RefundPolicySummaryTag
              policy={effectiveRefundPolicy(campaign)}
              startTime={campaign.startTime}
            />
          </div>
          <p className={styles.fact}>
            <Clock3 size={20} />
            <span>{formatCampaignTimeRange(campaign)}</span>
          </p>
          {post.poi && <PlaceRow place={post.poi} />}
        </div>
      </div>
      <Groups groups={groups} onManage={onManageGroup} />
      {post.content && (
        <SectionCard title="活动描述">
          <ExpandableText className={styles.content} text={post.content} lines={10} />
        </SectionCard>
      )}
      <DetailPictures media={post.images} />
      <OtherCampaigns campaigns={otherCampaigns} />
      <div className={styles.end}>
        <NoMoreBanner />
      </div>
    </article>
  );
});

/**
 * The hooks stand before the early return, because React needs the same hooks at each render. An
 * update from them renders only the cover, not the whole body. While the groups are unknown, the
 * body passes an empty list here.
 */
function Cover({ post, groups }: { post: Post; groups: readonly CampaignGroup[] }) {
  const skin = useBrandSkinImage(post.skinId, SkinPosition.POST_DETAIL_HEADER);
  // The price range covers only the groups on sale at the present time, so it can change while the
  // page is open. Without a range there is no tag.
  const priceRange = readPriceRange(listGroupsOnSale(groups, usePresentTime()));
  if (post.images.length === 0) return null;
  return (
    <div className={styles.gallery}>
      <CampaignMediaGallery
        media={post.images}
        priceTag={priceRange && <PriceTag range={priceRange} />}
        skinLabel={skin && <AppImage className={styles.skin} src={skin} />}
      />
    </div>
  );
}

/**
 * The whole row is one button that opens the map. It is rendered only for a post with a place.
 */
function PlaceRow({ place }: { place: POI }) {
  return (
    <button type="button" className={styles.fact} onClick={() => openPlaceMap(place, '活动地址')}>
      <MapPin size={20} />
      <DistanceLabel place={place.locationGcj02} text={place.name} />
      <img src={mapUrl} width={40} height={40} alt="" />
    </button>
  );
}

/**
 * The number of groups shown before the user unfolds the list.
 */
const maxGroups = 4;

interface GroupsProps {
  groups: readonly CampaignGroup[] | undefined;
  onManage: PostDetailBodyProps['onManageGroup'];
}

/**
 * Tells two cases apart: undefined groups aren't known yet and show the skeleton, while an empty
 * list is a known result and shows nothing.
 */
function Groups({ groups, onManage }: GroupsProps) {
  const [isUnfolded, setUnfolded] = useState(false);
  if (!groups) {
    return (
      <Skeleton>
        <GroupParticipantsSkeleton />
      </Skeleton>
    );
  }
  if (groups.length === 0) return null;
  // Four groups are all shown, without a button. With five, the first four appear above a button
  // that names the total of 5. Once unfolded, the list stays so until the component is unmounted,
  // also when `groups` changes.
  const isFolded = !isUnfolded && groups.length > maxGroups;
  return (
    <div>
      {(isFolded ? groups.slice(0, maxGroups) : groups).map((group) => (
        <GroupParticipants key={group.campaignInfo.id} group={group} onManage={onManage} />
      ))}
      {isFolded && (
        <button type="button" className={styles.unfold} onClick={() => setUnfolded(true)}>
          查看全部{groups.length}个分组
        </button>
      )}
    </div>
  );
}
