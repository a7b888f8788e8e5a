// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, it, vi } from 'vitest';
import type { ChannelMessage } from '#contract/chat/messages.ts';
import type { PublicUser } from '#contract/people/session.ts';
import { getChannelConversation } from '#core/messages/channelConversation.ts';
import { useChat } from '#core/messages/chat.ts';
import { blocks } from '#core/people/blocks.ts';
import { api } from '#core/requests/api.ts';
import { getChannelAppearance } from '../ChannelChat.tsx';
import { ConversationContext } from '../conversationContext.ts';
import { MessageBody } from '../message/MessageBody.tsx';
import { MessageList } from './MessageList.tsx';

// With `spy`, the real component still renders, and its calls are recorded so that a test can
// count rendered rows.
vi.mock('../message/MessageBody.tsx', { spy: true });

/**
 * The double cast lets a message leave out fields that the type has. The author is never the
 * reader `sam`, so these are messages from someone else.
 */
const createMessage = (id: number) =>
  ({
    id,
    channelId: 'sofa',
    authorId: 'maya',
    authorDisplayName: 'Maya',
    content: `Line ${id}`,
    createdAt: '2026-12-30T18:00:00Z',
    replyToId: null,
    forwardedFromName: null,
    reactions: [],
  }) as unknown as ChannelMessage;

const reply = vi.fn();

/**
 * `act` waits for the frame and applies the React updates made during it, so that assertions after
 * it see the finished page.
 */
const nextFrame = () => act(() => new Promise(requestAnimationFrame));

/** Shows `messages` first, and `loaded` when the history has loaded. Returns a function that closes the list. */
async function open(messages: readonly ChannelMessage[], loaded = messages): Promise<() => void> {
  Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
  // `hasNewest` stays false until `loadHistory` has run. The flag changes before the messages do,
  // so that anything that reacts to the new messages already finds it true.
  let isLoaded = false;
  useChat.setState({
    isCounted: true,
    messages: { sofa: messages },
    hasNewest: () => isLoaded,
    async loadHistory() {
      isLoaded = true;
      useChat.setState({ messages: { sofa: loaded } });
      return true;
    },
    join: async () => undefined,
  });
  const root = createRoot(document.body.appendChild(document.createElement('div')));
  await act(() =>
    root.render(
      <ConversationContext
        value={{
          conversation: getChannelConversation('sofa'),
          appearance: getChannelAppearance({ name: 'the-sofa', backgroundUrl: null }),
        }}
      >
        <MessageList
          ref={null}
          people={new Map()}
          reader={{ id: 'sam', userName: 'sam', displayName: 'Sam' }}
          editingId={null}
          on={{ reply, edit: vi.fn(), write: vi.fn(), jumpTo: vi.fn(), remove: vi.fn() }}
          onOpened={vi.fn()}
          onFollow={vi.fn()}
        />
      </ConversationContext>,
    ),
  );
  // `useHistory` regards a conversation as open only one frame after loading has finished.
  await nextFrame();
  // Tests have to close their list, because they search the whole document and would otherwise
  // find rows of an earlier test.
  return () => act(() => root.unmount());
}

it('renders only the new row when a message arrives, and a placeholder for one that cannot be displayed', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => undefined);
  // Index 2 holds message 3. Its date can't be parsed, which makes this one row fail while the
  // others have to appear as usual.
  const first = Array.from({ length: 20 }, (_, index) => createMessage(index + 1)).with(2, {
    ...createMessage(3),
    createdAt: 'never',
  });
  const close = await open(first);
  expect(document.querySelectorAll('article')).toHaveLength(20);

  expect(document.querySelector('[data-mid="3"]')?.textContent).toBe("This message can't be shown.");

  // Forgets the calls from opening the list. The next state reuses the same 20 message objects, so
  // the one call expected below belongs to message 21.
  vi.mocked(MessageBody).mockClear();
  useChat.setState({ messages: { sofa: [...first, createMessage(21)] } });
  await nextFrame();
  expect(document.querySelectorAll('article')).toHaveLength(21);
  expect(MessageBody).toHaveBeenCalledTimes(1);
  close();
});

it('lets screen readers announce new messages, but not older ones that appear above', async () => {
  // Only timeouts are faked. `requestAnimationFrame` stays real, or else `nextFrame` would never
  // finish.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const messages = Array.from({ length: 30 }, (_, index) => createMessage(index + 1));
  // The list opens with messages 11 to 29. Message 30 then arrives below them, and messages 1 to
  // 10 are added above.
  const close = await open(messages.slice(10, 29));
  const getRows = () => document.querySelectorAll('article').length;
  const getLive = () => document.querySelector('[role="log"]')?.getAttribute('aria-live');
  const wait = () => act(() => vi.advanceTimersByTime(1_000));
  wait();
  useChat.setState({ messages: { sofa: messages.slice(10) } });
  await nextFrame();
  expect([getRows(), getLive()]).toEqual([20, 'polite']);

  useChat.setState({ messages: { sofa: messages } });
  await nextFrame();
  await act(() => document.querySelector<HTMLElement>('[aria-live] button')?.click());
  // Announcements are off just after the older rows have appeared, so that they aren't read out as
  // news. A second later the list is polite again.
  expect([getRows(), getLive()]).toEqual([30, 'off']);
  wait();
  expect(getLive()).toBe('polite');
  close();
  vi.useRealTimers();
});

it('marks the first unread message, even if many arrived live before the others were loaded', async () => {
  const messages = Array.from({ length: 50 }, (_, index) => createMessage(index + 1));
  // With 45 of 50 messages unread, the first five are read and the line belongs above message 6.
  // The list opens without those five, when everything loaded is still unread.
  useChat.setState({ unread: { sofa: 45 } });
  const close = await open(messages.slice(5), messages);
  await nextFrame();
  expect(document.querySelector('[data-mid="6"]')?.textContent).toMatch(/^NEW/);
  close();
  // The store is shared by the tests in this file, and a leftover count would put a NEW line into
  // the next one.
  useChat.setState({ unread: {} });
});

it.each([{ hidden: false }, { hidden: true }])(
  'marks messages that arrive while the user is away (%o), and keeps their rows when the NEW line moves',
  async ({ hidden }) => {
    const background = vi.spyOn(document, 'hidden', 'get').mockReturnValue(hidden);
    // The test page has no layout, so the list needs a made-up height before it can count as
    // scrolled up.
    const height = vi.spyOn(Element.prototype, 'scrollHeight', 'get').mockReturnValue(2000);
    const messages = Array.from({ length: 9 }, (_, index) => createMessage(index + 1));
    const close = await open(messages.slice(0, 3));
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
    // Sets the messages and the unread count in one update, lets time pass, and returns the ids of
    // the rows that start with the NEW line. The default of two seconds is long enough for the
    // line to appear; the first call stops after one, before it does.
    const lineAfter = async (count: number, unread: number, afterMs = 2_000) => {
      act(() => {
        useChat.setState({ messages: { sofa: messages.slice(0, count) } });
        useChat.setState({ unread: { sofa: unread } });
      });
      act(() => vi.advanceTimersByTime(afterMs));
      await nextFrame();
      const rows = [...document.querySelectorAll('[data-mid]')];
      return rows.filter(row => row.textContent?.startsWith('NEW')).map(row => row.getAttribute('data-mid'));
    };
    // The messages may have been read in another window, which the server reports a moment later.
    expect([await lineAfter(4, 1, 1_000), await lineAfter(4, 0)]).toEqual([[], []]);
    expect(await lineAfter(5, 1)).toEqual(['5']);
    const first = document.querySelector('article[data-mid="5"]');
    // The line stays at 5 while message 6 arrives and when everything is read. It moves to 7 only
    // when a new unread message follows.
    expect([await lineAfter(6, 2), await lineAfter(6, 0), await lineAfter(7, 1)]).toEqual([
      ['5'],
      ['5'],
      ['7'],
    ]);
    // The element found earlier must still be in the page. If moving the line had created the row
    // again, this one would be detached.
    expect(first?.isConnected).toBe(true);

    // The messages are read in another window, which has the focus.
    window.dispatchEvent(new Event('blur'));
    expect([await lineAfter(7, 0), await lineAfter(8, 1)]).toEqual([[], ['8']]);

    // The line stays while the user has scrolled up, because they may be reading what they missed.
    const list = document.querySelector('.messages');
    if (!list) throw new Error('There is no list.');
    // At 100 of 2,000 pixels the list is far from its end. The events are sent by hand, in the
    // order in which a mouse wheel causes them.
    list.scrollTop = 100;
    for (const type of ['wheel', 'scroll']) list.dispatchEvent(new Event(type));
    expect([await lineAfter(8, 0), await lineAfter(9, 1)]).toEqual([['8'], ['8']]);
    // Undoes the blur above, so that the window doesn't count as left in later tests.
    window.dispatchEvent(new Event('focus'));
    for (const faked of [background, height]) faked.mockRestore();
    vi.useRealTimers();
    close();
    useChat.setState({ unread: {} });
  },
);

it('starts a reply on a double click on the text of a message, but not on a link in it', async () => {
  // Keeps the link in the message from requesting a real preview.
  vi.spyOn(api, 'unfurl').mockRejectedValue(new Error('There is no preview.'));
  const close = await open([{ ...createMessage(1), content: 'Soup: https://soup.example' }]);
  // The event has to bubble, because React listens at the root and not on the element itself.
  const pressTwice = (kind: string) =>
    document.querySelector(kind)?.dispatchEvent(new MouseEvent('dblclick', { bubbles: true }));
  pressTwice('.text a');
  expect(reply).not.toHaveBeenCalled();
  pressTwice('.text');
  expect(reply).toHaveBeenCalledOnce();
  close();
});

it('keeps a row far above while something is playing in it', async () => {
  // In the background, all new messages get their rows immediately.
  const background = vi.spyOn(document, 'hidden', 'get').mockReturnValue(true);
  const messages = Array.from({ length: 220 }, (_, index) => createMessage(index + 1));
  const close = await open(messages.slice(0, 15));
  // React doesn't know about this video, so it stays connected exactly as long as the row of
  // message 1 does.
  const film = document.createElement('video');
  document.querySelector('[data-mid="1"]')?.append(film);
  const paused = vi.spyOn(film, 'paused', 'get').mockReturnValue(false);
  const receive = (count: number) =>
    act(() => useChat.setState({ messages: { sofa: messages.slice(0, count) } }));
  // 210 rows exceed the maximum of 200, but the playing video keeps them all. Once it is paused,
  // the next messages cut the list to the newest 150, from 71 to 220.
  receive(210);
  expect([film.isConnected, document.querySelectorAll('article').length]).toEqual([true, 210]);
  paused.mockReturnValue(true);
  receive(220);
  expect([film.isConnected, document.querySelectorAll('article').length]).toEqual([false, 150]);
  background.mockRestore();
  close();
});

it('animates a reaction only when it is added to a message on screen', async () => {
  const bounce = vi.spyOn(Element.prototype, 'animate');
  // Creates new message objects each time, so the first step below also shows that replacing a
  // message without changing its reactions animates nothing.
  const given = (...emojis: readonly string[]) => [
    { ...createMessage(1), reactions: emojis.map(emoji => ({ emoji, userIds: ['maya'] })) },
    createMessage(2),
  ];
  const close = await open(given('👍', '🎉'));
  // The spy is not cleared between steps, so these are running totals: only the last step, which
  // adds 🎉 again, animates once.
  const bounced: number[] = [];
  for (const emojis of [['👍', '🎉'], ['👍'], ['👍', '🎉']]) {
    useChat.setState({ messages: { sofa: given(...emojis) } });
    await nextFrame();
    bounced.push(bounce.mock.calls.length);
  }
  expect(bounced).toEqual([0, 0, 1]);
  close();
});

it('hides messages of a blocked person, even in quotes, but not those of someone with the same name', async () => {
  // The quoted name is Maya in all three replies, so the name alone can't decide what is hidden.
  // Reply 5 quotes `maya-2` and stays readable; reply 3 is hidden although the message it quotes
  // isn't loaded.
  const answer = (id: number, replyToId: number) => ({
    ...createMessage(id),
    authorId: 'noor',
    replyToId,
    replyToAuthor: 'Maya',
    replyToContent: `Quoted ${replyToId}`,
  });
  const blocked = { ...createMessage(1), content: 'Out of sight' };
  // The first reply quotes a message that is not loaded.
  const close = await open([
    blocked,
    { ...createMessage(2), authorId: 'maya-2' },
    answer(3, 0),
    answer(4, 1),
    answer(5, 2),
  ]);
  // Blocking happens after the list is open, so rows that are already shown have to change.
  act(() => blocks.store.setState({ data: [{ id: 'maya', displayName: 'Maya' } as PublicUser] }));
  const text = (id: number) => document.querySelector(`[data-mid="${id}"]`)?.textContent;
  expect(text(1)).toBe('Blocked message Show');
  expect([3, 4, 5].map(id => /Blocked message|Quoted \d/.exec(text(id) ?? '')?.[0])).toEqual([
    'Blocked message',
    'Blocked message',
    'Quoted 2',
  ]);
  act(() => document.querySelector<HTMLElement>('[data-mid="1"] button')?.click());
  expect(text(1)).toContain('Out of sight');
  // The focus has to end up on the row, so that keyboard users keep their place after pressing
  // Show.
  expect(document.activeElement?.getAttribute('data-mid')).toBe('1');
  close();
  // Maya writes the messages in the other tests too, and would stay blocked there.
  blocks.store.setState({ data: [] });
});
