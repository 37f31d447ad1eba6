/*
 * Shows the controls for rating and illustrating a route report. Stars and Photos hold the state
 * that their controlled widgets need, so taps have a visible effect, while the thumb-up buttons
 * get freshly built messages with fixed counts.
 */
import { create } from '@bufbuild/protobuf';
import { useState } from 'react';
import { newMediaItem } from '#/platform/media/mediaItem';
import { ListIntelligenceResponse_ItemSchema } from '#/proto/gen/route_pb';
import { DifficultyStars } from '#/together/route/shared/adding/DifficultyStars';
import { PhotoStrip } from '#/together/route/shared/adding/PhotoStrip';
import { ThumbUpButton } from '#/together/route/shared/ThumbUpButton';
import { MediaUploadListModel } from '#/widgets/upload/MediaUploadListModel';
import { usePageViewModel } from '#/widgets/viewModel/hooks';
import styles from './gallery.module.css';
import { pictures } from './samples';

/**
 * The nested intelligence is a plain object; create turns it into a message along with the item
 * around it.
 */
function newItem(id: string, thumbUpCount: number, hasThumbUp = false) {
  return create(ListIntelligenceResponse_ItemSchema, {
    intelligence: { id },
    thumbUpCount,
    hasThumbUp,
  });
}

/**
 * The from prop only sets the starting value: after the first render the stars follow their own
 * state, and a changed prop would have no effect.
 */
function Stars({ from }: { from: number }) {
  const [value, setValue] = useState(from);
  return <DifficultyStars value={value} onChange={setValue} />;
}

function Photos({ count }: { count: number }) {
  const photos = usePageViewModel(() => {
    const item = newMediaItem('image', { remoteUrl: pictures.wide });
    // One media item stands behind all entries, and only objectId tells them apart, so it must
    // differ for each: nine entries get "0" to "8".
    const media = Array.from({ length: count }, (_, index) => ({ item, objectId: String(index) }));
    return new MediaUploadListModel('comment', media);
  });
  return <PhotoStrip photos={photos} invitation={['添加照片', '有图有真相~']} />;
}

export const examples = {
  'ThumbUpButton: nobody yet, others, the person too': (
    <div className={styles.row}>
      <ThumbUpButton item={newItem('new', 0)} />
      <ThumbUpButton item={newItem('liked', 12)} />
      <ThumbUpButton item={newItem('own', 13, true)} />
    </div>
  ),
  'DifficultyStars: none, and three; a tap on the last one takes it back': (
    <>
      <Stars from={0} />
      <Stars from={3} />
    </>
  ),
  'PhotoStrip: none, one, and nine, which are all that fit': (
    <>
      <Photos count={0} />
      <Photos count={1} />
      <Photos count={9} />
    </>
  ),
};
