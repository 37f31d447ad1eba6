/*
 * Checks how locations are written and read: query values survive the round trip, odd addresses
 * become paths inside the app, and mini-program paths keep spaces and Chinese characters
 * unescaped.
 */
import { expect, it } from 'vitest';
import { parseLocation } from './location';
import { buildMiniProgramPath } from './miniProgramPath';
import { buildRouteLocation } from './routeDef';

it('encodes query values so that they are read back unchanged', () => {
  // These characters would split the query or change in decoding if they were left bare: a `+`,
  // for instance, would be read as a space.
  const clubName = '山 & 海 #1?clubID=2%+';
  const location = buildRouteLocation(
    { prefix: '/', name: 'club_messages' },
    { clubID: '1', clubName, postID: undefined },
  );
  const { path, query } = parseLocation(location);
  expect(path).toBe('/club_messages');
  expect([...query]).toEqual([
    ['clubID', '1'],
    ['clubName', clubName],
  ]);
});

// A browser would take the name after two leading slashes for a host. Here it has to stay part of
// the path.
it.each([
  ['//', '/', '/'],
  ['//?tabIndex=2', '/', '/?tabIndex=2'],
  ['//evil.example/x', '/evil.example/x', '/evil.example/x'],
  ['/post_detail/?postId=p1&campaignId=#top', '/post_detail', '/post_detail?postId=p1&campaignId='],
])('reads %s as a location in this app', (location, path, address) => {
  expect(parseLocation(location)).toMatchObject({ path, address });
});

it('escapes only what would end a value in a mini-program path', () => {
  const query = { club: '山 & 海=100%?#', clubId: '1' };
  expect(buildMiniProgramPath('packages/club/pages/coach/invite/index', query)).toBe(
    'packages/club/pages/coach/invite/index?club=山 %26 海%3D100%25%3F%23&clubId=1',
  );
});
