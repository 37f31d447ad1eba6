import type { OperationalConfig, PostTagConfig_Item } from '#/proto/gen/peltra/config_pb';
import type { City } from '#/services/cityAndTags';

/** Shown to whoever hasn't told where they are. */
const defaultDivisionCode = '310000';
/** Once had a tab and still stands in the lists of older cities. */
const retiredTagId = 300;
/** A division within the country has a code of so many digits. */
const domesticCodeLength = 6;

export function selectDefaultCity({ operatingCities }: OperationalConfig): City | undefined {
  const isDefault = (city: City) => city.division?.code === defaultDivisionCode;
  return operatingCities.find(isDefault) ?? operatingCities[0];
}

/** The city's own tags that have a tab, in the city's order. */
export function selectCityTags(
  { enabledTagIds }: City,
  { postTags }: OperationalConfig,
): PostTagConfig_Item[] {
  return enabledTagIds
    .filter((id) => id !== retiredTagId)
    .map((id) => postTags.find((tag) => tag.id === id && tag.showInFrontPageTabBar))
    .filter((tag) => tag !== undefined)
    .filter(({ choice }) => choice.case !== 'competition');
}

export interface ArrangedCities {
  hotCities: City[];
  foreignCities: City[];
  /** Every city under its letter, from A to Z. */
  letters: { letter: string; cities: City[] }[];
}

export function arrangeCities({
  operatingCities,
  popularCities,
}: OperationalConfig): ArrangedCities {
  const citiesOfLetter = new Map<string, City[]>();
  for (const city of operatingCities) {
    const letter = readLetter(city);
    citiesOfLetter.set(letter, [...(citiesOfLetter.get(letter) ?? []), city]);
  }
  return {
    hotCities: popularCities,
    foreignCities: operatingCities.filter(isForeign),
    letters: [...citiesOfLetter]
      .map(([letter, cities]) => ({ letter, cities }))
      .sort((first, second) => (first.letter < second.letter ? -1 : 1)),
  };
}

const isForeign = ({ division }: City) => (division?.code.length ?? 0) > domesticCodeLength;

const readLetter = ({ pinyinIndex }: City) => pinyinIndex.trim().charAt(0).toUpperCase() || '#';
