/*
 * Shows the home of the pets with three tabs: the user's pets, the supplies and the compendium.
 * `PetHomeViewModel` holds the selected tab and one list model per tab, and the page renders just
 * the panel of the selected one. Data is loaded by the effect when the page becomes visible or
 * pets change, and by the model itself when the user switches tabs.
 */
import { useEffect } from 'react';
import { PageTitle } from '#/navigation/PageTitle';
import { usePageVisibility } from '#/navigation/pageHooks';
import { followChanges } from '#/services/changes';
import { ShopEntry } from '#/together/shop/shared/ShopEntry';
import { chooseTabByKey } from '#/widgets/controls/chooseTabByKey';
import { NavBackButton } from '#/widgets/controls/NavBackButton';
import { usePageViewModel } from '#/widgets/viewModel/hooks';
import headerUrl from './assets/home_header.svg';
import { CompendiumTab } from './CompendiumTab';
import { MyPetsTab } from './MyPetsTab';
import { type PetHomeTab, PetHomeViewModel } from './PetHomeViewModel';
import styles from './petHome.module.css';
import { SuppliesTab } from './SuppliesTab';

/**
 * Gives the order of the tab buttons. The names also label the panel.
 */
const tabs: { tab: PetHomeTab; name: string }[] = [
  { tab: 'myPet', name: '我的幻兽' },
  { tab: 'myBag', name: '补给' },
  { tab: 'myCompendium', name: '图鉴' },
];

export default function PetHomePage() {
  const model = usePageViewModel(() => new PetHomeViewModel());
  // These methods can be taken off the model because they are arrow functions in fields, which
  // keep their `this`.
  const { selectedTab, lists, selectPetHomeTab, refreshTab } = model;

  // Pets get hungry. The pages above feed them and fill the backpack, and their requests may end after they are closed.
  const isVisible = usePageVisibility();
  // While the page is hidden, there is no subscription, and changes made meanwhile are covered by
  // the refresh on return. `refreshTab` keeps its identity and reads the selected tab when called,
  // so switching tabs does not run the effect again. The function from `followChanges` serves as
  // the cleanup.
  useEffect(() => {
    if (!isVisible) return;
    refreshTab();
    return followChanges(({ subject }) => subject === 'pet' && refreshTab());
  }, [isVisible, refreshTab]);

  // The key on `main` makes React build a new element for each tab, so DOM state such as a scroll
  // offset does not pass from one list to the next.
  return (
    <div className={styles.page}>
      <PageTitle isUnseen>幻兽</PageTitle>
      <img className={styles.scenery} src={headerUrl} alt="" />
      <header className={styles.header}>
        <NavBackButton />
        <ShopEntry />
      </header>
      <div className={styles.tabs} role="tablist" onKeyDown={chooseTabByKey}>
        {tabs.map(({ tab, name }) => (
          <button
            key={tab}
            type="button"
            role="tab"
            aria-selected={tab === selectedTab}
            onClick={() => selectPetHomeTab(tab)}
          >
            {name}
          </button>
        ))}
      </div>
      <main
        key={selectedTab}
        className={styles.panel}
        role="tabpanel"
        aria-label={tabs.find(({ tab }) => tab === selectedTab)?.name}
      >
        {selectedTab === 'myPet' && <MyPetsTab model={lists.myPet} />}
        {selectedTab === 'myBag' && <SuppliesTab model={lists.myBag} />}
        {selectedTab === 'myCompendium' && <CompendiumTab model={lists.myCompendium} />}
      </main>
    </div>
  );
}
