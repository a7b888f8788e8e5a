// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { User } from '#contract/people/session.ts';
import { inTurn, wait } from '#core/async.ts';
import type { Conversation, Message } from '#core/messages/conversation.ts';
import { type BadLine, badLine } from '#core/testing/badLine.ts';
import { addNeighbour, closePage, openPage, signUp } from '#core/testing/page.ts';
import { SEEDS, walk } from '#core/testing/walk.ts';
import { randomItem } from '#rules/random.ts';
import { type LocalServer, startLocalServer } from '../../localserver/server.ts';
import type { Person } from '../../localserver/testPerson.ts';

/**
 * Set anew in `beforeEach`. `page` is also replaced by `reload`, so steps must read it when they
 * run and not keep an old one.
 */
let server: LocalServer;
let line: BadLine;
let sam: Person;
let page: Page;
let mayaId: string;

/** The signed-in client without its screens, as Maya uses it over a bad line. */
type Page = Awaited<ReturnType<typeof openChats>>;

/**
 * The modules are imported in here, not at the top, so that they load after `openPage` has
 * prepared the page. `reload` depends on this too: it calls this function again for the next page.
 */
async function openChats(channelId: string, conversationId: string) {
  const [{ useChat }, { useSocial }, { channelConversation }, { directConversation }] = await Promise.all([
    import('#core/messages/chat.ts'),
    import('#core/messages/social.ts'),
    import('#core/messages/channelConversation.ts'),
    import('#core/messages/directConversation.ts'),
  ]);
  const { together } = await import('#core/listeners.ts');
  const { stopHub } = await import('#core/hub/chatHub.ts');
  const { keepDrafts } = await import('./drafts/keepDrafts.ts');
  const drafts = await import('./drafts/drafts.ts');
  const sending = await import('./drafts/sendDraft.ts');
  const { sendMedia } = await import('./drafts/sendMedia.ts');
  const { postOnce } = await import('./drafts/postOnce.ts');
  const { targetOf } = await import('./drafts/arrivals.ts');
  const { api } = await import('#core/requests/api.ts');
  const { startScheduled } = await import('./later/scheduled.ts');
  // One function that ends the four listeners together; `leave` calls it first.
  const end = together([
    useChat.getState().start(),
    useSocial.getState().start(),
    keepDrafts(),
    startScheduled(),
  ]);
  const chats = [channelConversation(channelId), directConversation(conversationId, sam.id)] as const;
  // Not waited for, as the line may be cut or hanging when a reloaded page opens its chats.
  for (const chat of chats) void chat.open();
  return {
    chats,
    ...drafts,
    ...sending,
    sendMedia,
    postOnce,
    api,
    targetOf,
    isConnected: () => useChat.getState().connected,
    /** As a reload does: what the page was doing ends with it. */
    async leave() {
      // Everything up to the call of `stopHub` runs without a pause, so a caller that doesn't wait
      // for `leave` can still count on the listeners being ended and the two requests being
      // replaced.
      end();
      const gone = new TypeError('Failed to fetch');
      // A step of the old page that is still running could otherwise plan or cancel a message
      // after the reload. It now gets the kind of error a failed fetch gives.
      vi.spyOn(api, 'schedule').mockRejectedValue(gone);
      vi.spyOn(api, 'unschedule').mockRejectedValue(gone);
      await stopHub();
    },
  };
}

/** What the line does at present. */
let fault: 'hang' | 'loseAnswers' | 'cut' | 'mend';

/**
 * Remembers the state as well as setting it, because `reload` has to put the line back into the
 * same one.
 */
function become(next: typeof fault): void {
  fault = next;
  line[next]();
}

/** What a page has not sent by then ends with it. The next one goes on with the same session. */
async function reload(): Promise<void> {
  // Cutting first drops what the old page had on its way; then the line returns to whatever fault
  // it had.
  line.cut();
  line[fault]();
  const { getAccessToken } = await import('#core/requests/tokens.ts');
  const { useAuth } = await import('#core/session/auth.ts');
  // Read before `openPage`, from the modules of the old page, and handed to those of the new one
  // below.
  const [token, user] = [getAccessToken(), useAuth.getState().user as User];
  const [channel, direct] = page.chats;
  // Must come before `openPage`, while the old page is still the current one.
  void page.leave();
  openPage(line);
  const tokens = await import('#core/requests/tokens.ts');
  // The token is declared good for another 900,000 ms, which is 15 minutes, so it doesn't run out
  // during a test.
  tokens.setAccessToken(token, Date.now() + 900_000);
  const auth = await import('#core/session/auth.ts');
  auth.useAuth.setState({ user, status: 'authenticated' });
  page = await openChats(channel.id, direct.id);
}

beforeEach(async () => {
  server = await startLocalServer();
  line = await badLine(server);
  // `fault` outlives a test, so it has to be reset along with the new line.
  become('mend');
  openPage(line);
  await signUp(server, 'maya');
  const { api } = await import('#core/requests/api.ts');
  // Sam is made from the server and not from the line, so what he asks doesn't depend on the fault
  // that Maya's page is suffering.
  sam = await addNeighbour(server, 'sam');
  mayaId = (await api.me()).id;
  const { id: serverId } = await api.createServer('Household', '#ff8552');
  // Sam must be a member to read the channel, which `saidIn` does through him.
  await sam.ask('POST', '/api/servers/join', { code: (await api.createServerInvite(serverId)).code });
  const channelId = (await api.serverChannels(serverId)).find(({ type }) => type === 'Text')?.id ?? '';
  page = await openChats(channelId, (await api.openDm(sam.id)).id);
  // Tests start with a live connection; otherwise the first send could meet a page that is still
  // connecting.
  await vi.waitFor(() => expect(page.isConnected()).toBe(true), 5_000);
});
afterEach(async () => {
  // The page goes first, while the server and the line it uses still exist.
  await page.leave();
  await closePage(server);
  await line.close();
});

/** All that the server holds of a conversation. */
async function saidIn({ kind, id }: Conversation): Promise<readonly Message[]> {
  const path = kind === 'channel' ? `/api/channels/${id}/messages` : `/api/dms/${id}/messages`;
  const all: Message[] = [];
  // Reads backwards in pages of up to 50, asking for what came before the oldest message so far.
  // With 120 messages the pages hold 50, 50 and 20, and the short one ends the loop. With exactly
  // 100, a third, empty page does.
  for (;;) {
    const before = all[0] ? `?before=${all[0].id}` : '';
    const { body } = await sam.ask('GET', path + before);
    // Put in front, so the list runs from oldest to newest and `all[0]` is the right id for the
    // next page.
    all.unshift(...body);
    if (body.length < 50) return all;
  }
}

test('what a lost connection had on its way does not arrive beside the new one', async () => {
  const [channel] = page.chats;
  const { getHub, startHub } = await import('#core/hub/chatHub.ts');
  // Holds the message back for a second, so the hub stops while it is still on its way.
  line.delayBy(() => 1_000);
  // The handler is attached at once, so the rejection can't go unhandled during the waits.
  const late = channel.send('Late').catch(() => 'lost');
  await wait(50);
  line.delayBy(() => 0);
  await getHub().stop();
  expect(await late).toBe('lost');
  await startHub();
  // Longer than the delay of 1,000 ms: a message that had survived would have arrived by now.
  await wait(1_200);
  expect((await saidIn(channel)).map(({ content }) => content)).not.toContain('Late');
});

test('a GIF, a poll and a forwarded message whose answers get lost are posted once', async () => {
  const [channel, direct] = page.chats;
  // Both rounds use this one `post` with the same keys, so the second call for "wave" or "poll" is
  // a repeat and not a new message.
  const { post } = page.postOnce();
  const forward = () =>
    post('wave', {
      conversation: direct,
      // Tells whether a message in the conversation is the one that was meant, which the lost
      // answer would have said.
      isIt: ({ forwardedFromName }) => forwardedFromName === 'Sam',
      send: () => direct.forward('Wave', null, 'Sam'),
    });
  const ask = () =>
    post('poll', {
      conversation: direct,
      isIt: ({ poll }) => poll?.question === 'Soup?',
      send: () => direct.polls.create('Soup?', ['Yes', 'No'], false, null),
    });
  for (const chat of page.chats) await chat.open();
  become('loseAnswers');
  const gif = page.sendMedia(channel, { url: '/gifs/wave.gif', name: 'Wave', type: 'image/gif', size: 0 });
  // Settled and not simply awaited, because both are expected to fail. The GIF is left out, since
  // its promise goes on through the cut.
  const tries = Promise.allSettled([forward(), ask()]);
  const gifs = async () => (await saidIn(channel)).map(({ attachmentUrl }) => attachmentUrl).filter(Boolean);
  // Waits until the server holds all three. Only then is it certain that the answers got lost and
  // not the requests.
  await vi.waitFor(
    async () => expect([(await saidIn(direct)).length, await gifs()]).toEqual([2, ['/gifs/wave.gif']]),
    5_000,
  );
  become('cut');
  expect((await tries).map(({ status }) => status)).toEqual(['rejected', 'rejected']);
  become('mend');
  await vi.waitFor(() => expect(page.isConnected()).toBe(true), 8_000);
  // The GIF finishes by itself once the line is back; the other two are pressed again. The counts
  // below must be the same as before.
  await Promise.all([gif, forward(), ask()]);
  expect(page.draftIn(channel.id)).toMatchObject({ error: '', inFlight: [] });
  expect([(await saidIn(direct)).length, await gifs()]).toEqual([2, ['/gifs/wave.gif']]);
}, 20_000);

test('what is pressed on a cut line is done once it is back, and a vote whose answer gets lost is not taken back', async () => {
  // Acts on the newest message the page knows, which is the poll made at the start of the test.
  const press = async (chat: Conversation, act: (message: Message, optionId: string) => Promise<void>) => {
    const [message] = chat.state().messages.slice(-1);
    return message && act(message, message.poll?.options[0]?.id ?? '');
  };
  const vote = (chat: Conversation) =>
    press(chat, ({ poll }, optionId) => chat.polls.vote(poll?.id ?? '', optionId));
  const votes = async (chat: Conversation) =>
    (await saidIn(chat)).at(-1)?.poll?.options.map(({ voterIds }) => voterIds.length);
  for (const chat of page.chats) {
    await chat.open();
    await chat.polls.create('Soup?', ['Yes', 'No'], false, null);
    // `press` reads the page's own state, so the poll has to have reached it and not just the
    // server.
    await vi.waitFor(() => expect(chat.state().messages.at(-1)?.poll).toBeTruthy());
  }
  become('cut');
  // The page must have noticed the cut, so that the presses really begin without a connection.
  await vi.waitFor(() => expect(page.isConnected()).toBe(false), 5_000);
  const presses = page.chats.flatMap(chat => [
    press(chat, ({ id }) => chat.pin(id, true)),
    press(chat, ({ id }) => chat.react(id, '🍲', false)),
    vote(chat),
  ]);
  become('mend');
  await Promise.all(presses);
  for (const chat of page.chats) {
    expect((await saidIn(chat)).at(-1)).toMatchObject({ isPinned: true, reactions: [{ emoji: '🍲' }] });
    expect(await votes(chat)).toEqual([1, 0]);
  }

  // Voting for the same option again takes the vote back, so the count falls from 1 to 0 here. The
  // next vote, whose answer gets lost, raises it to 1. If that one were repeated blindly, it would
  // end at 0, which the last line would catch.
  await Promise.all(page.chats.map(vote));
  become('loseAnswers');
  const unanswered = Promise.allSettled(page.chats.map(vote));
  for (const chat of page.chats) await vi.waitFor(async () => expect(await votes(chat)).toEqual([1, 0]));
  become('cut');
  expect((await unanswered).map(({ status }) => status)).toEqual(['rejected', 'rejected']);
  become('mend');
  await vi.waitFor(() => expect(page.isConnected()).toBe(true), 8_000);
  for (const chat of page.chats) expect(await votes(chat)).toEqual([1, 0]);
}, 30_000);

// Takes random steps from a seed and keeps its own record of them. `written` says where each word
// or file belongs, and `given` which of them may be missing. At a rest the line is mended, and
// `check` compares the record with the drafts, the planned messages and what the server holds.
test.each(SEEDS)('whatever the line does, each word and file is in one place (way %i)', async seed => {
  /** Where each word was written. A number is a file of that size, and `ok` is said again and again. */
  const written = new Map<string, string>();
  /** What was taken out or given up, or has ended with its page. If it had been posted before, it stands there, once. */
  const given = new Set<string>();
  /** What the open form does when its button is pressed. */
  let forward: (() => Promise<unknown>) | undefined;
  // Reads `page` on each call, because a reload in between replaces both chats.
  const chatFor = (random: () => number) => randomItem(page.chats, random());

  await walk({
    seed,
    rests: 3,
    stepsToRest: 25,
    steps: {
      write: random => type(chatFor(random), 'w'),
      agree: random => type(chatFor(random), 'ok'),
      answer(random) {
        const { id, state } = chatFor(random);
        page.answerInDraft(id, state().messages.at(-1) ?? null);
      },
      send: random => page.sendDraft(chatFor(random)),
      sendAgain: random => page.sendDraft(chatFor(random)),
      sendLater(random) {
        const chat = chatFor(random);
        // At most four seconds ahead, so a planned message can come due while the walk is still
        // going on.
        const sendAt = new Date(Date.now() + random() * 4_000).toISOString();
        // Of two texts that are the same, nobody can tell which one the server has planned and which one it has posted.
        return page.draftIn(chat.id).text.includes('ok') || page.sendLater(chat, sendAt);
      },
      attach(random) {
        const { id } = chatFor(random);
        page.addToDraft(id, page.pendingFile(newFile(id)));
      },
      record(random) {
        const chat = chatFor(random);
        return page.sendRecording(chat, newFile(chat.id));
      },
      choose(random) {
        const chat = chatFor(random);
        // Only the size is wanted from this file: it is the mark by which the GIF is found again.
        const { size } = newFile(chat.id);
        // Marked before sending, as the GIF may or may not get through. It is allowed to be
        // missing, but not to be there twice.
        given.add(`${size}`);
        // Not waited for: it may look for the answer as long as its page is open.
        void page.sendMedia(chat, { url: `/gifs/${size}`, name: 'GIF', type: 'image/gif', size });
      },
      forward(random) {
        const chat = chatFor(random);
        const word = `w${written.size}`;
        written.set(word, chat.id);
        given.add(word);
        const { post } = page.postOnce();
        const isIt = ({ content }: Message) => content === word;
        const send = () => chat.forward(word, null, 'Sam');
        let isPosted = false;
        const press = inTurn();
        forward = () =>
          press(async () => {
            // Checked when the press gets its turn and not when it is made, so one that waited
            // behind a successful press does nothing. A failed `post` leaves `isPosted` false, and
            // the next press tries again.
            if (!isPosted) await post('', { conversation: chat, isIt, send });
            isPosted = true;
          });
        return forward();
      },
      // Does nothing before the first forward or after a reload, which closes the form.
      forwardAgain: () => forward?.(),
      takeOut(random) {
        const { id } = chatFor(random);
        const [file] = page.draftIn(id).files;
        if (!file) return;
        given.add(`${file.file.size}`);
        page.removeFromDraft(id, file.id);
      },
      reload() {
        forward = undefined;
        // Files end with their page, but words must survive in the saved draft. `Number('12')` is
        // truthy and marks a file; `Number('w12')` is NaN and is passed over. Sizes start at 1, so
        // no file is mistaken for 0.
        for (const [word] of written) if (Number(word)) given.add(word);
        return reload();
      },
      // While Sam blocks Maya, a message can be refused for a reason that mending the line doesn't
      // remove. Its words then have to stand in the draft, where `check` looks too.
      refuse: () => sam.ask('POST', `/api/blocks/${mayaId}`),
      allow: () => sam.ask('DELETE', `/api/blocks/${mayaId}`),
      hang: () => become('hang'),
      loseAnswers: () => become('loseAnswers'),
      cut: () => become('cut'),
      mend: () => become('mend'),
      delay: random => line.delayBy(() => random() * 20),
    },
    mend() {
      become('mend');
      // The line is simulated, so the browser event that announces a connection has to be sent by
      // hand.
      window.dispatchEvent(new Event('online'));
    },
    check: () => vi.waitFor(check, { timeout: 12_000, interval: 100 }),
  });

  function type({ id }: Conversation, kind: 'w' | 'ok'): void {
    // Entries are only added to `written`, so its size gives a new number each time. An "ok" is
    // recorded under its own key, such as "ok7", but the draft gets the bare "ok".
    const word = `${kind}${written.size}`;
    written.set(word, id);
    page.writeDraft(id, [page.draftIn(id).text, kind === 'ok' ? kind : word].filter(Boolean).join(' '));
  }

  function newFile(chatId: string): File {
    // The size is the file's identity. It is one more than the number of entries, so it grows with
    // each file and is never 0.
    const size = written.size + 1;
    written.set(`${size}`, chatId);
    return new File(['x'.repeat(size)], 'notes.txt', { type: 'text/plain' });
  }

  async function check(): Promise<void> {
    expect(page.isConnected()).toBe(true);
    const found: string[] = [];
    for (const chat of page.chats) {
      const { text, waiting, inFlight, files, uploads } = page.draftIn(chat.id);
      // Nothing may be half done at a rest. This is tried again until it holds or the time runs
      // out.
      expect([inFlight, uploads]).toEqual([[], 0]);
      const said = await saidIn(chat);
      const later = await page.api.scheduled(page.targetOf(chat));
      // Every place where words can be: the draft, what waits to be sent, what was posted and what
      // is planned.
      const texts = [
        text,
        ...[...waiting, ...inFlight].map(words => words.text),
        ...[...said, ...later].map(({ content }) => content),
      ];
      const sizes = [...files.map(({ file }) => file.size), ...said.map(one => one.attachmentSize)];
      // Splits joined texts into their words, so "w3 ok w5" counts as three things. Messages
      // without a file have no size and are filtered out.
      const things = [...texts.flatMap(one => one.match(/w\d+|ok/g) ?? []), ...sizes.filter(Boolean)];
      found.push(...things.map(thing => `${thing} in ${chat.kind}`));
    }
    const kindOf = (id?: string) => page.chats.find(chat => chat.id === id)?.kind;
    // Turns "ok7" back into "ok", since the texts don't carry its number. Repeated ones are
    // therefore compared by how many there are in each chat.
    const meant = [...written].map(
      ([thing, chatId]) => `${thing.replace(/ok\d+/, 'ok')} in ${kindOf(chatId)}`,
    );
    // Drops an expected thing only if it was given up and is nowhere to be found. If a given-up
    // "w3" was posted, it stays expected once, so finding it twice still fails.
    const isGone = (place: string) => given.has(place.split(' ')[0] ?? '') && !found.includes(place);
    expect(found.sort()).toEqual(meant.filter(place => !isGone(place)).sort());
  }
});
