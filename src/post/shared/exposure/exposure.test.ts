/*
 * Checks which id a card is reported under and when a failed report is tried again. Only `fetch`
 * is replaced, so requests pass through the real client and retry code, and the test decodes the
 * bytes that were sent.
 */
import { fromBinary } from '@bufbuild/protobuf';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { requestContext } from '#/data/requestContext';
import { ReportExposureRequestSchema } from '#/proto/gen/peltra/campaign_reading_pb';
import { exposureItemOf, reportExposure } from './exposure';

const fetch = vi.fn();

// The tests share one mock, so calls and answers of the previous test must be cleared first.
beforeEach(() => {
  fetch.mockReset();
  vi.stubGlobal('fetch', fetch);
  requestContext.initRequestContext('http://peltra.test/api/');
});
afterEach(() => vi.unstubAllGlobals());

test.each([
  [
    { postId: 'p1', campaignId: 'c1' },
    { case: 'postId', value: 'p1' },
  ],
  [
    { postId: '', campaignId: 'c1' },
    { case: 'campaignId', value: 'c1' },
  ],
])('reports the card %j after a failed try', async (card, choice) => {
  fetch.mockRejectedValueOnce(new TypeError('Failed to fetch'));
  fetch.mockResolvedValue(new Response());
  const item = exposureItemOf(card);
  if (item) reportExposure(item);
  // `reportExposure` returns nothing to wait for, so the test polls until the second call, the
  // retry, has been made.
  await vi.waitFor(() => expect(fetch).toHaveBeenCalledTimes(2), 4000);
  const body = fetch.mock.lastCall?.[1].body;
  expect(fromBinary(ReportExposureRequestSchema, body).choice).toEqual(choice);
});

test('does not retry a report after the session has ended', async () => {
  requestContext.setApiToken('t1');
  // Changes the token during the request and then fails it, so the retry would belong to another
  // session.
  fetch.mockImplementation(async () => {
    requestContext.setApiToken('t2');
    throw new TypeError('Failed to fetch');
  });
  // The log line is the sign that the report has been given up. Counting calls before it could
  // miss a later retry.
  const end = vi.spyOn(console, 'debug').mockImplementation(() => {});
  reportExposure({ kind: 'post', id: 'p1' });
  await vi.waitFor(() => expect(end).toHaveBeenCalled());
  expect(fetch).toHaveBeenCalledOnce();
});

test('does not report a card without an id', () => {
  expect(exposureItemOf({ postId: '', campaignId: undefined })).toBeUndefined();
});
