import { useState } from 'react';
import { useAnswer } from '#/widgets/dialog/useAnswer';
import { Countdown } from '#/widgets/text/Countdown';
import { PictureDialog } from '../shared/PictureDialog';
import offerUrl from './assets/offer.svg';

const day = 24 * 3_600_000;

/** An offer for users who leave the form. Shown at most once a day, and valid for one day. */
export default function FoundingOfferPage() {
  const [deadline] = useState(() => new Date(Date.now() + day));
  const close = useAnswer<never>();
  return (
    <PictureDialog
      picture={{ url: offerUrl, width: 341, height: 335 }}
      note={<Countdown deadline={deadline} />}
      noteTop={32}
      title="现在入驻，送你俱乐部专业版"
      buttonText="继续填写"
      buttonWidth={263}
      onAccept={() => close()}
      onClose={() => close()}
    />
  );
}
