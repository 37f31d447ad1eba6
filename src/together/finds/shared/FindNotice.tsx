import { useViewModel } from '#/widgets/viewModel/hooks';
import { FindCard, WalkCard } from '../FindCard';
import type { TogetherMapItems } from './TogetherMapItems';

/** What the person has before them, or else how far it still is. */
export function FindNotice({ items }: { items: TogetherMapItems }) {
  const { offer, walk } = useViewModel(items);
  if (offer) {
    return <FindCard key={offer.id} find={offer} onTap={() => items.handleMapItemTap(offer)} />;
  }
  return walk && <WalkCard walk={walk} play={items.page.play} onGiveUp={items.giveUpWalk} />;
}
