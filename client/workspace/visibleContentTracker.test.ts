// @vitest-environment happy-dom
import { act } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { Channel } from '#contract/places/servers.ts';
import { useChat } from '#core/messages/chat.ts';
import { useSocial } from '#core/messages/social.ts';
import { useNavigation } from '#core/navigation/navigation.ts';
import { getVisibleConversation } from '#core/notifications/focus.ts';
import { api } from '#core/requests/api.ts';
import { useServerLists } from '#core/servers/serverLists.ts';
import { useServers } from '#core/servers/servers.ts';
import { renderHook } from '#core/testing/renderHook.ts';
import { VisibleContentTracker } from './VisibleContentTracker.tsx';

/**
 * A global of the test environment. The width decides whether the tracker treats the window as a
 * phone.
 */
declare const happyDOM: { setViewport(size: { readonly width: number }): void };

/** The conversation that counts as being read. */
const getReadId = () => useChat.getState().activeId ?? getVisibleConversation();
/**
 * `act` applies the state updates and effects before the next line checks the result.
 */
const leaveWindow = () => act(() => void window.dispatchEvent(new Event('blur')));
const comeBack = () => act(() => void window.dispatchEvent(new Event('focus')));
const wait = (ms: number) => act(() => void vi.advanceTimersByTime(ms));
const openChannel = () => act(() => useNavigation.setState({ homeView: false, drawer: null }));
const openConversation = () =>
  act(() => {
    useNavigation.setState({ homeView: true, drawer: null });
    useSocial.setState({ activeId: 'sam' });
  });
/**
 * Shared by all tests, so the last one clears the earlier calls before it counts.
 */
const releaseMarkedUnread = vi.fn();

let page: ReturnType<typeof renderHook>;
beforeEach(() => {
  // Only timeouts are faked: `wait` decides when the delay after a return is over.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const channels = [{ id: 'sofa', type: 'Text' } as Channel];
  vi.spyOn(api, 'serverChannels').mockResolvedValue(channels);
  vi.spyOn(api, 'serverCategories').mockResolvedValue([]);
  useServers.setState({ currentId: 'porch' });
  useServerLists.setState({ byServer: { porch: { channels } } });
  useNavigation.setState({ selectedChannelId: 'sofa' });
  // Stands in for the real action and only records the id, which `getReadId` then reads.
  useChat.setState({ setActiveChannel: activeId => useChat.setState({ activeId }) });
  useSocial.setState({ markConvoSeen: async () => undefined, releaseMarkedUnread });
  // The tracker has to start in a focused window, since nothing counts as read after a blur.
  window.dispatchEvent(new Event('focus'));
  page = renderHook(VisibleContentTracker);
  openChannel();
});
afterEach(() => {
  page.unmount();
  // The phone test narrows the window, which would otherwise carry over to the next test.
  happyDOM.setViewport({ width: 1024 });
  vi.useRealTimers();
  vi.restoreAllMocks();
});

// After a return, the open conversation counts as read only after 300 ms, but one that is opened
// in the meantime counts at once. At 100 ms `sofa` is still unread, and going to `sam` then means
// that `sofa` is never marked. The second half checks the limit: nothing at 299 ms, `sam` at 300.
test('opening a notification marks its conversation as read, not the one that was open before', () => {
  expect(getReadId()).toBe('sofa');
  leaveWindow();
  expect(getReadId()).toBeNull();
  comeBack();
  wait(100);
  expect(getReadId()).toBeNull();
  openConversation();
  expect(getReadId()).toBe('sam');

  leaveWindow();
  comeBack();
  wait(299);
  expect(getReadId()).toBeNull();
  wait(1);
  expect(getReadId()).toBe('sam');
});

// The same open drawer is checked twice: in the wide window `sofa` still counts as read, at a
// width of 390 it doesn't. `openConversation` closes the drawer, so it has to be opened again
// afterwards.
test('on a phone, a conversation behind an open drawer does not count as read', () => {
  const openDrawer = () => act(() => useNavigation.getState().openDrawer('members'));
  openDrawer();
  expect(getReadId()).toBe('sofa');
  act(() => happyDOM.setViewport({ width: 390 }));
  expect(getReadId()).toBeNull();
  openConversation();
  openDrawer();
  expect(getReadId()).toBeNull();
  act(() => useNavigation.getState().closeDrawers());
  expect(getReadId()).toBe('sam');
});

// Waits the full 300 ms, so that `sam` counts as read again. This alone must not release the mark;
// only going to `sofa` does.
test('a conversation marked as unread stays unread until another one is opened', () => {
  openConversation();
  releaseMarkedUnread.mockClear();
  leaveWindow();
  comeBack();
  wait(300);
  expect(releaseMarkedUnread).not.toHaveBeenCalled();
  openChannel();
  expect(releaseMarkedUnread).toHaveBeenCalledOnce();
});
