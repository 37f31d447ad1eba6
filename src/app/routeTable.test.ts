/*
 * Checks how a location of the app becomes the arguments of its page. Each case goes through
 * readArgs, which parses the location, picks the entry of routeTable with the same path and calls
 * that entry's own reader. The tables then pin down what missing, odd or unacceptable query values
 * lead to.
 */
import { expect, it } from 'vitest';
import { parseLocation } from '#/navigation/location';
import { MissingExtraError } from '#/navigation/routeArgs';
import { ClubStatus } from '#/proto/gen/peltra/club_pb';
import { buildMainTabLocation } from './routes';
import { routeTable } from './routeTable';

function readArgs(location: string, extra?: unknown) {
  const { path, query } = parseLocation(location);
  // The prefix and name of a definition are parsed like the location itself, so both paths are
  // compared in the same form.
  const route = routeTable.find((def) => parseLocation(def.prefix + def.name).path === path);
  if (!route) throw new Error(`no route for ${path}`);
  return route.readArgs?.({ location, query, extra });
}

it('has each location once', () => {
  // The lookup in readArgs takes the first match, so a second entry with the same path would never
  // be reached. A duplicate makes the set smaller than the list.
  const paths = routeTable.map((def) => parseLocation(def.prefix + def.name).path);
  expect(new Set(paths).size).toBe(paths.length);
});

// toEqual treats a key that holds undefined like an absent one, so `{ tab: 'peltra' }` also
// matches a result with `action: undefined`.
it.each([
  [buildMainTabLocation('messages'), { tab: 'messages', action: undefined }],
  ['/?tabIndex=7&action={}', { tab: 'peltra' }],
  ['/post_detail?postId=p1', { postId: 'p1', campaignId: '', preview: undefined }],
  ['/create_post?postId=null&action=edit', { action: 'edit' }],
  [
    `/create_post?postId=p&clubStatus=${ClubStatus.ACTIVE}`,
    { postId: 'p', clubStatus: ClubStatus.ACTIVE },
  ],
  ['/place_order?postId=p&campaignId=null&orderId=null', { postId: 'p', campaignId: '' }],
  ['/insurance?campaignID=c&edit=TRUE', { campaignID: 'c', edit: false }],
  [
    '/interaction_webview?pageUrl=https://a.test/x',
    { pageUrl: 'https://a.test/x', showProgress: true, isFromOutside: true },
  ],
  ['/chat_room?convID=party-1&convName=', { convID: 'group_party-1', convName: '' }],
  ['/catch_result', { allowNextCapture: false, petImageUrl: '' }],
  [
    '/catch_result?allowNextCapture=TRUE&petImageUrl=a',
    { allowNextCapture: false, petImageUrl: 'a' },
  ],
  ['/catch_result?allowNextCapture=true', { allowNextCapture: true, petImageUrl: '' }],
  ['/pet_profile_page?sourceTypeStr=x', { petId: '', source: 'other' }],
])('reads the arguments of %s', (location, args) => {
  expect(readArgs(location)).toEqual(args);
});

it.each([
  '/chat_room?convID=c1',
  '/interaction_webview?pageUrl=javascript:alert(1)',
  '/unauth/ov_web_page?title=t&url=data:text/html,x',
  '/preview_path?filePath=file:///etc/passwd',
  '/game',
  '/catch_result_success',
])('refuses %s', (location) => {
  expect(() => readArgs(location)).toThrow();
});

it('accepts the token of a scanned log-in only from the scanner', () => {
  // The query does carry a token here, but the reader takes it from the extra alone, so a link
  // can't supply one.
  expect(() => readArgs('/unauth/scanLoginConfirm?token=stranger')).toThrow(MissingExtraError);
  expect(readArgs('/unauth/scanLoginConfirm', { token: 't' })).toEqual({ token: 't' });
});
