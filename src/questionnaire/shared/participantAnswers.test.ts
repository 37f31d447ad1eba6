/*
 * Checks that an answer counts as revealed only after a request for it has succeeded. A stubbed
 * `fetch` decodes each request, notes the sensitive ids in it and can be made to fail.
 */
import { create, fromBinary, toBinary } from '@bufbuild/protobuf';
import { afterEach, expect, it, vi } from 'vitest';
import { requestContext } from '#/data/requestContext';
import {
  GetQuestionnaireRequestSchema,
  GetQuestionnaireResponseSchema,
} from '#/proto/gen/questionnaire_pb';
import { ParticipantAnswersViewModel } from './ParticipantAnswersViewModel';

afterEach(() => vi.unstubAllGlobals());

it('offers to show an answer while it is masked', async () => {
  let isReachable = true;
  const asked: string[][] = [];
  vi.stubGlobal('fetch', async (_: string, { body }: RequestInit) => {
    // A failed request is not noted in `asked`.
    if (!isReachable) throw new TypeError('Failed to fetch');
    const { choice } = fromBinary(GetQuestionnaireRequestSchema, body as Uint8Array);
    asked.push(choice.case === 'clubQueryView' ? choice.value.sensitiveQuestions : []);
    const answer = create(GetQuestionnaireResponseSchema, { questionnaire: {}, isFilled: true });
    return new Response(toBinary(GetQuestionnaireResponseSchema, answer) as BodyInit);
  });
  requestContext.initRequestContext('http://peltra.test/api/');
  const args = { questionnaireId: 'q', participantId: 'p', clubId: 'c' };
  const model = new ParticipantAnswersViewModel(args);
  await model.reloadViewState();

  // The first attempt fails, so the earlier data stays and the id isn't listed as revealed. The
  // button therefore remains, and the same call can be repeated.
  isReachable = false;
  await model.reveal('phone');
  expect(model.viewState.data?.revealedIds).toEqual([]);
  isReachable = true;
  await model.reveal('phone');
  expect(model.viewState.data?.revealedIds).toEqual(['phone']);
  // The first entry is from the initial load, the second from the successful attempt. It holds the
  // id once although `reveal` was called twice with it.
  expect(asked).toEqual([[], ['phone']]);
});
