import { expect, it } from 'vitest';
import {
  kindOfConversationId,
  stripConversationPrefix,
  toC2cConversationId,
  toGroupConversationId,
  toImConversationId,
} from './conversationIds';

it.each([
  ['c2c_im-lin', 'chat', 'im-lin', 'c2c_im-lin'],
  ['group_party-1', 'groupChat', 'party-1', 'group_party-1'],
  ['tim_7', 'chat', 'tim_7', 'c2c_tim_7'],
  ['party-1', 'groupChat', 'party-1', 'group_party-1'],
  ['', 'groupChat', '', ''],
])('reads the conversation id "%s"', (id, kind, bare, whole) => {
  expect(kindOfConversationId(id)).toBe(kind);
  expect(stripConversationPrefix(id)).toBe(bare);
  expect(toImConversationId(id)).toBe(whole);
});

it('adds no second prefix', () => {
  expect(toC2cConversationId('c2c_im-lin')).toBe('c2c_im-lin');
  expect(toGroupConversationId('group_party-1')).toBe('group_party-1');
  expect(toC2cConversationId('')).toBe('');
});
