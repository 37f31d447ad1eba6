/*
 * Drives `followStartingPlace` through a series of city and position changes and checks which of
 * them reach the listener. The city comes from a stub service that has just a `currentCity`
 * notifier, and the position from the real `locationProvider` stream. The stub must be registered
 * before following begins, because `followStartingPlace` reads the city at once.
 */
import { create } from '@bufbuild/protobuf';
import { expect, it } from 'vitest';
import { newLoadingViewState, newSuccessViewState, type ViewState } from '#/data/viewState';
import { emptyCurrentLocation } from '#/platform/location/currentLocation';
import { gcj02ToWgs84 } from '#/platform/location/datum';
import { locationProvider } from '#/platform/location/locationProvider';
import { OperationalConfig_CitySchema as CitySchema } from '#/proto/gen/peltra/config_pb';
import { type City, CityAndTagsModel } from '#/services/cityAndTags';
import { registerService } from '#/services/locator';
import { ValueNotifier } from '#/services/notifier';
import { followStartingPlace, type StartingPlace } from './startingPlace';

it('follows the shown city until the position is known, and ignores later moves', () => {
  const currentCity = new ValueNotifier<ViewState<City>>(newLoadingViewState());
  registerService(CityAndTagsModel, {
    currentCity,
  } as Partial<CityAndTagsModel> as CityAndTagsModel);
  const places: StartingPlace[] = [];
  const showCity = (name: string, latitude: number) => {
    // Cities hold WGS-84, while places are reported in GCJ-02. The way there and back is not
    // exact, hence the rounding to 3 digits below.
    const locationWgs84 = gcj02ToWgs84({ latitude, longitude: 120 });
    currentCity.setValue(newSuccessViewState(create(CitySchema, { name, locationWgs84 })));
  };
  const findPerson = (latitude: number) =>
    locationProvider.currentLocationStream.emit({
      ...emptyCurrentLocation,
      latitude,
      longitude: 120,
    });

  const stop = followStartingPlace((place) => places.push(place));
  showCity('杭州', 30);
  // Another name at the same coordinates: the distance is 0, so the listener stays silent.
  showCity('点此获取位置', 30);
  showCity('湖州', 31);
  findPerson(30.5);
  findPerson(30.6);
  // The position is known by now, so the place remains the user's own and a change of city goes
  // unreported.
  showCity('杭州', 30);
  stop();
  expect(
    places.map(({ position, isOwn }) => [Number(position.latitude.toFixed(3)), isOwn]),
  ).toEqual([
    [30, false],
    [31, false],
    [30.5, true],
  ]);
});
