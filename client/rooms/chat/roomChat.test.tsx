// @vitest-environment happy-dom
import { type ComponentProps, useState } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { RoomChatMessage } from '#contract/loungeHub.ts';
import type { PublicUser } from '#contract/people/session.ts';
import { blocks } from '#core/people/blocks.ts';
import { Failure } from '#core/requests/failure.ts';
import { click, fill, findField, getScreenText, render, unmount, waitForText } from '#core/testing/screen.ts';
import { fakeSession } from '../testing/fakeSession.ts';
import { RoomChatPanel } from './RoomChatPanel.tsx';

/**
 * Every row gets this height in pixels, so a `scrollTop` of 7 * ROW puts the row with index 7 at
 * the top edge.
 */
const ROW = 20;
const message = (id: number): RoomChatMessage => ({
  id,
  userId: 'maya',
  content: `number ${id}`,
  sentAt: '2026-12-31T20:00:00Z',
});
const messages = (first: number, last: number) =>
  Array.from({ length: last - first + 1 }, (_, index) => message(first + index));

/**
 * The cast hides that the result is null while no log is in the page. The `checkVisibility` mock
 * below compares it with null.
 */
const log = () => document.querySelector<HTMLElement>('[role=log]') as HTMLElement;
const rows = () => [...document.querySelectorAll<HTMLElement>('[data-room-message]')];

const Panel = (props: Pick<ComponentProps<typeof RoomChatPanel>, 'session' | 'messages'>) => (
  <RoomChatPanel {...props} usersById={new Map()} userId="sam" />
);

/** Makes the log as high as five messages. */
beforeEach(() => {
  // The test DOM does no layout, so positions are computed from the row's index. With `scrollTop`
  // at 140, the row with index 7 has its top at 0 and the row with index 57 at 1000.
  vi.spyOn(HTMLElement.prototype, 'getBoundingClientRect').mockImplementation(function (this: HTMLElement) {
    const top = this === log() ? 0 : rows().indexOf(this) * ROW - log().scrollTop;
    return new DOMRect(0, top, 100, this === log() ? 5 * ROW : ROW);
  });
  // Counted from the rows present at the time of reading, so it grows from 1000 to 2000 when 50
  // older messages are added.
  vi.spyOn(HTMLElement.prototype, 'scrollHeight', 'get').mockImplementation(() => rows().length * ROW);
  vi.spyOn(HTMLElement.prototype, 'clientHeight', 'get').mockReturnValue(5 * ROW);
});
afterEach(() => {
  unmount();
  vi.restoreAllMocks();
});

test('keeps the scroll position while older messages load, and opens at the newest message', async () => {
  // Replaced on each render below, so that the fake session and the test can both change the
  // listed messages.
  let add: (more: readonly RoomChatMessage[]) => void = () => undefined;
  const { session } = fakeSession({
    loadOlderChat: async () => {
      // Adds the messages before the load resolves, while `useRoomHistory` still holds the anchor
      // that it saved when the load began.
      add(messages(1, 50));
      return 50;
    },
  });
  render(() => {
    const [listed, setListed] = useState<readonly RoomChatMessage[]>(messages(51, 100));
    // Sorting puts 1 to 50 before 51 to 100. That changes the first id, by which `useRoomHistory`
    // tells that older messages were added.
    add = more => setListed([...listed, ...more].toSorted((a, b) => a.id - b.id));
    return <Panel session={session} messages={listed} />;
  });
  await click('Room chat');
  await waitForText('number 100');
  // The log opens with `scrollTop` set to `scrollHeight`, which is 1000. A browser would limit it
  // to 900, because 100 pixels are visible, but here the assigned value stays.
  expect(log().scrollTop).toBe(50 * ROW);

  // Leaves 1000 - 140 - 100 = 760 pixels below the visible part. That is more than the 40 within
  // which the log follows new messages, so the scroll event turns following off.
  log().scrollTop = 7 * ROW;
  log().dispatchEvent(new Event('scroll'));
  await click('Load older messages');
  await waitForText('number 1');
  // Message 58 was at the top with index 7 and now has index 57. Its top moved from 0 to 1000, so
  // 1000 is added to 140, which gives 1140.
  await vi.waitFor(() => expect(log().scrollTop).toBe(57 * ROW));
  // A newer message leaves the first id at 1, so no anchor is used. As following is off, the
  // position must not change.
  add([message(101)]);
  await waitForText('number 101');
  expect(log().scrollTop).toBe(57 * ROW);

  // Closing the log turns following on again, so it reopens at the end: 101 rows of 20 pixels are
  // 2020.
  await click('Hide room chat');
  await click('Room chat');
  await waitForText('number 101');
  expect(log().scrollTop).toBe(101 * ROW);
});

test.each([
  ['moves the focus to a text field that appears with it, as while decorating', true],
  ['leaves the focus alone if the text field was already visible', false],
])('opening the log %s', async (_what, isDecorating) => {
  // In the first case, the field counts as visible only once the log exists. In the second, it is
  // visible from the start.
  vi.spyOn(HTMLElement.prototype, 'checkVisibility').mockImplementation(
    () => !isDecorating || log() !== null,
  );
  const { session } = fakeSession({});
  render(() => <Panel session={session} messages={[message(1)]} />);
  const field = await findField('Say something to the room');
  await click('Room chat');
  await waitForText('number 1');
  // Covers both cases: the field must have the focus when `isDecorating` is true, and must not
  // have it otherwise.
  expect(document.activeElement === field).toBe(isDecorating);
});

test('a message that could not be sent returns to the field, before the text typed since', async () => {
  let fail: () => void = () => undefined;
  const sendChat = () =>
    new Promise<void>((_, reject) => {
      // Lets the test choose the moment of the failure, so that more text can be typed while the
      // message is still being sent.
      fail = () => reject(new Failure('unsent', 'Reconnect to the lounge before chatting.'));
    });
  const { session } = fakeSession({ sendChat });
  render(() => <Panel session={session} messages={[]} />);
  await fill('Say something to the room', 'Is that chair free?');
  await click('Send room message');
  // The field is emptied before the sending settles. Waiting for that makes sure that the next
  // text is typed into an empty field.
  await vi.waitFor(async () => expect((await findField('Say something to the room')).value).toBe(''));
  await fill('Say something to the room', 'Or the sofa?');
  fail();
  await waitForText('Reconnect to the lounge before chatting.');
  // The unsent text comes first, joined to the newer text by a space, so neither is lost.
  expect((await findField('Say something to the room')).value).toBe('Is that chair free? Or the sofa?');
});

test('a message that takes long to send does not take the focus from another field, or reopen the log', async () => {
  let arrive: () => void = () => undefined;
  const sendChat = () =>
    new Promise<void>(resolve => {
      // The promise stays pending until the test calls `arrive`, after the focus has moved
      // elsewhere.
      arrive = resolve;
    });
  const { session } = fakeSession({ sendChat });
  render(() => (
    <>
      <Panel session={session} messages={[]} />
      <input aria-label="Message Maya" />
    </>
  ));
  await fill('Say something to the room', 'Is that chair free?');
  await click('Send room message');
  const focused = () => document.activeElement?.getAttribute('aria-label');
  // The chat field gets the focus after the click on the send button. Waiting for it here keeps
  // that move apart from one that the arrival might cause.
  await vi.waitFor(() => expect(focused()).toBe('Say something to the room'));
  // Sending has opened the log without a click on its button, so it has to be hidden first to see
  // whether the arrival reopens it.
  await click('Hide room chat');
  (await findField('Message Maya')).focus();
  arrive();
  // Something that must not happen can't be waited for, so this gives it 50 ms to happen.
  await new Promise(resolve => setTimeout(resolve, 50));
  expect(focused()).toBe('Message Maya');
  expect(getScreenText()).not.toContain('Messages are saved');
});

test('covers messages from blocked people until the user shows them, and does not count them', async () => {
  const maya = { id: 'maya', displayName: 'Maya' } as unknown as PublicUser;
  // The store is shared with the other tests, so the list is emptied again at the end of this one.
  blocks.store.setState({ data: [maya] });
  // One message from the blocked person and one from someone else, so the button must count 1
  // rather than 2.
  const listed = [message(1), { ...message(2), userId: 'noor' }];
  const { session } = fakeSession({});
  render(() => <Panel session={session} messages={listed} />);
  const button = () => document.querySelector('[aria-label="Room chat"]');
  await vi.waitFor(() => expect(button()?.textContent).toBe('1'));
  await click('Room chat');
  await waitForText('Blocked message');
  expect(rows()[0]?.textContent).toBe('Blocked message Show');
  await click('Show');
  await waitForText('number 1');
  blocks.store.setState({ data: [] });
});

test('shows the character count when the text has the maximum length', async () => {
  render(() => <Panel session={fakeSession().session} messages={[]} />);
  await fill('Say something to the room', 'x'.repeat(500));
  await waitForText('500/500');
});
