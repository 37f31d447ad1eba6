/*
 * Shows a campaign's media as pages that scroll sideways, with dots, an optional price tag and an
 * optional brand label. The scroll position sets `index`, which picks the marked dot and the ratio
 * that the CSS gets for the gallery. A tap opens the viewer with the whole list and the place of
 * the tapped page, so `items` must keep the order and length of `media`.
 */
import { type ReactNode, type UIEvent, useState } from 'react';
import { mediaItemFromObjectInfo } from '#/platform/media/mediaItem';
import type { ObjectInfo } from '#/proto/gen/peltra/common_pb';
import { AppImage } from '#/widgets/image/AppImage';
import { openMediaViewer } from '#/widgets/media/openMediaViewer';
import { PlayBadge } from '#/widgets/media/PlayBadge';
import { previewOf, readCoverRatio, readCrop } from '#/widgets/media/thumbnails';
import styles from './campaignMediaGallery.module.css';

interface CampaignMediaGalleryProps {
  media: readonly ObjectInfo[];
  /** Overlaps the lower edge, at the right. */
  priceTag?: ReactNode;
  /** The brand's label on a campaign with a skin. */
  skinLabel?: ReactNode;
}

/** The pictures and videos at the top of a campaign's page. A tap opens one. */
export function CampaignMediaGallery({ media, priceTag, skinLabel }: CampaignMediaGalleryProps) {
  const [index, setIndex] = useState(0);
  // Undefined when `media` is empty or has become shorter than `index`. Then `--ratio` isn't set.
  const current = media[index];
  const items = media.map(mediaItemFromObjectInfo);

  function followSwipe({ currentTarget: pager }: UIEvent) {
    // Counts in widths of the pager, so a page must be as wide as the pager. With a width of 400,
    // a scroll of 190 gives 0.475 and stays at 0, while 210 gives 0.525 and marks the second dot.
    setIndex(Math.round(pager.scrollLeft / pager.clientWidth));
  }

  return (
    <div className={styles.gallery} data-skinned={Boolean(skinLabel) || undefined}>
      <div
        className={styles.pager}
        style={{ '--ratio': current && readCoverRatio(current) }}
        onScroll={followSwipe}
      >
        {media.map((info, place) => (
          <button
            key={info.id || place}
            type="button"
            className={styles.page}
            aria-label={`查看第${place + 1}张`}
            onClick={({ currentTarget }) => openMediaViewer(items, place, currentTarget)}
          >
            <AppImage
              className={styles.cover}
              src={coverOf(info)}
              preview={previewOf(info)}
              crop={readCrop(info, readCoverRatio(info))}
            />
            {info.choice.case === 'videoInfo' && <PlayBadge />}
          </button>
        ))}
      </div>
      {skinLabel}
      <div className={styles.edge}>
        {media.length > 1 && (
          <div className={styles.dots}>
            {media.map(({ id }, place) => (
              <span key={id || place} data-current={place === index || undefined} />
            ))}
          </div>
        )}
        {priceTag && <div className={styles.priceTag}>{priceTag}</div>}
      </div>
    </div>
  );
}

/** The full-size picture, or the thumbnail of a video. */
const coverOf = ({ url, choice }: ObjectInfo): string =>
  (choice.case === 'videoInfo' && choice.value.thumbnail) || url;
