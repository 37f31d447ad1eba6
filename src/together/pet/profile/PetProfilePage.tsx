/*
 * Puts one pet on a page: its stage at the top and below it a card with either the facts or the
 * feeding panel. The view model owns the pets, the selection and the feeding state; the components
 * here read it and call its actions. A selected pet is shown as soon as the model has it, whatever
 * the state of the load. The skeleton, the error view and the empty view are for the time without
 * one.
 */
import { Share2 } from 'lucide-react';
import { useEffect, useRef } from 'react';
import { navigation } from '#/navigation/navigator';
import { PageTitle } from '#/navigation/PageTitle';
import { useBackGuard, usePageLocation } from '#/navigation/pageHooks';
import { buildRouteLocation, type PageProps } from '#/navigation/routeDef';
import { mainTabs } from '#/services/mainTabs';
import { CoverAppBar } from '#/widgets/controls/CoverAppBar';
import { IconLabelButton } from '#/widgets/controls/IconLabelButton';
import { NavBackButton } from '#/widgets/controls/NavBackButton';
import { PageAppBar } from '#/widgets/controls/PageAppBar';
import { PillButton } from '#/widgets/controls/PillButton';
import { useIsScrolledPast } from '#/widgets/list/useIsScrolledPast';
import { EmptyStateView } from '#/widgets/stateViews/EmptyStateView';
import { Skeleton, SkeletonText } from '#/widgets/stateViews/Skeleton';
import { buildSuccessToastOptions } from '#/widgets/toast/successToast';
import { showToastWithOptions } from '#/widgets/toast/toasts';
import { usePageViewModel } from '#/widgets/viewModel/hooks';
import { ViewStateView } from '#/widgets/viewModel/ViewModelHost';
import { type PetProfileRouteArgs, petProfileRoute } from '../routes';
import type { MyPetView } from '../shared/petViews';
import { FeedingPanel } from './FeedingPanel';
import { PetFacts } from './PetFacts';
import { PetProfileViewModel } from './PetProfileViewModel';
import { PetStage } from './PetStage';
import styles from './petProfilePage.module.css';
import { sharePetPoster } from './poster/sharePetPoster';

export default function PetProfilePage({ args }: PageProps<PetProfileRouteArgs>) {
  const model = usePageViewModel(() => new PetProfileViewModel(args));
  const { source, selectedPet, selectedPetId } = model;
  // The id comes from the model and not from args, so the location follows the user from pet to
  // pet.
  usePageLocation(
    buildRouteLocation(petProfileRoute, { petId: selectedPetId, sourceTypeStr: source }),
  );
  // Going back while the backpack is open closes it instead of leaving the page. The hooks must
  // stay above the early return below, since React needs the same hooks in each render.
  useBackGuard(model.closeBackpack, model.isFeeding);
  // This check comes before the view state, so a pet passed in through args stays visible while
  // the list loads or after the load has failed. A load that succeeds without the selected id ends
  // in NoPet below.
  if (selectedPet) return <PetOnPage model={model} pet={selectedPet} />;
  return (
    <div className={styles.page}>
      <PageAppBar />
      <ViewStateView
        viewState={model.viewState}
        onRetry={model.reloadPets}
        loading={<PetSkeleton />}
        empty={<NoPet />}
      >
        {() => <NoPet />}
      </ViewStateView>
    </div>
  );
}

const NoPet = () => (
  <EmptyStateView
    title="还没有内容"
    message="去运动发现宠物，捕捉它～"
    buttonText="去运动"
    onAction={() => navigation.goLocation(`/?tabIndex=${mainTabs.indexOf('together')}`)}
  />
);

const PetSkeleton = () => (
  <Skeleton className={styles.skeleton}>
    <div className={`${styles.card} ${styles.skeletonCard}`}>
      <PageTitle>
        <SkeletonText width="6em" />
      </PageTitle>
      <SkeletonText width="12em" />
      <SkeletonText width="100%" />
      <SkeletonText width="100%" />
    </div>
  </Skeleton>
);

function PetOnPage({ model, pet }: { model: PetProfileViewModel; pet: MyPetView }) {
  const { isFeeding } = model;
  // The ref belongs to the empty element after the app bar. Once that is scrolled past, the bar
  // collapses.
  const [place, isHomeCovered] = useIsScrolledPast();
  const scroller = useRef<HTMLElement>(null);
  // Opening the backpack scrolls up to the stage, where the pet eats. Closing it leaves the scroll
  // position alone.
  useEffect(() => {
    if (isFeeding) scroller.current?.scrollTo({ top: 0 });
  }, [isFeeding]);

  async function carry() {
    // False covers a failure, a "no" in the dialog and a successful removal, so this toast appears
    // only for a pet that was just picked up. The model reports a removal itself.
    if (!(await model.carry(pet))) return;
    const picture = pet.species.assets?.pictureWhenWear;
    showToastWithOptions(buildSuccessToastOptions('携带成功', '快带它Peltra玩吧~', picture));
  }

  return (
    <div className={styles.page} data-feeding={isFeeding}>
      <main ref={scroller} className={styles.scroller}>
        <CoverAppBar
          title={pet.nickname}
          isCollapsed={isHomeCovered}
          leading={<NavBackButton onClick={isFeeding ? model.closeBackpack : undefined} />}
          actions={
            pet.isOwned && (
              <IconLabelButton
                icon={<Share2 size={22} aria-hidden />}
                name="分享海报"
                onClick={() => sharePetPoster(pet, () => !model.isDisposed)}
              />
            )
          }
        />
        <div ref={place} className={styles.place} />
        <div className={styles.home}>
          <PetStage model={model} pet={pet} />
        </div>
        <div className={styles.card}>
          {isFeeding ? (
            <FeedingPanel model={model} pet={pet} />
          ) : (
            <PetFacts model={model} pet={pet} />
          )}
        </div>
      </main>
      {pet.isOwned && (
        <footer className={styles.footer}>
          {!isFeeding && (
            <PillButton className={styles.carry} size="medium" tone="dark" onClick={carry}>
              {pet.isEquipped ? '取消携带' : '携带'}
            </PillButton>
          )}
          <PillButton size="medium" onClick={() => model.feed(pet)}>
            喂TA
          </PillButton>
        </footer>
      )}
    </div>
  );
}
