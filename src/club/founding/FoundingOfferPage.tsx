import { useState } from 'react';
import { useAnswer } from '#/widgets/dialog/useAnswer';
import { Countdown } from '#/widgets/text/Countdown';
import { PictureDialog } from '../shared/PictureDialog';
import offerUrl from './assets/offer.svg';

const day = 24 * 3_600_000;

/** For somebody who is about to leave the form: it comes once a day, and stands for as long. */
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
