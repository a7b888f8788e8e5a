// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { User } from '#contract/people/session.ts';
import { wait } from '#core/async.ts';
import type { Conversation, Message } from '#core/messages/conversation.ts';
import { createFaultyConnection, type FaultyConnection } from '#core/testing/faultyConnection.ts';
import { delayEvents } from '#core/testing/hubEvents.ts';
import { addOtherPerson, closePage, delayRequests, openPage, signUp } from '#core/testing/page.ts';
import { runRandomWalk, SEEDS } from '#core/testing/randomWalk.ts';
import { randomItem } from '#rules/random.ts';
import { type LocalServer, startLocalServer } from '../../localserver/server.ts';
import { type Person, signIn } from '../../localserver/testPerson.ts';
import type { Draft } from './drafts/drafts.ts';

/**
 * These variables are set anew before each test, so helpers must read them when they run and not
 * keep copies.
 */
let server: LocalServer;
let connection: FaultyConnection;
let sam: Person;
/** Another device of Maya's, with a good connection. */
let phone: Person;
/**
 * Also replaced in the middle of a test by `reload`. Steps therefore go through `page` each time,
 * because a conversation taken from it earlier belongs to the closed page.
 */
let page: Page;
let mayaId: string;

/** The signed-in client without its screens. Maya uses it over a faulty connection. */
type Page = Awaited<ReturnType<typeof openChats>>;

/**
 * Imports the client when called instead of at the top of the file: both callers run openPage
 * first, and `reload` needs a client for the next page.
 */
async function openChats(channelId: string, conversationId: string) {
  const [{ useChat }, { useSocial }, { getChannelConversation }, { getDirectConversation }] =
    await Promise.all([
      import('#core/messages/chat.ts'),
      import('#core/messages/social.ts'),
      import('#core/messages/channelConversation.ts'),
      import('#core/messages/directConversation.ts'),
    ]);
  const { combineStops } = await import('#core/listeners.ts');
  const { getHub, stopHub } = await import('#core/hub/chatHub.ts');
  const { persistDrafts } = await import('./drafts/persistDrafts.ts');
  const drafts = {
    ...(await import('./drafts/drafts.ts')),
    ...(await import('./drafts/field.ts')),
    ...(await import('./drafts/outbox.ts')),
    ...(await import('./drafts/tray.ts')),
  };
  const sending = await import('./drafts/sendDraft.ts');
  const { api } = await import('#core/requests/api.ts');
  const { followScheduledFailures } = await import('./later/scheduled.ts');
  // A single function that stops the four services, for `leave` to call.
  const end = combineStops([
    useChat.getState().start(),
    useSocial.getState().start(),
    persistDrafts(),
    followScheduledFailures(),
  ]);
  const chats = [getChannelConversation(channelId), getDirectConversation(conversationId)] as const;
  // Opens the conversations on each connection change, as the message lists do.
  const open = () => void Promise.all(chats.map(chat => chat.open()));
  open();
  // Runs on a change in either direction. Comparing with the state before skips the store's other
  // updates.
  useChat.subscribe(({ connected }, before) => connected !== before.connected && open());
  return {
    chats,
    ...drafts,
    ...sending,
    api,
    getHub,
    isConnected: () => useChat.getState().connected,
    /** Simulates closing the page: its connection ends, and its requests fail. */
    async leave() {
      // The services stop before the requests are made to fail, so they are no longer running when
      // the failures begin.
      end();
      // fetch rejects with a TypeError when the network fails, so the client sees the same kind of
      // error as in a browser.
      const gone = new TypeError('Failed to fetch');
      vi.spyOn(api, 'schedule').mockRejectedValue(gone);
      vi.spyOn(api, 'unschedule').mockRejectedValue(gone);
      await stopHub();
    },
  };
}

/**
 * The fault that was set last. `reload` needs it to give the next page the same conditions.
 */
let fault: 'hang' | 'loseAnswers' | 'cut' | 'mend';

function setConnection(next: typeof fault): void {
  // Each fault is also the name of the method on the connection that causes it.
  fault = next;
  connection[next]();
}

/** Reloads the page. Requests in progress are lost, and the next page continues the same session. */
async function reload(): Promise<void> {
  // Calls `cut` directly, because setConnection would overwrite `fault`, which the next line
  // restores. During `hang`, for example, the connection is cut and then hangs again.
  connection.cut();
  connection[fault]();
  const { getAccessToken } = await import('#core/requests/session/tokens.ts');
  const { useAuth } = await import('#core/session/auth.ts');
  // Read before openPage, while the old page is still the current one, and put into the new page
  // below.
  const [token, user] = [getAccessToken(), useAuth.getState().user as User];
  const [channel, direct] = page.chats;
  // Not awaited, so the next page opens while the old hub is still stopping. Everything in `leave`
  // up to the call of stopHub runs synchronously, so the old services have stopped by the time
  // openPage runs.
  void page.leave();
  openPage(connection);
  const tokens = await import('#core/requests/session/tokens.ts');
  // The token and the user go in before openChats starts the stores, so that these start signed
  // in. The time given is 15 minutes ahead.
  tokens.setAccessToken(token, Date.now() + 900_000);
  const auth = await import('#core/session/auth.ts');
  auth.useAuth.setState({ user, status: 'authenticated' });
  page = await openChats(channel.id, direct.id);
}

beforeEach(async () => {
  server = await startLocalServer();
  connection = await createFaultyConnection(server);
  // Gives `fault` its first value too, so that a reload before any fault has something to restore.
  setConnection('mend');
  openPage(connection);
  await signUp(server, 'maya');
  const { api } = await import('#core/requests/api.ts');
  // Sam and the phone get the server itself and not the faulty connection. Through them a test can
  // see what was really posted while Maya's page is cut off.
  sam = await addOtherPerson(server, 'sam');
  mayaId = (await api.me()).id;
  phone = await signIn(server, 'maya', 'porch-light');
  const { id: serverId } = await api.createServer('Household', '#ff8552');
  await sam.request('POST', '/api/servers/join', { code: (await api.createServerInvite(serverId)).code });
  // No channel is created here: the tests rely on a new server having a text channel.
  const channelId = (await api.serverChannels(serverId)).find(({ type }) => type === 'Text')?.id ?? '';
  page = await openChats(channelId, (await api.openDm(sam.id)).id);
  // Each test starts connected, so a fault set in its first lines interrupts a working connection
  // and not the first attempt to connect.
  await vi.waitFor(() => expect(page.isConnected()).toBe(true));
});
afterEach(async () => {
  // The page goes first, so that its hub has stopped before the server and the connection close.
  await page.leave();
  await closePage(server);
  await connection.close();
});

/**
 * Reads the whole conversation from the server as Sam, oldest message first. The result shows what
 * was posted, whatever Maya's page believes.
 */
async function loadMessages({ kind, id }: Conversation): Promise<readonly Message[]> {
  const path = kind === 'channel' ? `/api/channels/${id}/messages` : `/api/dms/${id}/messages`;
  const all: Message[] = [];
  for (;;) {
    // Goes backwards: each request asks for the messages before the oldest one so far, and the
    // answer is put in front.
    const before = all[0] ? `?before=${all[0].id}` : '';
    const { body } = await sam.request('GET', path + before);
    all.unshift(...body);
    // A page with fewer than 50 messages is the last. For 61 messages the requests return 50 and
    // 11; for exactly 50, a second, empty page ends the loop.
    if (body.length < 50) return all;
  }
}

/** Sends many messages as Sam, as if Maya had been away for a long time. */
async function sendManyFromSam({ kind, id }: Conversation, count: number): Promise<void> {
  const method = kind === 'channel' ? 'SendMessage' : 'SendDirectMessage';
  // Sends one message at a time. A fractional count is rounded up: 60.5 sends 61 messages.
  for (let number = 0; number < count; number += 1) await sam.hub.invoke(method, id, 'So …', null, null);
}

test('the second message does not overtake the first when the connection drops', async () => {
  for (const chat of page.chats) await chat.open();
  // Both texts are sent while nothing gets an answer. The sends are not awaited, because they
  // cannot finish before the connection is mended, and the pause gives “One” a head start.
  setConnection('hang');
  for (const text of ['One', 'Two']) {
    for (const chat of page.chats) {
      page.writeDraft(chat.id, text);
      void page.sendDraft(chat);
    }
    await wait(50);
  }
  setConnection('cut');
  setConnection('mend');
  for (const chat of page.chats) {
    // The last two messages reveal both mistakes: a wrong order gives “Two”, “One”, and a second
    // copy of “Two” gives “Two”, “Two”.
    const newest = async () => (await loadMessages(chat)).slice(-2).map(({ content }) => content);
    await vi.waitFor(async () => expect(await newest()).toEqual(['One', 'Two']));
  }
}, 20_000);

test('the second message does not overtake the first while the conversation is opening', async () => {
  const { getDirectConversation } = await import('#core/messages/directConversation.ts');
  const theo = await addOtherPerson(server, 'theo');
  const chat = getDirectConversation((await page.api.openDm(theo.id)).id);
  // Holds back the request that loads the conversation, so that it stays half open until
  // `release`.
  const { sent, release } = delayRequests(`/api/dms/${chat.id}/messages`);
  page.writeDraft(chat.id, 'One');
  void page.sendDraft(chat);
  await vi.waitFor(() => expect(sent).toHaveBeenCalled());
  // Theo's message arrives as an event while the history is still held back. The conversation now
  // has a message without being open, and in that state “Two” might go out at once while “One”
  // still waits.
  await theo.hub.invoke('SendDirectMessage', chat.id, 'Are you there?', null, null);
  await vi.waitFor(() => expect(chat.state().messages).toHaveLength(1));
  page.writeDraft(chat.id, 'Two');
  void page.sendDraft(chat);
  // Gives “Two” time to overtake. Releasing the request immediately could hide a wrong order.
  await wait(200);
  release();
  const getTexts = () => chat.state().messages.map(({ content }) => content);
  await vi.waitFor(() => expect(getTexts()).toEqual(['Are you there?', 'One', 'Two']));
});

/** Adds files to the tray. The first one is already uploaded and only has to be posted. */
async function attach({ id }: Conversation, ...names: readonly string[]): Promise<void> {
  const { uploadFile } = await import('#core/requests/upload.ts');
  const [first = new File([], ''), ...others] = names.map(name => new File(['x'], name));
  // Uploads over Maya's connection, so `attach` has to be called while that works.
  const upload = await uploadFile(first);
  page.addToDraft(
    id,
    page.createPendingFile(first, { upload }),
    ...others.map(file => page.createPendingFile(file)),
  );
}
/**
 * Messages without a file yield an empty array, which flatMap drops.
 */
const loadFileNames = async (chat: Conversation) =>
  (await loadMessages(chat)).flatMap(one => one.attachmentName ?? []);

test('sends each file once when the connection is lost for a while', async () => {
  const [channel] = page.chats;
  await channel.open();
  await attach(channel, 'soup.txt', 'stew.txt', 'bread.txt');
  // The first file gets posted, but the page does not hear of it. After the reconnect it has to
  // find that out, because simply posting again would make soup.txt appear twice.
  setConnection('loseAnswers');
  void page.sendDraft(channel);
  await vi.waitFor(async () => expect(await loadFileNames(channel)).toEqual(['soup.txt']));
  setConnection('cut');
  await wait(2_000);
  setConnection('mend');
  // The names are compared once the outbox is empty, because a duplicate could still follow before
  // that.
  await vi.waitFor(() =>
    expect(page.getDraft(channel.id)).toMatchObject({ files: [], outbox: [], error: '' }),
  );
  expect(await loadFileNames(channel)).toEqual(['soup.txt', 'stew.txt', 'bread.txt']);
}, 30_000);

test('a file that cannot be uploaded returns with its comment, before the newer text', async () => {
  const [channel] = page.chats;
  setConnection('cut');
  page.addToDraft(channel.id, page.createPendingFile(new File(['x'], 'bread.txt')));
  page.writeDraft(channel.id, 'Fresh from the oven');
  const sending = page.sendDraft(channel);
  // Runs before sendDraft has finished, without an await in between. Sending must have taken the
  // first text out of the field by now, or this line would overwrite it.
  page.writeDraft(channel.id, 'Who wants some?');
  await sending;
  expect(page.getDraft(channel.id)).toMatchObject({
    text: 'Fresh from the oven\nWho wants some?',
    files: [{ name: 'bread.txt' }],
    outbox: [],
  });
});

test('posts a text and a GIF only once when the responses are lost, however many messages follow', async () => {
  const [channel, direct] = page.chats;
  for (const chat of page.chats) await chat.open();
  setConnection('loseAnswers');
  // The channel gets the GIF and the direct conversation the text, so both ways of sending lose
  // their answers.
  const media = { url: '/gifs/wave.gif', name: 'Wave', type: 'image/gif', size: 0 };
  void page.sendSeparately(channel, { gif: media });
  page.writeDraft(direct.id, 'Yes, at seven');
  void page.sendDraft(direct);
  const gifs = async () =>
    (await loadMessages(channel)).map(({ attachmentUrl }) => attachmentUrl).filter(Boolean);
  await vi.waitFor(
    async () => expect([(await loadMessages(direct)).length, await gifs()]).toEqual([1, ['/gifs/wave.gif']]),
    5_000,
  );
  setConnection('cut');
  // More than one page of 50 messages. Maya's own message is then no longer among the newest 50,
  // so a client that looked just there would take it for unsent and post it again.
  for (const chat of page.chats) await sendManyFromSam(chat, 60);
  setConnection('mend');
  for (const { id } of page.chats)
    await vi.waitFor(
      () => expect(page.getDraft(id)).toMatchObject({ text: '', error: '', outbox: [] }),
      5_000,
    );
  // 61 is Maya's one message plus the 60 from Sam.
  expect([(await loadMessages(direct)).length, await gifs()]).toEqual([61, ['/gifs/wave.gif']]);
}, 20_000);

test('runs actions started offline after the reconnect', async () => {
  for (const chat of page.chats) {
    await chat.open();
    await chat.polls.create('Soup?', ['Yes', 'No'], false, null);
    // The actions below need the poll's message, so it must have reached the page before the
    // connection is cut.
    await vi.waitFor(() => expect(chat.state().messages.at(-1)?.poll).toBeTruthy());
  }
  setConnection('cut');
  // Waits until the page has noticed the loss, so that the actions really start offline.
  await vi.waitFor(() => expect(page.isConnected()).toBe(false));
  // The promises are collected now and awaited after the reconnect. If an action failed for being
  // offline instead of waiting, Promise.all would reject and the test with it.
  const presses = page.chats.flatMap(chat => {
    const { id = 0, poll } = chat.state().messages.at(-1) ?? {};
    return [
      chat.pin(id, true),
      chat.react(id, '🍲', false),
      chat.polls.vote(poll?.id ?? '', poll?.options[0]?.id ?? ''),
    ];
  });
  setConnection('mend');
  await Promise.all(presses);
  for (const chat of page.chats) {
    expect((await loadMessages(chat)).at(-1)).toMatchObject({
      isPinned: true,
      reactions: [{ emoji: '🍲' }],
      poll: { totalVotes: 1 },
    });
  }
}, 30_000);

test('a vote right after the device wakes up waits for a working connection', async () => {
  const [channel] = page.chats;
  await channel.open();
  await channel.polls.create('Soup?', ['Yes', 'No'], false, null);
  const poll = await vi.waitFor(
    () => channel.state().messages.at(-1)?.poll ?? expect.fail('There is no poll.'),
  );
  const hub = page.getHub();
  // The originals are saved before the spies replace them. The fake clock calls `now`, and would
  // call itself without it.
  const [dead, invoke, now] = [hub.connectionId, hub.invoke, Date.now];
  const silence = new Promise<never>(() => undefined);
  // Imitates a connection that died unnoticed: calls on the old connection id never settle, while
  // calls after a reconnect go through.
  vi.spyOn(hub, 'invoke').mockImplementation((...call) =>
    hub.connectionId === dead ? silence : Reflect.apply(invoke, hub, call),
  );
  // The clock jumps a minute ahead, as after sleep, and the focus event below tells the page that
  // the user is back.
  vi.spyOn(Date, 'now').mockImplementation(() => now() + 60_000);
  window.dispatchEvent(new Event('focus'));
  // If the vote went out on the dead connection, this would wait until the test times out.
  await channel.polls.vote(poll.id, poll.options[0]?.id ?? '');
  expect((await loadMessages(channel)).at(-1)?.poll?.totalVotes).toBe(1);
}, 30_000);

const getOutbox = ({ outbox }: Draft) => outbox;
const findWords = (text: string): readonly string[] => text.match(/w\d+|ok/g) ?? [];

// Each seed drives its own random walk. The steps record what they write in `written`, and `check`
// compares that with what the server and the drafts hold.
test.each(SEEDS)(
  'keeps each word and file in exactly one place, whatever the connection does (seed %i)',
  async seed => {
    /**
     * Everything that was written, with the id of its conversation: unique words, file sizes, which identify files, and
     * `ok` with a number, which is typed as plain `ok`.
     */
    const written = new Map<string, string>();
    /** Words and files that were removed, or lost in a reload. Each may still appear once, if it had already been posted. */
    const discarded = new Set<string>();
    /** Words typed into the composer, whose order must not change. */
    const ordered = new Set<string>();
    /** Texts that were being sent during a reload. They return to the field, even if they were posted. */
    const repeated: string[] = [];
    const chatFor = (random: () => number) => randomItem(page.chats, random());
    /**
     * Returns one of Maya's visible messages. Skips those without a unique word: the test couldn't
     * tell which one was deleted.
     */
    const findOwnMessage = ({ state }: Conversation, random: () => number): Message | undefined => {
      const own = state().messages.filter(
        ({ authorId, content }) => authorId === mayaId && /w/.test(content),
      );
      // An empty list gives index 0 and so undefined. With four messages, 0.6 picks index 2.
      return own[Math.floor(own.length * random())];
    };
    const [channel] = page.chats;
    const [root = null] = await loadMessages(channel);
    // The thread has a draft of its own, but its words are recorded under the channel, so `check`
    // reads both drafts for the channel.
    const thread = `thread ${root?.id}`;

    // The newest version of each message that the phone has seen, by id. A deletion is handled by
    // its message id, so the content has to be known from before.
    const contents = new Map<number, Message>();
    const keep = (message: Message) => contents.set(message.id, message);
    const handleDeletion = ({ messageId }: { messageId: number }) => {
      const { content = '', attachmentSize } = contents.get(messageId) ?? {};
      // Marks the words and the file of a deleted message, whichever device deleted it. Without a
      // file this adds “undefined”, which matches nothing that was written.
      for (const thing of [...(content.match(/w\d+/g) ?? []), `${attachmentSize}`]) discarded.add(thing);
    };
    for (const event of ['MessageReceived', 'MessageEdited'] as const) phone.hub.on(event, keep);
    for (const event of ['DirectMessageReceived', 'DirectMessageEdited'] as const) phone.hub.on(event, keep);
    for (const event of ['MessageDeleted', 'DirectMessageDeleted'] as const)
      phone.hub.on(event, handleDeletion);
    // Makes the phone receive the channel's events. The handlers are registered first, so that
    // none is missed.
    await phone.hub.invoke('JoinChannel', channel.id);

    await runRandomWalk({
      seed,
      rests: 3,
      stepsToRest: 30,
      pauseMs: 25,
      steps: {
        write: random => ordered.add(type(chatFor(random), 'w')),
        // Equal texts show whether the client confuses a repeated attempt with a second message:
        // two that were typed must both turn up.
        agree: random => type(chatFor(random), 'ok'),
        answer(random) {
          const { id, state } = chatFor(random);
          page.replyInDraft(id, state().messages.at(-1) ?? null);
        },
        // Messages wait for the next connection, which a closing page never gets.
        send: random => void page.sendDraft(chatFor(random)),
        sendMore: random => void page.sendDraft(chatFor(random)),
        writeInThread() {
          type(channel, 'w', thread);
        },
        sendInThread() {
          page.replyInDraft(thread, root);
          // Takes the channel from `page` and not from `channel` above, which belongs to a closed
          // page after a reload.
          void page.sendDraft(page.chats[0], thread);
        },
        delete(random) {
          const chat = chatFor(random);
          // A message with an `ok` is spared, because nobody could tell which `ok` went with it.
          // The deletion is not recorded here but when the phone hears of it, since it may never
          // get through.
          const message = findOwnMessage(chat, random);
          // Not awaited: the deletion waits for the next connection, which a closing page never gets.
          if (message && !message.content.includes('ok')) void Promise.allSettled([chat.remove(message.id)]);
        },
        async deleteOnPhone(random) {
          const chat = chatFor(random);
          const message = findOwnMessage(chat, random);
          if (!message || message.content.includes('ok')) return;
          if (chat.kind === 'channel') await phone.hub.invoke('DeleteMessage', chat.id, message.id);
          else await phone.hub.invoke('DeleteDirectMessage', chat.id, message.id);
        },
        async sendOnPhone(random) {
          const { kind, id } = chatFor(random);
          // The number is unique, because each entry makes the map larger and none is removed.
          const word = `w${written.size}`;
          written.set(word, id);
          // A failed call may or may not have posted the word, so `check` accepts both.
          await phone.hub
            .invoke(kind === 'channel' ? 'SendMessage' : 'SendDirectMessage', id, word, null, null)
            .catch(() => discarded.add(word));
        },
        attach(random) {
          const { id } = chatFor(random);
          page.addToDraft(id, page.createPendingFile(newFile(id)));
        },
        record(random) {
          const chat = chatFor(random);
          void page.sendRecording(chat, newFile(chat.id));
        },
        choose(random) {
          const chat = chatFor(random);
          // newFile serves just to record a unique size here, which the GIF then carries. The size
          // counts as discarded from the start, so the GIF may appear once or not at all.
          const { size } = newFile(chat.id);
          discarded.add(`${size}`);
          const gif = { url: `/gifs/${size}`, name: 'GIF', type: 'image/gif', size };
          void page.sendSeparately(chat, { gif });
        },
        forward(random) {
          const chat = chatFor(random);
          const word = `w${written.size}`;
          written.set(word, chat.id);
          discarded.add(word);
          return chat.forward(word, null, 'Sam');
        },
        takeOut(random) {
          const { id } = chatFor(random);
          const [file] = page.getDraft(id).files;
          if (!file) return;
          discarded.add(`${file.file.size}`);
          page.removeFromDraft(id, file.id);
        },
        reload() {
          // Keys that are plain numbers stand for files, since Number('w3') is NaN. Files need not
          // survive a reload.
          for (const [word] of written) if (Number(word)) discarded.add(word);
          // Must run before the reload, while `page` still has the old outboxes. The entries have
          // the same form as the places in `check`, such as “w12 in channel”.
          for (const { conversation, text } of Object.values(page.useDrafts.getState()).flatMap(getOutbox))
            repeated.push(...findWords(text).map(word => `${word} in ${conversation.kind}`));
          return reload();
        },
        // Sam blocks Maya here, and `allow` lifts the block. Both requests use Sam's own
        // connection, so they work during a fault too.
        refuse: () => sam.request('POST', `/api/blocks/${mayaId}`),
        allow: () => sam.request('DELETE', `/api/blocks/${mayaId}`),
        hang: () => setConnection('hang'),
        loseAnswers: () => setConnection('loseAnswers'),
        cut: () => setConnection('cut'),
        // Requests in progress are lost, and the next connection works immediately.
        changeNetwork() {
          setConnection('cut');
          setConnection('mend');
        },
        mend: () => setConnection('mend'),
        delay(random) {
          // The upper limit is drawn once per step, and each call then draws a delay below it, so
          // that requests can overtake each other. Math.random has no seed, so these delays differ
          // between runs of the same seed.
          const most = 20 * random();
          connection.delayBy(() => most * Math.random());
        },
        // Sends at least 60 messages, which is more than one page.
        sendManyFromSam: random => sendManyFromSam(chatFor(random), 60 + 100 * random()),
        stall(random) {
          // Holds back the events of the page's hub and delivers them up to 300 ms later, so that
          // they can arrive after the answers to newer requests.
          const { deliver } = delayEvents(page.getHub());
          setTimeout(deliver, 300 * random());
        },
      },
      mend() {
        setConnection('mend');
        // Browsers fire this event when the network returns.
        window.dispatchEvent(new Event('online'));
      },
      // Tries again until it passes or times out, because sends may still be finishing after the
      // connection is mended.
      check: () => vi.waitFor(check, { interval: 100 }),
    });

    // Adds a word to the end of a draft and returns its key. With seven entries so far, 'ok' is
    // recorded as `ok7` but typed as `ok`, so the draft “w5” becomes “w5 ok”.
    function type({ id }: Conversation, kind: 'w' | 'ok', draftId = id): string {
      const word = `${kind}${written.size}`;
      written.set(word, id);
      const before = page.getDraft(draftId).text;
      page.writeDraft(draftId, [before, kind === 'ok' ? kind : word].filter(Boolean).join(' '));
      return word;
    }

    function newFile(chatId: string): File {
      // The size identifies the file, so it has to be unique. Adding one keeps the first file from
      // being empty, because `check` drops sizes of 0.
      const size = written.size + 1;
      written.set(`${size}`, chatId);
      return new File(['x'.repeat(size)], 'notes.txt', { type: 'text/plain' });
    }

    async function check(): Promise<void> {
      expect(page.isConnected()).toBe(true);
      const found: string[] = [];
      for (const chat of page.chats) {
        // Load the conversation again, as a user would after seeing an error.
        await chat.open();
        expect(chat.isCurrent()).toBe(true);
        const drafts = [chat.id, ...(chat.kind === 'channel' ? [thread] : [])].map(page.getDraft);
        // Files are attached to the conversation's own draft, which comes first, and not to the
        // thread's.
        const [{ files } = page.NO_DRAFT] = drafts;
        // At rest nothing may be left under way: a message is either posted or back in its field.
        expect(drafts.flatMap(draft => draft.outbox)).toEqual([]);
        const posted = await loadMessages(chat);
        const texts = [...posted.map(({ content }) => content), ...drafts.map(({ text }) => text)];
        // Joins the posted messages and the text in the field into one line of words. Words from
        // the thread or the phone are left out, because they may fall anywhere between the others.
        const line = [...posted.map(({ content }) => content), page.getDraft(chat.id).text]
          .flatMap(text => text.match(/w\d+/g) ?? [])
          .filter(word => ordered.has(word));
        // A Set keeps the first place of each word. If w3 and w5 are posted and the field holds w5
        // and w8 after a reload, the order is w3, w5, w8.
        const order = [...new Set(line)];
        // Numbers grow in the order of typing, so they must ascend. They are compared as numbers,
        // because as text w10 would come before w9.
        expect(order).toEqual(order.toSorted((one, other) => Number(one.slice(1)) - Number(other.slice(1))));
        const sizes = [...files.map(({ file }) => file.size), ...posted.map(one => one.attachmentSize)];
        const things = [...texts.flatMap(findWords), ...sizes.filter(Boolean)];
        found.push(...things.map(thing => `${thing} in ${chat.kind}`));
      }
      const kindOf = (id?: string) => page.chats.find(chat => chat.id === id)?.kind;
      // Drops the number from `ok7`, because the typed text had none. Three of them in the channel
      // become three equal entries.
      const expected = [...written].map(
        ([thing, chatId]) => `${thing.replace(/ok\d+/, 'ok')} in ${kindOf(chatId)}`,
      );
      // A discarded thing is taken off the expected list just when it was not found. So it may
      // appear once or not at all, while two copies still fail.
      const isGone = (place: string) => discarded.has(place.split(' ')[0] ?? '') && !found.includes(place);
      const count = (places: readonly string[], place: string) => places.filter(one => one === place).length;
      for (const place of repeated)
        if (count(found, place) > count(expected, place)) found.splice(found.indexOf(place), 1);
      // Comparing the sorted lists catches a lost thing, a second copy and a thing in the wrong
      // conversation alike.
      expect(found.sort()).toEqual(expected.filter(place => !isGone(place)).sort());
    }
  },
);
