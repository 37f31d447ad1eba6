/*
 * Checks which headers a context sends and how the club that was chosen first holds its place. The
 * first test has a context of its own. The second goes through the shared `requestContext`, so
 * each of its steps builds on the club id that the step before has left.
 */
import { expect, test } from 'vitest';
import { RequestContext, requestContext, setCurrentClubHeader } from './requestContext';

test('sends only the headers that are set', () => {
  const context = new RequestContext();
  context.initRequestContext('https://host/api/');
  expect(context.buildRpcHeaders()).toEqual({ 'User-Agent': '' });

  // The spaces show that a token is sent as it stands, untrimmed.
  context.setApiToken(' t ');
  context.setClubIdHeaderValue('c1');
  context.setApiLocale('zh');
  const { urlPrefix, headers } = context.channelForPackage('ov.peltra.route.v1');
  // Comes after the channel was made, so the headers below still carry ' t '.
  context.setApiToken('later');
  expect(urlPrefix).toBe('https://host/api/ov.peltra.route.v1');
  expect(headers).toEqual({
    'User-Agent': '',
    Authorization: ' t ',
    'X-PELTRA-CLUB-ID': 'c1',
    'Accept-Language': 'zh',
  });
});

test('keeps the first club until another one is forced', () => {
  const userState = { currentClubId: '' };
  const sentClub = () => requestContext.buildRpcHeaders()['X-PELTRA-CLUB-ID'];
  setCurrentClubHeader(userState, 'c1');
  setCurrentClubHeader(userState, 'c2');
  expect([userState.currentClubId, sentClub()]).toEqual(['c1', 'c1']);
  setCurrentClubHeader(userState, 'c2', { force: true });
  expect([userState.currentClubId, sentClub()]).toEqual(['c2', 'c2']);
  setCurrentClubHeader(userState, undefined, { force: true });
  expect([userState.currentClubId, sentClub()]).toEqual(['', undefined]);
});
