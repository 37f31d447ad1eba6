/*
 * Opens a sheet in which the user picks a place, and resolves with that place. `PoiPickerModel`
 * holds the state, and the page passes taps and typing on to it. Its two searches have a list
 * each: `nearby` below the map, and `found` while a keyword search is open. Picking a found place
 * only moves the pin and closes that search; the sheet is answered by the confirm button.
 */
import { LocateFixed, Search } from 'lucide-react';
import { useRef } from 'react';
import { useBackGuard } from '#/navigation/pageHooks';
import type { Coordinates } from '#/platform/location/geoPoint';
import type { PickedPlace } from '#/platform/map/searchPoiAround';
import { AppButton } from '#/widgets/controls/AppButton';
import { useBusyAction } from '#/widgets/controls/useBusyAction';
import { useAnswer } from '#/widgets/dialog/useAnswer';
import { TextField } from '#/widgets/input/TextField';
import { AppMapView } from '#/widgets/map/AppMapView';
import { MapButton } from '#/widgets/map/MapButton';
import { MapScale } from '#/widgets/map/MapScale';
import { pushSheet } from '#/widgets/sheet/Sheet';
import { ValueSheet } from '#/widgets/sheet/ValueSheet';
import { showTextToast } from '#/widgets/toast/toasts';
import { usePageViewModel } from '#/widgets/viewModel/hooks';
import pinUrl from './assets/place_pin.svg';
import { PoiPickerModel } from './PoiPickerModel';
import { PoiResultList } from './PoiResultList';
import styles from './poiPicker.module.css';

/**
 * The zoom applies when the map starts at a subject or at the user's own position, and a city
 * start ignores it. Choosing a place later raises it to at least 16, so a map opened at 15 moves
 * closer, while one at 17 stays as it is.
 */
const settings = {
  /** Meeting points are anywhere in the neighbourhood, but reports are about the place where the user is. */
  meetingPoint: { title: '集合地点', zoom: 15 },
  report: { title: '选择情报地点', zoom: 17 },
};

export type PoiPickerSetting = keyof typeof settings;

export function showPoiPicker(
  setting: PoiPickerSetting,
  subject: Coordinates | undefined,
): Promise<PickedPlace | undefined> {
  return pushSheet(<PoiPickerPage {...settings[setting]} subject={subject} />);
}

interface PoiPickerPageProps {
  title: string;
  zoom: number;
  subject: Coordinates | undefined;
}

/** The pin is fixed in the centre, and the user moves the map below it. */
function PoiPickerPage({ title, zoom, subject }: PoiPickerPageProps) {
  const model = usePageViewModel(() => new PoiPickerModel(zoom, subject));
  // While `isSearching` is set, the map and the nearby list stay mounted but inert, and the
  // confirm button is disabled. The user returns to the same map after cancelling.
  const { map, nearby, found, isSearching } = model;
  const answer = useAnswer<PickedPlace>();
  const field = useRef<HTMLInputElement>(null);
  const leaveField = () => field.current?.blur();
  // The model may have to wait for a running search, so the button is disabled until it is done.
  // Without a place the sheet stays open and a toast asks for a choice.
  const [confirm, isConfirming] = useBusyAction(async () => {
    const place = await model.confirmPickedPlace();
    if (place) answer(place);
    else showTextToast('请先选择地点');
  });
  const [locate] = useBusyAction(model.showOwnPosition);

  // Focus is what opens the search. If the field kept it, another tap on the field would fire no
  // focus event, and the search would not open again. The keyword and its results are kept.
  function leaveSearch() {
    leaveField();
    model.leaveSearch();
  }
  // Active only during a keyword search, so that going back then closes the search and not the
  // whole sheet.
  useBackGuard(leaveSearch, isSearching, { isForSystemBack: true });

  return (
    <ValueSheet
      title={title}
      next={
        <AppButton kind="primary" disabled={isSearching || isConfirming} onClick={confirm}>
          确定
        </AppButton>
      }
    >
      <div className={styles.picker}>
        <search className={styles.search}>
          <Search className={styles.searchIcon} size={20} aria-hidden />
          <TextField
            ref={field}
            className={styles.field}
            value={model.keyword}
            onChange={model.changeKeyword}
            onFocus={model.enterSearch}
            placeholder="搜索地点"
            aria-label="搜索地点"
            enterKeyHint="search"
            canClear
          />
          {isSearching && (
            <button
              type="button"
              className={styles.cancel}
              aria-label="取消搜索"
              onClick={leaveSearch}
            >
              取消
            </button>
          )}
        </search>
        <div className={styles.stage}>
          <div className={styles.around} inert={isSearching}>
            <div className={styles.map}>
              <AppMapView controller={map}>
                <MapScale />
                <img className={styles.pin} src={pinUrl} width={34} height={34} alt="" />
                <MapButton
                  className={styles.locate}
                  icon={<LocateFixed size={20} aria-hidden />}
                  name="回到我的位置"
                  onClick={locate}
                />
              </AppMapView>
            </div>
            <PoiResultList
              name="附近地点"
              answer={nearby.answer}
              selectedIndex={model.selectedIndex}
              onSelect={model.selectNearby}
              onRetry={model.searchNearby}
            />
          </div>
          {isSearching && (
            <div className={styles.found}>
              <PoiResultList
                name="搜索结果"
                answer={found.answer}
                onSelect={(index) => {
                  // `selectFound` closes the search itself, so the field has to lose its focus
                  // here as well, for the same reason as in `leaveSearch`.
                  leaveField();
                  model.selectFound(index);
                }}
                onRetry={model.searchKeyword}
                onScroll={leaveField}
              />
            </div>
          )}
        </div>
      </div>
    </ValueSheet>
  );
}
