/*
 * Draws the top of a brand's page: a swipeable row of pictures, the logo with badges and the
 * manage or join button, the counts, the slogan and the address. Everything comes from the club
 * passed in; the only state of its own is the current picture, which follows the scroll position
 * and marks one of the dots.
 */
import { MapPin } from 'lucide-react';
import { type Ref, type UIEvent, useState } from 'react';
import { PageTitle } from '#/navigation/PageTitle';
import type { GetClubInfoResponse } from '#/proto/gen/peltra/club_pb';
import { openPlaceMap } from '#/together/location/routes';
import { AppImage } from '#/widgets/image/AppImage';
import { ClubBadges } from '../ClubHeading';
import { ManageOrJoinButton } from '../ManageOrJoinButton';
import styles from './brandView.module.css';

interface BrandHeadingProps {
  /**
   * Lands on the box around the pictures, so that the parent can tell when they are scrolled away.
   */
  ref: Ref<HTMLDivElement>;
  club: GetClubInfoResponse;
  /**
   * Handed on to the manage or join button, which reports a change of membership through it.
   */
  onChange: () => unknown;
}

export function BrandHeading({ ref, club, onChange }: BrandHeadingProps) {
  const { profile, brandInfo, campaignCount, participantsCount, memberCount } = club;
  const [page, setPage] = useState(0);
  // Empty without brand info. The addresses serve as React keys here and in the dots, so they need
  // to be distinct.
  const pictures = brandInfo?.backgrounds ?? [];

  // The nickname labels the place on the map and falls back to an empty string.
  const openPlace = () => brandInfo?.poi && openPlaceMap(brandInfo.poi, profile?.nickname ?? '');

  function followSwipe({ currentTarget: { scrollLeft, clientWidth } }: UIEvent) {
    // Rounds to the nearest picture: at a width of 390, a scroll of 190 gives 0 and one of 200
    // gives 1. Without a width, 0 / 0 would be NaN and no dot would be current.
    if (clientWidth > 0) setPage(Math.round(scrollLeft / clientWidth));
  }

  return (
    <>
      <div ref={ref} className={styles.carousel}>
        <div className={styles.pager} onScroll={followSwipe}>
          {pictures.map((url) => (
            <AppImage key={url} className={styles.picture} src={url} />
          ))}
        </div>
      </div>
      <div className={styles.heading} data-signed={Boolean(profile?.sign)}>
        <div className={styles.nameLine}>
          <PageTitle>
            <AppImage
              className={styles.logo}
              src={brandInfo?.logo}
              alt={profile?.nickname}
              fit="contain"
            />
          </PageTitle>
          <div className={styles.badges}>
            <ClubBadges club={club} />
          </div>
          <ManageOrJoinButton club={club} onChange={onChange} />
        </div>
        <p className={styles.counts}>
          <span>
            <b>{campaignCount}</b> 场活动
          </span>
          <span>
            <b>{participantsCount}</b> 人一起玩
          </span>
          <span>
            <b>{memberCount}</b> 加入
          </span>
          {pictures.length > 1 && (
            <span className={styles.dots} aria-hidden>
              {pictures.map((url, index) => (
                <i key={url} data-current={index === page || undefined} />
              ))}
            </span>
          )}
        </p>
        {profile?.sign && <p className={styles.sign}>{profile.sign}</p>}
      </div>
      {brandInfo?.poi && (
        <button type="button" className={styles.place} onClick={openPlace}>
          <MapPin size={20} aria-hidden />
          <span>{brandInfo.poi.address}</span>
        </button>
      )}
    </>
  );
}
