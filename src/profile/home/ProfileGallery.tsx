/*
 * Lets photos be swiped in a pager and keeps a strip of thumbnails in step. The scroll position is
 * the source of truth: swipes and thumbnail presses both scroll the pager, its scroll events set
 * `current`, and the effect then centres the matching thumbnail. The button beside the strip edits
 * the own profile or follows another person.
 */
import { type UIEvent, useEffect, useRef, useState } from 'react';
import { openRoute } from '#/navigation/openRoute';
import type { GetProfileV2Response } from '#/proto/gen/peltra/profile_pb';
import { PillButton } from '#/widgets/controls/PillButton';
import { AppImage } from '#/widgets/image/AppImage';
import { editProfileRoute } from '../routes';
import { FollowButton } from '../shared/FollowButton';
import { listPhotos } from './listPhotos';
import styles from './profileGallery.module.css';

interface ProfileGalleryProps {
  profile: GetProfileV2Response;
  isOwn: boolean;
}

/** The person's photos to swipe through, with thumbnails below. */
export function ProfileGallery({ profile, isOwn }: ProfileGalleryProps) {
  const pager = useRef<HTMLDivElement>(null);
  // Index of the photo nearest to the pager's view. It starts at the first photo again whenever
  // the gallery is mounted anew.
  const [current, setCurrent] = useState(0);
  const thumbnails = useRef<HTMLDivElement>(null);
  const photos = listPhotos(profile, isOwn);

  useEffect(() => {
    const strip = thumbnails.current;
    // With fewer than two photos the strip has no children, so there is nothing to centre.
    const thumbnail = strip?.children[current] as HTMLElement | undefined;
    if (!strip || !thumbnail) return;
    // A 42 px thumbnail at offset 300 has its middle at 321. In a strip 200 px wide the target is
    // 221. For the first thumbnails the result can be negative, which the browser treats as 0.
    const middle = thumbnail.offsetLeft + thumbnail.offsetWidth / 2;
    strip.scrollTo({ left: middle - strip.clientWidth / 2, behavior: 'smooth' });
  }, [current]);

  function followSwipe({ currentTarget: { scrollLeft, clientWidth } }: UIEvent) {
    // Rounding switches halfway between photos: at a width of 400, a scroll position of 900 gives
    // 2 and 1000 gives 3. A width of 0 is skipped, since 0 / 0 would set `NaN`.
    if (clientWidth > 0) setCurrent(Math.round(scrollLeft / clientWidth));
  }

  // Doesn't set `current` itself. The smooth scroll fires `followSwipe` on its way, so the
  // highlight moves along with the photos.
  function show(index: number) {
    const { clientWidth = 0 } = pager.current ?? {};
    pager.current?.scrollTo({ left: index * clientWidth, behavior: 'smooth' });
  }

  return (
    <section className={styles.gallery} aria-label="照片">
      <div ref={pager} className={styles.pager} onScroll={followSwipe}>
        {photos.map(({ id, url }) => (
          <AppImage key={id} className={styles.photo} src={url} />
        ))}
      </div>
      <div className={styles.edge}>
        <div ref={thumbnails} className={styles.thumbnails}>
          {photos.length > 1 &&
            photos.map(({ id, url }, index) => (
              <button
                key={id}
                type="button"
                aria-label={`第${index + 1}张照片`}
                aria-current={index === current}
                onClick={() => show(index)}
              >
                <AppImage src={url} width={42} height={42} radius={4} />
              </button>
            ))}
        </div>
        {isOwn ? (
          <PillButton size="small" onClick={() => openRoute(editProfileRoute)}>
            编辑
          </PillButton>
        ) : (
          <FollowButton profile={profile} />
        )}
      </div>
    </section>
  );
}
