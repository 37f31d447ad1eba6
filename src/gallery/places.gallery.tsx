/*
 * Lets the place map and the place picker be opened from buttons. Importing the module registers a
 * city service as a side effect, so a current city is available before any button is pressed. The
 * map examples take fixed places, while the picker's result comes back into component state and is
 * printed beside its button.
 */
import { create } from '@bufbuild/protobuf';
import { useState } from 'react';
import { newSuccessViewState } from '#/data/viewState';
import type { PickedPlace } from '#/platform/map/searchPoiAround';
import { POISchema } from '#/proto/gen/peltra/common_pb';
import { OperationalConfig_CitySchema as CitySchema } from '#/proto/gen/peltra/config_pb';
import { CityAndTagsModel } from '#/services/cityAndTags';
import { registerService } from '#/services/locator';
import { ValueNotifier } from '#/services/notifier';
import { openPlaceMap, openPoiPicker } from '#/together/location/routes';
import { PillButton } from '#/widgets/controls/PillButton';
import styles from './gallery.module.css';

const hangzhou = create(CitySchema, {
  name: '杭州',
  locationWgs84: { latitude: 30.2489, longitude: 120.2052 },
});
// Only currentCity is provided. The double cast hides the rest from the compiler, so code that
// reads another member of this service would find undefined.
registerService(CityAndTagsModel, {
  currentCity: new ValueNotifier(newSuccessViewState(hangzhou)),
} as Partial<CityAndTagsModel> as CityAndTagsModel);

const locationGcj02 = { latitude: 30.2417, longitude: 120.1731 };
const clockTower = create(POISchema, {
  name: '南宋御街钟楼',
  address: '杭州市上城区中山中路',
  locationGcj02,
});
const longName = create(POISchema, {
  locationGcj02,
  name: '青山湖绿道南入口停车场旁边的第二个凉亭，看到卖烤红薯的阿姨再往前走五十米',
  address: '杭州市临安区青山湖街道环湖绿道南段与大园路交叉口东南角停车场内侧靠近公共厕所',
});
/**
 * Neither a name nor a position is set, which leaves the map page with just an address.
 */
const withoutPosition = create(POISchema, { address: '杭州市西湖区龙井路 1 号' });

/**
 * Each instance keeps its own last pick. The output appears once there is a place, with
 * coordinates cut to four decimals, and an undefined result would remove it again.
 */
function PickPlace({ name, setting }: { name: string; setting: 'meetingPoint' | 'report' }) {
  const [place, setPlace] = useState<PickedPlace>();
  return (
    <div className={styles.row}>
      <PillButton
        size="small"
        tone="plain"
        onClick={async () => setPlace(await openPoiPicker(setting))}
      >
        {name}
      </PillButton>
      {place && (
        <output>
          {place.name} {place.latitude.toFixed(4)} {place.longitude.toFixed(4)}
        </output>
      )}
    </div>
  );
}

/**
 * The object keys serve as both button text and React key, so they must differ.
 */
export const examples = {
  openPlaceMap: (
    <div className={styles.row}>
      {Object.entries({ 地点: clockTower, 很长的名字: longName, 没有位置: withoutPosition }).map(
        ([name, place]) => (
          <PillButton
            key={name}
            size="small"
            tone="plain"
            onClick={() => openPlaceMap(place, '活动地址')}
          >
            {name}
          </PillButton>
        ),
      )}
    </div>
  ),
  openPoiPicker: (
    <div className={styles.row}>
      <PickPlace name="集合地点" setting="meetingPoint" />
      <PickPlace name="情报地点" setting="report" />
    </div>
  ),
};
