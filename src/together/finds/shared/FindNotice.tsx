import { useViewModel } from '#/widgets/viewModel/hooks';
import { FindCard, WalkCard } from '../FindCard';
import type { TogetherMapItems } from './TogetherMapItems';

/** Shows the find that the user can open now, or else the distance to the find they walk to. */
export function FindNotice({ items }: { items: TogetherMapItems }) {
  const { offer, walk } = useViewModel(items);
  if (offer) {
    return <FindCard key={offer.id} find={offer} onTap={() => items.handleMapItemTap(offer)} />;
  }
  return walk && <WalkCard walk={walk} play={items.page.play} onGiveUp={items.giveUpWalk} />;
}
