/*
 * Checks grouping by person, the club header of the requests, export file names and phone number
 * handling. Most cases compare plain inputs with outputs; the club test alone replaces fetch and
 * changes the shared request context.
 */
import { create } from '@bufbuild/protobuf';
import { expect, it, vi } from 'vitest';
import { requestContext } from '#/data/requestContext';
import {
  CampaignParticipantSchema,
  ParticipantSignInStatus,
} from '#/proto/gen/peltra/participant_pb';
import { findNumberFault, formatCallerNumber } from './callerNumber';
import { groupByPerson, loadParticipants } from './loadParticipants';
import { nameAnswersFile } from './nameAnswersFile';

it('lists each person once, with the number of their tickets', () => {
  const hold = (id: string, participantId: string, status = ParticipantSignInStatus.UN_REMIND) =>
    create(CampaignParticipantSchema, { user: { id }, participantId, status });
  const { SIGNED } = ParticipantSignInStatus;
  // Ann's first ticket is signed and her second is not, so the expected isCheckedIn shows that the
  // first one counts.
  const people = groupByPerson([hold('ann', '1', SIGNED), hold('bob', '2'), hold('ann', '3')]);
  expect(people).toMatchObject([
    { user: { id: 'ann' }, ticketNumber: 2, participantId: '1', isCheckedIn: true },
    { user: { id: 'bob' }, ticketNumber: 1, participantId: '2', isCheckedIn: false },
  ]);
});

it('sends the id of the campaign’s club, whichever club is current', async () => {
  const clubs: (string | null)[] = [];
  vi.stubGlobal('fetch', async (_: string, { headers }: RequestInit) => {
    clubs.push(new Headers(headers).get('X-PELTRA-CLUB-ID'));
    // No bytes at all are a valid protobuf message with default fields, so both lists decode as
    // empty.
    return new Response(new Uint8Array());
  });
  requestContext.initRequestContext('http://peltra.test/api/');
  // Sets a different current club, which the explicit 'own' must override.
  requestContext.setClubIdHeaderValue('another');
  await loadParticipants('walk-1', 'own');
  // Comes before the expectation, so that a failure there doesn't leave fetch replaced.
  vi.unstubAllGlobals();
  // Two entries, one for the participants and one for the waiting list.
  expect(clubs).toEqual(['own', 'own']);
});

// In the second case "../../" becomes one "-", which is then trimmed from the start. Ids with
// nothing left get the fallback name.
it.each([
  ['questionnaire-42', 'questionnaire-42.xlsx'],
  ['../../etc/passwd', 'etc-passwd.xlsx'],
  ['C:\\活动 1?.exe\u0000', 'C-活动-1-exe.xlsx'],
  ['../', '用户信息表.xlsx'],
  ['', '用户信息表.xlsx'],
])('keeps the answers of %j in %s', (id, name) => {
  expect(nameAnswersFile(id)).toBe(name);
});

// The masked number has 11 characters, so it is formatted like a full one, yet it is refused as
// input.
it.each([
  ['13812345678', '138-1234-5678', undefined],
  ['138****5678', '138-****-5678', '请填写正确的手机号'],
  ['23812345678', '238-1234-5678', '请填写正确的手机号'],
  ['10086', '10086', '请填写正确的手机号'],
  ['', '', '请填写输入框内容'],
])('shows %j as %j, and says of it: %s', (number, shown, fault) => {
  expect(formatCallerNumber(number)).toBe(shown);
  expect(findNumberFault(number)).toBe(fault);
});
