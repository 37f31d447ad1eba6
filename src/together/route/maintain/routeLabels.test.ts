/*
 * Checks how a route's labels are read, offered, suggested and merged with the user's wishes. One
 * shared route feeds the reading and offering tests, and one shared label state is the starting
 * point of the suggestion cases. The functions under test return new values and leave their input
 * alone, so the cases can share these constants without resetting them.
 */
import { create } from '@bufbuild/protobuf';
import { expect, it } from 'vitest';
import { GetRouteConfigResponseSchema, RouteSchema } from '#/proto/gen/route_pb';
import {
  applyWishes,
  offerLabels,
  type RouteLabels,
  readRouteLabels,
  suggestLabels,
} from './routeLabels';

/**
 * The second category mixes a label without an id with one that has an id. The split must
 * therefore follow the id, not the category or its userCustom choice.
 */
const route = create(RouteSchema, {
  categoryId: 'hiking',
  categories: [
    { name: '风景', labels: [{ id: 'lake', text: '湖景' }] },
    {
      name: '大家写的',
      labels: [{ text: '有猫' }, { id: 'own-7', text: '好拍' }],
      choice: { case: 'userCustom', value: {} },
    },
  ],
});

it('separates labels with an id from labels that people have written', () => {
  expect(readRouteLabels(route)).toEqual({ ids: ['lake', 'own-7'], ownTexts: ['有猫'] });
});

it("offers labels for the route's category, with sorted groups", () => {
  const label = (text: string, labelGroupId = '', categoryIds = ['hiking']) => ({
    id: text,
    text,
    labelGroupId,
    categoryIds,
  });
  // The groups are declared against their sort order. The last group has no labels and the last
  // category has none for hiking, so both have to vanish from the result.
  const config = create(GetRouteConfigResponseSchema, {
    labelCategories: [
      { name: '风景', labels: [label('湖景'), label('小店', '', ['cityWalk'])] },
      {
        name: '路',
        labels: [label('陡坡', 'care'), label('土路', 'ground')],
        labelGroups: [
          { id: 'care', name: '要留心', sort: 2 },
          { id: 'ground', name: '路面', sort: 1 },
          { id: 'none', name: '夜里', sort: 3 },
        ],
      },
      { name: '街上', labels: [label('咖啡', '', ['cityWalk'])] },
    ],
  });
  // Flattens each category to its name and one "group:labels" string per group. A group without a
  // name gives a string that starts with a colon.
  const offered = offerLabels(config, route).map(({ name, groups }) => [
    name,
    ...groups.map((group) => `${group.name}:${group.labels.map(({ text }) => text)}`),
  ]);
  expect(offered).toEqual([
    ['风景', ':湖景'],
    ['路', '路面:土路', '要留心:陡坡'],
  ]);
});

const before: RouteLabels = { ids: ['lake', 'hill'], ownTexts: ['有猫'] };

// Ids that stay switched on are expected in addedLabelIds too, in sorted order: lake, hill and
// dusk become dusk, hill, lake.
it.each<[string, RouteLabels, object]>([
  ['nothing', before, { isChanged: false }],
  [
    'a label switched on',
    { ...before, ids: ['lake', 'hill', 'dusk'] },
    { isChanged: true, addedLabelIds: ['dusk', 'hill', 'lake'], removedLabelIds: [] },
  ],
  [
    'a label switched off',
    { ...before, ids: ['lake'] },
    { isChanged: true, addedLabelIds: ['lake'], removedLabelIds: ['hill'] },
  ],
  [
    'one written label in place of another',
    { ...before, ownTexts: ['有狗'] },
    { isChanged: true, addedUserCustomLabels: ['有狗'], removedUserCustomLabels: ['有猫'] },
  ],
])('suggests %s', (_, after, suggestion) => {
  // Compares only the fields that a case lists.
  expect(suggestLabels(before, after)).toMatchObject(suggestion);
});

// In the second case lake is dropped, hill and shade stay because there is no wish for them, and
// dusk is appended. In the third both wishes are fulfilled already, so dusk isn't added twice.
it.each<[string, readonly string[], readonly string[]]>([
  ['nobody', ['lake', 'hill'], ['hill', 'dusk']],
  ['others', ['lake', 'hill', 'shade'], ['hill', 'shade', 'dusk']],
  ['others in the same way', ['hill', 'dusk'], ['hill', 'dusk']],
])("applies the user's wishes to labels that %s changed since", (_, labels, result) => {
  expect(applyWishes(labels, { lake: false, dusk: true })).toEqual(result);
});
