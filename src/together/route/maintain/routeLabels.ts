import type { GetRouteConfigResponse, Route, Route_Label } from '#/proto/gen/route_pb';

/** The labels of a route, chosen by people who have walked it. */
export interface RouteLabels {
  ids: readonly string[];
  /** Labels written by users, without an id. */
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

/** The labels for the route's category. Labels without a group are in a group without a name. */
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

/** The labels that the user has switched on or off. Changes of other users to the remaining labels are kept. */
export type LabelWishes = Readonly<Record<string, boolean>>;

export const applyWishes = (labels: readonly string[], wishes: LabelWishes): readonly string[] => [
  ...labels.filter((label) => wishes[label] !== false),
  ...Object.keys(wishes).filter((label) => wishes[label] && !labels.includes(label)),
];

/** Builds the suggestion for the backend's reviewers. `isChanged` is false when the labels are the same. */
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
    // Sending a label that the route already has confirms it.
    addedLabelIds: [...after.ids].sort(),
    removedLabelIds,
    addedUserCustomLabels,
    removedUserCustomLabels,
  };
}
