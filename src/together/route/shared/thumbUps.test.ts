/*
 * Tests that thumbs-ups look the same on all cards of a report and that taps lead to the right
 * calls. The client is a fake that records each call and then returns whatever `answer` gives, so
 * a test can make requests fail. The choices live in the tested module and outlast a test; running
 * the captured log-out steps clears them.
 */
import { create } from '@bufbuild/protobuf';
import { beforeEach, expect, it, vi } from 'vitest';
import { ListIntelligenceResponse_ItemSchema } from '#/proto/gen/route_pb';
import { registerService } from '#/services/locator';
import { AppSession } from '#/services/session';
import { readThumbUps, toggleThumbUp } from './thumbUps';

const calls: string[] = [];
/**
 * Not emptied between tests: the module registers its step just once, at the first toggle, and
 * later tests need it again.
 */
const logoutSteps: (() => Promise<unknown>)[] = [];
let answer: () => Promise<object>;

vi.mock('#/data/clients', () => ({
  thumbUpClient: () => ({
    callCreateThumbUp: () => answerCall('give'),
    callDeleteThumbUp: () => answerCall('take back'),
  }),
}));

function answerCall(name: string): Promise<object> {
  calls.push(name);
  return answer();
}

registerService(AppSession, {
  beforeLogout: (step: () => Promise<unknown>) => logoutSteps.push(step),
} as unknown as AppSession);

/** A report from an answer before or after the user's thumbs-up. */
const newItem = (thumbUpCount: number, hasThumbUp: boolean) =>
  create(ListIntelligenceResponse_ItemSchema, {
    intelligence: { id: 'bridge' },
    thumbUpCount,
    hasThumbUp,
  });

beforeEach(async () => {
  calls.length = 0;
  answer = async () => ({});
  // Does nothing before the first test, as no step is registered yet.
  await Promise.all(logoutSteps.map((leave) => leave()));
});

it('shows the same for old and new answers, and removes a thumbs-up that was given on another card', async () => {
  const [old, fresh] = [newItem(2, false), newItem(3, true)];
  await toggleThumbUp(old);
  // The old answer counts 2 + 1 - 0 = 3, the fresh one 3 + 1 - 1 = 3, because its count already
  // includes the user.
  expect([old, fresh].map(readThumbUps)).toEqual([
    { hasOwn: true, count: 3 },
    { hasOwn: true, count: 3 },
  ]);
  // The old item still says `hasThumbUp: false`, so taking back shows that the stored choice
  // decides and not the item.
  await toggleThumbUp(old);
  expect(calls).toEqual(['give', 'take back']);
  expect([old, fresh].map(readThumbUps)).toEqual([
    { hasOwn: false, count: 2 },
    { hasOwn: false, count: 2 },
  ]);
});

it('sends one call for two quick taps, and changes nothing when it fails', async () => {
  answer = async () => {
    throw new Error('no network');
  };
  const item = newItem(0, false);
  // The first call marks the report as running before it waits, so the second returns at once.
  await Promise.all([toggleThumbUp(item), toggleThumbUp(item)]);
  expect(calls).toEqual(['give']);
  expect(readThumbUps(item)).toEqual({ hasOwn: false, count: 0 });
});

it("forgets the user's thumbs-ups at the log-out", async () => {
  const item = newItem(0, false);
  await toggleThumbUp(item);
  await Promise.all(logoutSteps.map((leave) => leave()));
  // The item itself was not changed, so its own values show again once the choice is forgotten.
  expect(readThumbUps(item)).toEqual({ hasOwn: false, count: 0 });
});
