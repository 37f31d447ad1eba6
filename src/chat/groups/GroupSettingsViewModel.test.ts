/*
 * Checks how `GroupSettingsViewModel` recovers from failed calls: loading members in pages, and
 * leaving a group. The chat service and the party client are replaced by stubs, while the view
 * model, its paging and the decoding of the group attribute run for real. `openSettings` performs
 * the first load that both tests start from.
 */
import { create, toBinary } from '@bufbuild/protobuf';
import { base64Encode } from '@bufbuild/protobuf/wire';
import { beforeEach, expect, it, vi } from 'vitest';
import { partnerClient } from '#/data/clients';
import { GroupExtendAttrSchema } from '#/proto/gen/im_pb';
import { ListAttendeesResponseSchema } from '#/proto/gen/partner_pb';
import { ImService } from '#/services/imService';
import { clearServices, registerService } from '#/services/locator';
import { showConfirmDialog } from '#/widgets/dialog/confirmDialog';
import { GroupSettingsViewModel } from './GroupSettingsViewModel';

vi.mock('#/data/clients');
vi.mock('#/widgets/dialog/confirmDialog');
vi.mock('#/widgets/toast/toasts', () => ({
  showTextToast: vi.fn(),
  // Hands the action through unchanged, so the model still receives its real outcome.
  showLoadingWhile: (_: string, action: Promise<unknown>) => action,
}));

/**
 * Encoded as the chat server would deliver it, so `load` has to decode the party id 'walk' from
 * the attribute and does not take it from the conversation id.
 */
const partyRef = { entityRef: { choice: { case: 'partnerPartyId' as const, value: 'walk' } } };
const extendAttr = base64Encode(
  toBinary(GroupExtendAttrSchema, create(GroupExtendAttrSchema, partyRef)),
);

const chat = {
  userId: 'im-me',
  getGroup: async () => ({ code: 0, description: '', data: { extendAttr, ownerUserId: 'im-0' } }),
  deleteConversation: vi.fn(async () => ({ code: 0, description: '' })),
  addListener: () => () => {},
};

/** A group of 120 people. The cursor is the index of the next one. */
const party = {
  callListAttendees: vi.fn(async (request: { pagination: { cursor: string; limit: number } }) => {
    const { cursor, limit } = request.pagination;
    // With cursor 10 and limit 50, `end` is 60 and becomes the next cursor. From 110 it is capped
    // at 120, and the empty cursor ends the paging.
    const end = Math.min(Number(cursor) + limit, 120);
    const numbers = Array.from({ length: end - Number(cursor) }, (_, i) => Number(cursor) + i);
    return create(ListAttendeesResponseSchema, {
      items: numbers.map((number) => ({ attendee: { id: `${number}` } })),
      nextCursor: end < 120 ? `${end}` : '',
    });
  }),
  callLeaveParty: vi.fn(),
};

beforeEach(() => {
  // Clears the recorded calls but keeps the paging implementation of `callListAttendees`.
  vi.clearAllMocks();
  clearServices();
  registerService(ImService, { openChat: async () => chat } as unknown as ImService);
  vi.mocked(partnerClient).mockReturnValue(party as never);
  // 'right' is the answer that the view model takes as consent.
  vi.mocked(showConfirmDialog).mockResolvedValue('right');
});

async function openSettings() {
  const model = new GroupSettingsViewModel('group_party-walk');
  await model.reloadViewState();
  const group = model.viewState.data;
  // Reports why the load failed, and lets the tests use `group` without further checks.
  if (!group) throw new Error(model.viewState.message);
  return { model, group };
}

it('a retry continues with the failed page of members', async () => {
  const { model, group } = await openSettings();
  expect(group).toMatchObject({ partyId: 'walk', nextCursor: '10' });

  const answer = party.callListAttendees.getMockImplementation() as never;
  // The queued answers are used in order: the page from 10 to 59 arrives, then the next request
  // fails. That is why 60 members remain.
  party.callListAttendees.mockImplementationOnce(answer).mockRejectedValueOnce(new Error('tunnel'));
  await model.showAllMembers();
  expect(model.viewState.data).toMatchObject({ nextCursor: '60', members: { length: 60 } });

  // Starts at cursor 60 and fetches two more pages, 60 to 109 and 110 to 119. The ids prove that
  // none is repeated or skipped.
  await model.showAllMembers();
  const ids = model.viewState.data?.members.map(({ attendeeId }) => Number(attendeeId));
  expect(ids).toEqual(Array.from({ length: 120 }, (_, index) => index));
  expect(model.viewState.data?.nextCursor).toBe('');
});

it('keeps the messages if leaving the group fails', async () => {
  const { model, group } = await openSettings();
  // The stub offers no `callGetParty`, so the check that follows the failed call throws as well
  // and `leaveParty` resolves with false.
  party.callLeaveParty.mockRejectedValueOnce(new Error('tunnel'));
  expect(await model.leaveParty(group)).toBe(false);
  expect(chat.deleteConversation).not.toHaveBeenCalled();

  expect(await model.leaveParty(group)).toBe(true);
  expect(chat.deleteConversation).toHaveBeenCalledExactlyOnceWith('group_party-walk');
});
