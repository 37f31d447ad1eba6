/*
 * Checks how two diverging edits of one published campaign are merged, and which lost changes are
 * reported to the user. Small builders make campaigns that differ from a shared baseline only in
 * the fields a case names. Two tables then feed these versions to `carryOver`, which must return
 * the merged campaign, and to `nameConflicts`, which must return display names in order. Some rows
 * add a fourth version, the request whose answer was lost; without it, both functions fall back to
 * the baseline.
 */
import { expect, it } from 'vitest';
import { newMediaItem } from '#/platform/media/mediaItem';
import {
  type CampaignDraft,
  type CampaignGroupDraft,
  newCampaignDraft,
  newCampaignGroup,
  type PublishedCampaign,
} from './campaignDraft';
import { carryOver, nameConflicts } from './carryOver';

/**
 * Months count from zero, so 4 is May. The time is local.
 */
const on = (day: number, hour = 9) => new Date(2026, 4, day, hour);
/**
 * Earlier than the starts and deadlines in the cases, so none of them has passed yet.
 */
const now = on(1);

/**
 * The id doubles as the name, which is why conflicts are expected as 'a'. It also replaces the
 * random UUID, without which the versions of a group couldn't be matched.
 */
const groupOf = (id: string, fields: Partial<CampaignGroupDraft> = {}): CampaignGroupDraft => ({
  ...newCampaignGroup(id),
  id,
  isNew: false,
  price: 5000,
  headcount: 10,
  joinDeadline: on(10),
  ...fields,
});

const a = groupOf('a');
const b = groupOf('b');
/**
 * Shares name, price and headcount with `arrived`, but not the id. Those three values are how
 * `carryOver` recognises a new group that the backend has already created.
 */
const added = groupOf('new', { isNew: true, name: '加一组' });
const arrived = groupOf('c', { name: '加一组' });

function campaign(
  draft: Partial<CampaignDraft> = {},
  groups: CampaignGroupDraft[] = [a, b],
  pictures = ['p1'],
): PublishedCampaign {
  // The same moment as the default deadline in `groupOf`, so moving the start to an earlier day
  // also affects the groups' deadlines.
  const start = on(10);
  return {
    draft: { ...newCampaignDraft(), title: '夜跑', start, end: on(10, 12), ...draft },
    groups,
    loadedMedia: pictures.map((objectId) => ({ objectId, item: newMediaItem('image', {}) })),
  };
}

const before = campaign();
/**
 * Start and end move together and stay three hours apart, since the merge takes both from one
 * side.
 */
const moved = { start: on(12), end: on(12, 12) };

// Each row has a title, the versions and optionally the lost request. In the deadline row, 'a'
// closes on day 9, one day before the start on day 10. The start moves to day 5, so the deadline
// becomes day 4, while 'b' keeps the loaded day 5. In the row with the request that arrived, the
// title there equals the one sent, so it counts as this user's own, and the title since changed
// back wins.
it.each<[string, Record<'mine' | 'present' | 'expected', PublishedCampaign>, PublishedCampaign?]>([
  [
    'another field of somebody else',
    {
      mine: campaign({ title: '夜跑九溪' }),
      present: campaign(moved, [a, groupOf('b', { price: 6000 })], ['p1', 'p2']),
      expected: campaign(
        { title: '夜跑九溪', ...moved },
        [a, groupOf('b', { price: 6000 })],
        ['p1', 'p2'],
      ),
    },
  ],
  [
    'another field of the same group',
    {
      mine: campaign({}, [groupOf('a', { headcount: 12 }), b], ['p3']),
      present: campaign({}, [groupOf('a', { price: 6000 }), b], ['p2']),
      expected: campaign({}, [groupOf('a', { headcount: 12, price: 6000 }), b], ['p3']),
    },
  ],
  [
    'a picture added here, without the one that was removed there',
    {
      mine: campaign({}, [a, b], ['p1', 'p2']),
      present: campaign({}, [a, b], []),
      expected: campaign({}, [a, b], ['p2']),
    },
  ],
  [
    'the day here, the end there: a campaign keeps the length that somebody chose',
    {
      mine: campaign(moved),
      present: campaign({ end: on(10, 18) }),
      expected: campaign(moved),
    },
  ],
  [
    'groups deleted and added on both sides',
    {
      mine: campaign({}, [a, added]),
      present: campaign({}, [b, groupOf('d')]),
      expected: campaign({}, [groupOf('d'), added]),
    },
  ],
  [
    'a deadline here, an earlier start there',
    {
      mine: campaign({}, [groupOf('a', { joinDeadline: on(9) }), b]),
      present: campaign({ start: on(5), end: on(6) }, [
        groupOf('a', { joinDeadline: on(5) }),
        groupOf('b', { joinDeadline: on(5) }),
      ]),
      expected: campaign({ start: on(5), end: on(6) }, [
        groupOf('a', { joinDeadline: on(4) }),
        groupOf('b', { joinDeadline: on(5) }),
      ]),
    },
  ],
  [
    'an unanswered try that arrived, and what was corrected since',
    {
      mine: campaign({}, [a, { ...added, price: 5500 }]),
      present: campaign({ title: '夜跑九溪' }, [a, arrived], ['p2']),
      expected: campaign({}, [a, { ...arrived, price: 5500 }]),
    },
    campaign({ title: '夜跑九溪' }, [a, added], ['p2']),
  ],
  [
    'an unanswered try that never arrived',
    {
      mine: campaign({ title: '夜跑九溪' }, [a, added]),
      present: campaign(),
      expected: campaign({ title: '夜跑九溪' }, [a, added]),
    },
    campaign({ title: '夜跑九溪' }, [a, added]),
  ],
])('carries over %s', (_, { mine, present, expected }, sent) => {
  expect(carryOver({ before, mine, present, sent }, now)).toEqual(expected);
});

const renamed = campaign({ title: '夜跑九溪' });
/**
 * The address is empty because conflicts compare places without it: '西门' filled in on publishing
 * must not look like somebody else's change.
 */
const place = { name: '西门', address: '', latitude: 30.2, longitude: 120.1 };

// Names of campaign fields come before those of groups. A group's deadline counts only if the
// present start equals the baseline's or this side's. With the start moved there from day 10 to
// day 12, the differing deadlines 5 and 12 are therefore not reported.
it.each<[string, Record<'mine' | 'present', PublishedCampaign>, string[], PublishedCampaign?]>([
  ['different things', { mine: renamed, present: campaign(moved) }, []],
  [
    'different fields of a group',
    {
      mine: campaign({}, [groupOf('a', { headcount: 12 }), b]),
      present: campaign({}, [groupOf('a', { price: 6000 }), b]),
    },
    [],
  ],
  ['the same in the same way', { mine: renamed, present: renamed }, []],
  [
    'the same in two ways',
    {
      mine: campaign({ title: '夜跑九溪' }, [groupOf('a', { price: 1 }), b]),
      present: campaign({ title: '晨跑' }, [groupOf('a', { price: 2 }), b]),
    },
    ['活动标题', 'a'],
  ],
  [
    'a group without a name',
    {
      mine: campaign({}, [groupOf('a', { name: '', price: 1 })]),
      present: campaign({}, [groupOf('a', { name: '', price: 2 })]),
    },
    ['第一组'],
  ],
  [
    'a deadline',
    {
      mine: campaign({}, [groupOf('a', { joinDeadline: on(4) })]),
      present: campaign({}, [groupOf('a', { joinDeadline: on(5) })]),
    },
    ['a'],
  ],
  [
    'a deadline, after a new start here',
    {
      mine: campaign(moved, [groupOf('a', { joinDeadline: on(12) })]),
      present: campaign({}, [groupOf('a', { joinDeadline: on(5) })]),
    },
    ['a'],
  ],
  [
    'only a deadline, after a new start there',
    {
      mine: campaign({}, [groupOf('a', { joinDeadline: on(5) })]),
      present: campaign(moved, [groupOf('a', { joinDeadline: on(12) })]),
    },
    [],
  ],
  [
    'a place without an address, published by an unanswered try',
    {
      mine: campaign({ location: { ...place, name: '东门' } }),
      present: campaign({ location: { ...place, address: '西门' } }),
    },
    [],
    campaign({ location: place }),
  ],
  [
    'by an unanswered try that arrived, and corrected since',
    { mine: campaign({ title: '晨跑' }), present: renamed },
    [],
    renamed,
  ],
  [
    'after an unanswered try by somebody else',
    { mine: renamed, present: campaign({ title: '晨跑' }) },
    ['活动标题'],
    renamed,
  ],
])('names the lost changes of %s', (_, { mine, present }, names, sent) => {
  // `before` serves as the last loaded version. If a row has no lost request, `unanswered` is
  // undefined and the baseline takes its place.
  expect(nameConflicts({ ...mine, published: before, unanswered: sent }, present)).toEqual(names);
});
