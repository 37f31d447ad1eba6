/*
 * Checks how a query string turns into a tab with an optional action, and how the state object
 * then reports new locations and taps. The query cases call a pure function. The other two tests
 * each build their own state and drive it through its methods, so no test depends on the order of
 * the others.
 */
import { expect, it, vi } from 'vitest';
import { MainTabState } from './MainTabState';
import { readMainTabArgs } from './mainTabArgs';

it.each([
  ['', { tab: 'peltra' }],
  ['tabIndex=1', { tab: 'together' }],
  ['tabIndex=1&action=%7B%22k%22%3A1%7D', { tab: 'together', action: { k: 1 } }],
  ['tabIndex=7&action=%7B%22k%22%3A1%7D', { tab: 'peltra' }],
  ['tabIndex=x', { tab: 'peltra' }],
  ['tabIndex=', { tab: 'peltra' }],
  ['action=%7B%22k%22%3A1%7D', { tab: 'peltra' }],
  ['tabIndex=2&action=%5B1%5D', { tab: 'messages' }],
  ['tabIndex=2&action=broken', { tab: 'messages' }],
])('reads the tab and its action from "%s"', (query, args) => {
  expect(readMainTabArgs(new URLSearchParams(query))).toEqual(args);
});

it('publishes an action once when its location is opened again', () => {
  const model = new MainTabState({ tab: 'peltra' });
  const onAction = vi.fn();
  model.action.subscribe(onAction);

  model.takeArgs({ tab: 'together', action: { k: 1 } });
  expect(model.selection.getValue().current).toBe('together');
  expect(model.action.getValue()).toEqual({ k: 1 });
  model.takeArgs({ tab: 'together', action: { k: 1 } });
  expect(onAction).toHaveBeenCalledTimes(1);

  // Reading a missing key gives undefined as well, so the extra key differs only through the key
  // count, 2 against 1. That is enough for a second notification.
  model.takeArgs({ tab: 'together', action: { k: 1, l: undefined } });
  expect(onAction).toHaveBeenCalledTimes(2);
});

it('detects a second tap on the same tab', () => {
  const model = new MainTabState({ tab: 'peltra' });
  const retappedAfter = (...taps: Parameters<typeof model.recordMainTabTap>[0][]) => {
    for (const tap of taps) model.recordMainTabTap(tap);
    return model.selection.getValue().retapped;
  };
  expect(retappedAfter('messages')).toBeUndefined();
  expect(retappedAfter('messages')).toBe('messages');
  // This tap replaces the remembered tab, so the next tap on 'messages' counts as a first one
  // again.
  expect(retappedAfter('mine')).toBeUndefined();
  expect(retappedAfter('messages')).toBeUndefined();
});
