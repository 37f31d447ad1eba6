import type { GetRouteConfigResponse, Route, Route_Label } from '#/proto/gen/route_pb';

/** What a route is called, by those who have walked it. */
export interface RouteLabels {
  ids: readonly string[];
  /** Labels that people have written themselves have no ids. */
  ownTexts: readonly string[];
}

export interface OfferedLabels {
  name: string;
  iconUrl: string;
  groups: readonly { name: string; iconUrl: string; labels: readonly Route_Label[] }[];
}

export function readRouteLabels({ categories }: Route): RouteLabels {
  const labels = categories.flatMap((category) => category.labels);
  return {
    ids: [...new Set(labels.flatMap(({ id }) => id || []))],
    ownTexts: [...new Set(labels.flatMap(({ id, text }) => (id ? [] : text)))],
  };
}

/** Those that fit the route's category. Labels without a group come as one without a name. */
export function offerLabels(
  { labelCategories }: GetRouteConfigResponse,
  { categoryId }: Route,
): OfferedLabels[] {
  return labelCategories
    .map(({ name, iconUrl, labels, labelGroups }) => {
      const fitting = labels.filter(({ categoryIds }) => categoryIds.includes(categoryId));
      const groups = [...labelGroups]
        .sort((one, other) => one.sort - other.sort)
        .map((group) => ({
          name: group.name,
          iconUrl: group.iconUrl,
          labels: fitting.filter(({ labelGroupId }) => labelGroupId === group.id),
        }));
      const all = groups.length > 0 ? groups : [{ name: '', iconUrl: '', labels: fitting }];
      return { name, iconUrl, groups: all.filter((group) => group.labels.length > 0) };
    })
    .filter(({ groups }) => groups.length > 0);
}

/** Which labels the person has switched on or off. What others change of the rest meanwhile stays. */
export type LabelWishes = Readonly<Record<string, boolean>>;

export const applyWishes = (labels: readonly string[], wishes: LabelWishes): readonly string[] => [
  ...labels.filter((label) => wishes[label] !== false),
  ...Object.keys(wishes).filter((label) => wishes[label] && !labels.includes(label)),
];

/** What the backend's reviewers get; nothing when all is as it was. */
export function suggestLabels(before: RouteLabels, after: RouteLabels) {
  const without = (list: readonly string[], others: readonly string[]) =>
    list.filter((entry) => !others.includes(entry));
  const removedLabelIds = without(before.ids, after.ids);
  const addedUserCustomLabels = without(after.ownTexts, before.ownTexts);
  const removedUserCustomLabels = without(before.ownTexts, after.ownTexts);
  const isChanged =
    without(after.ids, before.ids).length +
      removedLabelIds.length +
      addedUserCustomLabels.length +
      removedUserCustomLabels.length >
    0;
  return {
    isChanged,
    // Those that the route has already are confirmed.
    addedLabelIds: [...after.ids].sort(),
    removedLabelIds,
    addedUserCustomLabels,
    removedUserCustomLabels,
  };
}
