import type { OperationalConfig, PostTagConfig_Item } from '#/proto/gen/peltra/config_pb';
import type { City } from '#/services/cityAndTags';

/** Shanghai, the default while the user's position isn't known. */
const defaultDivisionCode = '310000';
/** This tag has no tab any more, but older cities still list it. */
const retiredTagId = 300;
/** Codes of foreign divisions are longer. */
const domesticCodeLength = 6;

export function selectDefaultCity({ operatingCities }: OperationalConfig): City | undefined {
  const isDefault = (city: City) => city.division?.code === defaultDivisionCode;
  return operatingCities.find(isDefault) ?? operatingCities[0];
}

/** Returns the city's tags that have a tab, in the city's order. */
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
  /** All cities by their first letter, from A to Z. */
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
