// @vitest-environment happy-dom
import { useState } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { RoomChatMessage } from '#contract/loungeHub.ts';
import { leave, press, see, show } from '#core/testing/screen.ts';
import { fakeSession } from '../testing/fakeSession.ts';
import { RoomChatPanel } from './RoomChatPanel.tsx';

const ROW = 20;
const message = (id: number): RoomChatMessage => ({
  id,
  userId: 'maya',
  content: `number ${id}`,
  sentAt: '2026-12-31T20:00:00Z',
});
const messages = (first: number, last: number) =>
  Array.from({ length: last - first + 1 }, (_, index) => message(first + index));

const log = () => document.querySelector<HTMLElement>('[role=log]') as HTMLElement;
const rows = () => [...document.querySelectorAll<HTMLElement>('[data-room-message]')];

/** A log of five rows in view, one below the other. */
beforeEach(() => {
  vi.spyOn(HTMLElement.prototype, 'getBoundingClientRect').mockImplementation(function (this: HTMLElement) {
    const top = this === log() ? 0 : rows().indexOf(this) * ROW - log().scrollTop;
    return new DOMRect(0, top, 100, this === log() ? 5 * ROW : ROW);
  });
  vi.spyOn(HTMLElement.prototype, 'scrollHeight', 'get').mockImplementation(() => rows().length * ROW);
  vi.spyOn(HTMLElement.prototype, 'clientHeight', 'get').mockReturnValue(5 * ROW);
});
afterEach(() => {
  leave();
  vi.restoreAllMocks();
});

test('the log stays where it is read while older messages come, and opens with the newest', async () => {
  let add: (more: readonly RoomChatMessage[]) => void = () => undefined;
  const { session } = fakeSession({
    loadOlderChat: async () => {
      add(messages(1, 50));
      return 50;
    },
  });
  show(() => {
    const [said, setSaid] = useState<readonly RoomChatMessage[]>(messages(51, 100));
    add = more => setSaid([...said, ...more].toSorted((a, b) => a.id - b.id));
    return <RoomChatPanel session={session} messages={said} usersById={new Map()} userId="sam" />;
  });
  await press('Room chat');
  await see('number 100');
  expect(log().scrollTop).toBe(50 * ROW);

  log().scrollTop = 7 * ROW;
  log().dispatchEvent(new Event('scroll'));
  await press('Load older messages');
  await see('number 1');
  await vi.waitFor(() => expect(log().scrollTop).toBe(57 * ROW));
  add([message(101)]);
  await see('number 101');
  expect(log().scrollTop).toBe(57 * ROW);

  await press('Hide room chat');
  await press('Room chat');
  await see('number 101');
  expect(log().scrollTop).toBe(101 * ROW);
});
