// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { DirectMessage } from '#contract/chat/direct.ts';
import type { ChannelMessage } from '#contract/chat/messages.ts';
import { randomItem } from '#rules/random.ts';
import { type LocalServer, startLocalServer } from '../../../localserver/server.ts';
import { type Person, signIn } from '../../../localserver/testPerson.ts';
import { createFaultyConnection, type FaultyConnection } from '../testing/faultyConnection.ts';
import { delayEvents } from '../testing/hubEvents.ts';
import { addOtherPerson, closePage, openPage, signUp } from '../testing/page.ts';
import { runRandomWalk, SEEDS } from '../testing/randomWalk.ts';

/**
 * Direct messages have no channelId, and the answer step uses that to tell the two kinds apart.
 */
type AnyMessage = ChannelMessage | DirectMessage;

/** Maya, who reads, has a bad connection. Sam, who writes and changes messages, has a good one. */
let server: LocalServer;
let connection: FaultyConnection;
let sam: Person;
/** Another device of Maya's. Sending a message from there doesn't mean that she has read the others. */
let phone: Person;
let chat: typeof import('./chat.ts')['useChat'];
let social: typeof import('./social.ts')['useSocial'];
let api: typeof import('../requests/api.ts')['api'];
let channels: readonly string[];
let convo: string;
let focus: typeof import('../notifications/focus.ts');
let stops: readonly (() => void)[];

/** The channel in the workspace. While Maya uses another window, she doesn't see it. */
let shownChannel: string | null;
/**
 * Remembers the channel even while the window is inactive but then gives the store null.
 * checkAgain calls this again with the remembered id, so the channel becomes active once Maya
 * returns.
 */
function show(channelId: string | null): void {
  shownChannel = channelId;
  chat.getState().setActiveChannel(focus.isUserActive() ? channelId : null);
}

beforeEach(async () => {
  shownChannel = null;
  server = await startLocalServer();
  connection = await createFaultyConnection(server);
  openPage(connection);
  await signUp(server, 'maya');
  // These modules are imported here and not at the top, so that their top-level code runs after
  // the page is open and Maya is signed in.
  ({ api } = await import('../requests/api.ts'));
  ({ useChat: chat } = await import('./chat.ts'));
  ({ useSocial: social } = await import('./social.ts'));
  const { useServers } = await import('../servers/servers.ts');
  focus = await import('../notifications/focus.ts');
  sam = await addOtherPerson(server, 'sam');
  phone = await signIn(server, 'maya', 'porch-light');
  const { id } = await useServers.getState().create('Household', '#ff8552');
  await sam.request('POST', '/api/servers/join', { code: (await api.createServerInvite(id)).code });
  await api.createChannel(id, 'garden', 'Text');
  channels = (await api.serverChannels(id)).filter(({ type }) => type === 'Text').map(one => one.id);
  convo = (await api.openDm(sam.id)).id;
  // Does what the views do when the window gains or loses focus: it sets or clears the active
  // channel, and marks the open conversation as seen if Maya is there.
  const checkAgain = () => {
    const { activeId, markConvoSeen } = social.getState();
    show(shownChannel);
    if (activeId && focus.isUserActive()) void markConvoSeen(activeId);
  };
  stops = [
    chat.getState().start(),
    social.getState().start(),
    focus.subscribeUserActive(checkAgain),
    social.subscribe(({ activeId }) => focus.setVisibleConversation(activeId)),
  ];
  // Without this event Maya might not count as active, and nothing she opens would count as seen.
  window.dispatchEvent(new Event('focus'));
  await vi.waitFor(() => expect(chat.getState().ready).toBe(true));
});
afterEach(async () => {
  // The stores stop listening first, so that closing the page and the connection doesn't reach
  // them as further events.
  for (const stop of stops) stop();
  await closePage(server);
  await connection.close();
});

/**
 * Reads a whole chat over Sam's good connection, so the result doesn't depend on Maya's faults.
 * Pages hold up to 50 messages and are put in front of the later ones. With 120 messages the pages
 * have 50, 50 and 20, and the short one ends the loop. With exactly 100, a third, empty page ends
 * it.
 */
async function loadFromServer(chatId: string): Promise<readonly AnyMessage[]> {
  const path = chatId === convo ? `/api/dms/${chatId}/messages` : `/api/channels/${chatId}/messages`;
  const all: AnyMessage[] = [];
  for (;;) {
    const { body } = await sam.request('GET', all[0] ? `${path}?before=${all[0].id}` : path);
    all.unshift(...body);
    if (body.length < 50) return all;
  }
}
const chatsWith = (chatId: string) => (chatId === convo ? social : chat).getState();
/**
 * Undefined means that the chat was never loaded or was dropped, which check treats differently
 * from an empty list.
 */
const loadedIn = (chatId: string): readonly AnyMessage[] | undefined => chatsWith(chatId).messages[chatId];
const unreadIn = (chatId: string) => chatsWith(chatId).unread[chatId] ?? 0;

test.each(SEEDS)(
  'shows the same messages and unread counts as the server despite a bad connection (seed %i)',
  async seed => {
    const chats = [...channels, convo];
    // Sam has one conversation at this point, and the user that his list gives for it is Maya.
    const mayaId = (await sam.request('GET', '/api/dms')).body[0].user.id;
    /**
     * Chats that Maya hasn't scrolled up, so that their end is visible. The values are the functions to
     * call when it no longer is.
     */
    const followed = new Map(chats.map(id => [id, chatsWith(id).markEndVisible(id)]));
    /** For each chat, the newest message that Maya has seen. */
    const seen = new Map<string, number>();
    // Tracks independently of the stores what Maya has had on screen. The channel needs no focus
    // test because show already sets it to null while she is away. A chat that she has scrolled up
    // is skipped, and the maximum keeps the mark from moving back when the newest message is
    // deleted.
    const see = () => {
      for (const id of [chat.getState().activeId, focus.isUserActive() && social.getState().activeId]) {
        if (id && followed.has(id)) seen.set(id, Math.max(seen.get(id) ?? 0, loadedIn(id)?.at(-1)?.id ?? 0));
      }
    };
    // Runs after each change of the stores or of the focus, so a message that is on screen for a
    // moment counts as seen too.
    stops = [...stops, chat.subscribe(see), social.subscribe(see), focus.subscribeUserActive(see)];

    const sendMessage = (chatId: string, text: string, replyTo: number | null = null, { hub } = sam) =>
      chatId === convo
        ? hub.invoke('SendDirectMessage', chatId, text, null, replyTo)
        : hub.invoke('SendMessage', chatId, text, null, replyTo);
    /** Picks one of the messages that the server has now. */
    const pick = async (chatId: string, at: number, isOwn = false) => {
      const held = (await loadFromServer(chatId)).filter(({ authorId }) => !isOwn || authorId === sam.id);
      // With 10 messages and 0.37 this picks index 3. An empty list gives undefined, so callers
      // have to check the result.
      return held[Math.floor(held.length * at)];
    };
    /** Returns a step in which Sam changes a message in a random chat. */
    const change =
      (act: (message: AnyMessage, isDirect: boolean) => Promise<unknown>, isOwn = false) =>
      async (random: () => number) => {
        // Both numbers are drawn before the first await, so the time that requests take can't
        // change which step gets which random number.
        const [chatId, at] = [randomItem(chats as [string], random()), random()];
        const message = await pick(chatId, at, isOwn);
        if (message) await act(message, chatId === convo);
      };
    // Closes the direct conversation too, since Maya looks at one chat at a time here. It isn't
    // awaited, unlike joining and loading the channel.
    const look = (channelId: string) => {
      show(channelId);
      void social.getState().selectConvo(null);
      return Promise.all([chat.getState().join(channelId), chat.getState().loadHistory(channelId)]);
    };

    const { getHub } = await import('../hub/chatHub.ts');
    await chat.getState().join(channels[0] ?? '');
    const firstId = (await loadFromServer(channels[0] ?? ''))[0]?.id ?? 0;
    // The pins of the first channel and of the direct conversation. Missing ones are loaded again on reconnect, like in the
    // view that shows them.
    const getPins = () => [chat.getState().pinned[channels[0] ?? ''], social.getState().pinned[convo]];
    // Errors are swallowed because requests may well fail on the bad connection. The next call
    // tries again for whatever is still missing.
    const loadMissingPins = () => {
      const [pins, directPins] = getPins();
      if (!pins)
        chat
          .getState()
          .loadPins(channels[0] ?? '')
          .catch(() => undefined);
      if (!directPins)
        social
          .getState()
          .loadPins(convo)
          .catch(() => undefined);
    };
    loadMissingPins();
    const { subscribeMissed } = await import('../hub/missed.ts');
    stops = [...stops, subscribeMissed(loadMissingPins)];

    let words = 0;
    // The running number makes each text unique, as in "said 1" and "edited 2", so a lost, doubled
    // or outdated message can't pass for another one. Reactions use these words as well.
    const word = (what = 'said') => {
      words += 1;
      return `${what} ${words}`;
    };
    await runRandomWalk({
      seed,
      rests: 3,
      stepsToRest: 40,
      steps: {
        sendMessage: random => sendMessage(randomItem(chats as [string], random()), word()),
        async flood(random) {
          const chatId = randomItem(chats as [string], random());
          // Sends from 60 to 260 messages, which is always more than one page of 50. With 0.5 it
          // sends 160.
          const count = 60 + 200 * random();
          for (let number = 0; number < count; number += 1) await sendMessage(chatId, word());
        },
        stall(random) {
          // Holds back hub events for up to 300 ms. The step returns at once, so other steps can
          // run while the events wait.
          const { deliver } = delayEvents(getHub());
          setTimeout(deliver, 300 * random());
        },
        answerInThread: () => sendMessage(channels[0] ?? '', word(), firstId),
        answer: change(message =>
          sendMessage('channelId' in message ? message.channelId : convo, word(), message.id),
        ),
        edit: change(
          ({ id }, isDirect) =>
            sam.hub.invoke(isDirect ? 'EditDirectMessage' : 'EditMessage', id, word('edited')),
          true,
        ),
        delete: change(
          ({ id }, isDirect) =>
            isDirect
              ? sam.hub.invoke('DeleteDirectMessage', convo, id)
              : sam.hub.invoke('DeleteMessage', '', id),
          true,
        ),
        react: change(({ id }, isDirect) =>
          sam.hub.invoke(isDirect ? 'AddDirectReaction' : 'AddReaction', id, word()),
        ),
        // In the channel, only Maya can pin messages.
        pin: change(({ id, isPinned }, isDirect) =>
          isDirect ? sam.hub.invoke('PinDirectMessage', id, !isPinned) : chat.getState().pin(id, !isPinned),
        ),
        async markUnread(random) {
          const at = random();
          // Picks one of Sam's messages.
          const message = await pick(convo, at, true);
          // Only loaded messages can be marked as unread.
          if (!message || !loadedIn(convo)?.some(({ id }) => id === message.id)) return;
          // Earlier messages count as read.
          seen.set(convo, Math.max(seen.get(convo) ?? 0, message.id - 1));
          // The seen mark was raised before this request. Marking message 42 puts it at 41 or
          // leaves it higher, so check doesn't expect earlier messages to count as unread.
          await social.getState().markUnread(convo, message.id);
        },
        poll: () => sam.hub.invoke('CreatePoll', channels[0] ?? '', 'Tea?', ['Yes', 'No'], true, null),
        vote: change(async ({ poll }) => {
          // Polls are created in the first channel alone, so for many picked messages this step
          // does nothing.
          if (poll) await sam.hub.invoke('VotePoll', poll.id, poll.options[0]?.id ?? '');
        }),

        lookAtFirst: () => look(channels[0] ?? ''),
        lookAtSecond: () => look(channels[1] ?? ''),
        talk() {
          // Leaves the channel first, so that new messages there aren't taken as seen while the
          // conversation is open.
          show(null);
          return social.getState().selectConvo(convo);
        },
        lookAway() {
          show(null);
          return social.getState().selectConvo(null);
        },
        leaveWindow: () => window.dispatchEvent(new Event('blur')),
        comeBack: () => window.dispatchEvent(new Event('focus')),
        scrollUp(random) {
          const chatId = randomItem(chats as [string], random());
          chatsWith(chatId).keepLoaded(chatId, true);
          // Tells the store that the end is out of view. The entry is then removed, so scrolling
          // up twice doesn't call the same function again.
          followed.get(chatId)?.();
          followed.delete(chatId);
          return chatsWith(chatId).loadOlder(chatId);
        },
        goToEnd() {
          for (const id of chats) {
            chatsWith(id).keepLoaded(id, false);
            if (!followed.has(id)) followed.set(id, chatsWith(id).markEndVisible(id));
          }
          // Changing the map notifies no store, so messages that have just come into view must be
          // recorded by hand.
          see();
        },
        async deleteOwn() {
          // Looks through what the page has loaded, not what the server holds. Without a message
          // of Maya's there, the step does nothing.
          const own = chat.getState().messages[channels[0] ?? '']?.findLast(one => one.authorId === mayaId);
          if (own) await chat.getState().remove(own.channelId, own.id);
        },
        write: () => chat.getState().send(channels[0] ?? '', word('mine')),
        writeOnPhone: random =>
          sendMessage(randomItem(chats as [string], random()), word('mine'), null, phone),

        hang: () => connection.hang(),
        cut: () => connection.cut(),
        loseAnswers: () => connection.loseAnswers(),
        mend: () => connection.mend(),
        delay: random => {
          // The upper limit comes from the seed, but each single delay uses Math.random, so a run
          // with the same seed can still differ in timing.
          const most = 100 * random();
          connection.delayBy(() => most * Math.random());
        },
      },
      // Removes the delay before the events announce that the page is online and focused. Maya is
      // then active again when check compares the chats.
      mend() {
        connection.delayBy(() => 0);
        connection.mend();
        window.dispatchEvent(new Event('online'));
        window.dispatchEvent(new Event('focus'));
      },
      async check() {
        // The whole comparison is repeated until it holds, because missed messages and read marks
        // arrive some time after the connection is mended.
        await vi.waitFor(
          async () => {
            expect(chat.getState().connected).toBe(true);
            for (const chatId of chats) {
              const loaded = loadedIn(chatId);
              const held = await loadFromServer(chatId);
              // The page may hold just the end of a chat. If it starts at message 71 of 120,
              // messages 71 to 120 must match. A loaded but empty list is compared with the whole
              // chat.
              if (loaded) expect(loaded).toEqual(held.filter(({ id }) => id >= (loaded[0]?.id ?? 0)));
            }
            const pinnedIn = async (chatId: string) =>
              (await loadFromServer(chatId)).filter(({ isPinned }) => isPinned).map(({ id }) => id);
            // Sorted by id because the order of pins doesn't matter here. Pins that aren't loaded
            // yet give undefined, which fails and leads to another attempt.
            const shownPins = getPins().map(pins => pins?.map(({ id }) => id).sort((a, b) => a - b));
            expect(shownPins).toEqual([await pinnedIn(channels[0] ?? ''), await pinnedIn(convo)]);
            const counted = await api.getUnread();
            for (const chatId of chats) {
              const onServer = { ...counted.channels, ...counted.conversations }[chatId] ?? 0;
              expect({ chatId, unread: unreadIn(chatId) }).toEqual({ chatId, unread: onServer });
              const unseen = (await loadFromServer(chatId)).filter(
                ({ id, authorId }) => authorId !== mayaId && id > (seen.get(chatId) ?? 0),
              );
              // If Maya has seen up to 40 and Sam wrote 41 and 43, the server must count at least
              // 2. It may count more, but never fewer, as she would then miss messages.
              expect(onServer, 'read without having been seen').toBeGreaterThanOrEqual(unseen.length);
              // Covers channels alone, because the active id of the channel store is never the
              // direct conversation.
              const isSeen = chatId === chat.getState().activeId && followed.has(chatId);
              if (isSeen) expect(onServer, 'seen, and unread for ever').toBe(0);
            }
          },
          { interval: 100 },
        );
      },
    });
  },
  60_000,
);
