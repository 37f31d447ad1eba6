/*
 * Checks the pure functions that derive the default city, the arranged list and the tags from a
 * configuration. The sample cities are built to hit the special cases of these rules.
 */
import { create, type MessageInitShape } from '@bufbuild/protobuf';
import { expect, it } from 'vitest';
import {
  OperationalConfig_CitySchema as CitySchema,
  OperationalConfigSchema,
} from '#/proto/gen/peltra/config_pb';
import { arrangeCities, selectCityTags, selectDefaultCity } from './cities';

type CityInit = MessageInitShape<typeof CitySchema>;

const newCity = (name: string, code: string, pinyinIndex: string): CityInit => ({
  id: code,
  name,
  division: { code },
  pinyinIndex,
});
const hangzhou = newCity('杭州', '330100', 'H');
/**
 * The lower-case index must still end up under "S".
 */
const shanghai = newCity('上海', '310000', 's');
const huzhou = newCity('湖州', '330500', 'H');
/**
 * Seven characters, one more than a domestic code, make this city foreign.
 */
const chiangMai = newCity('清迈', 'TH-5000', 'Q');
/**
 * Without an index, a city goes under "#", which sorts before the letters.
 */
const nowhere = newCity('某地', '990000', '');

const newConfig = (...operatingCities: CityInit[]) =>
  create(OperationalConfigSchema, { operatingCities });

it.each([
  ['Shanghai, where it is set up', [hangzhou, shanghai], '上海'],
  ['the first city otherwise', [hangzhou, huzhou], '杭州'],
  ['none where none is set up', [], undefined],
])('takes %s as the default', (_, cities, name) => {
  expect(selectDefaultCity(newConfig(...cities))?.name).toBe(name);
});

it('groups the cities by letter, and lists foreign cities again', () => {
  const config = newConfig(shanghai, hangzhou, chiangMai, huzhou, nowhere);
  const { letters, foreignCities } = arrangeCities(config);
  // Flattens each group to its letter followed by the names, which also checks that Hangzhou stays
  // before Huzhou as in the configuration.
  expect(letters.map(({ letter, cities }) => [letter, ...cities.map(({ name }) => name)])).toEqual([
    ['#', '某地'],
    ['H', '杭州', '湖州'],
    ['Q', '清迈'],
    ['S', '上海'],
  ]);
  expect(foreignCities.map(({ name }) => name)).toEqual(['清迈']);
});

it("shows the city's tags in its own order, without those that have no tab", () => {
  const config = create(OperationalConfigSchema, {
    postTags: [
      { id: 1, showInFrontPageTabBar: true },
      { id: 2, showInFrontPageTabBar: true },
      { id: 3, showInFrontPageTabBar: false },
      { id: 4, showInFrontPageTabBar: true, choice: { case: 'competition', value: {} } },
      { id: 5, showInFrontPageTabBar: true, choice: { case: 'hot', value: {} } },
      { id: 300, showInFrontPageTabBar: true },
    ],
  });
  // Of these, 300 is retired, 99 has no tag, 3 isn't meant for the tab bar and 4 is a competition.
  // That leaves 5, 2 and 1, in the order of the city.
  const city = create(CitySchema, { enabledTagIds: [5, 300, 2, 99, 3, 4, 1] });
  expect(selectCityTags(city, config).map(({ id }) => id)).toEqual([5, 2, 1]);
});
