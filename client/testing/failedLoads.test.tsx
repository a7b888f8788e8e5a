// @vitest-environment happy-dom
import type { ComponentType } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { wait } from '#core/async.ts';
import { changeTimeouts, closePage, intercept, openPageOf } from '#core/testing/page.ts';
import { click, getScreenText, render, unmount, waitForText } from '#core/testing/screen.ts';
import type { LocalServer } from '../../localserver/server.ts';

/**
 * Both variables are set again before each test, so code that runs while the file loads must not
 * read them.
 */
let server: LocalServer;
let serverId: string;

// The server is created and selected before the hub starts, so the hub starts with a page that
// already has an open server.
beforeEach(async () => {
  server = await openPageOf('maya');
  const { useServers } = await import('#core/servers/servers.ts');
  serverId = (await useServers.getState().create('House', '#3f8f6a')).id;
  useServers.setState({ currentId: serverId });
  const { startHub } = await import('#core/hub/chatHub.ts');
  await startHub();
});
afterEach(async () => {
  unmount();
  await closePage(server);
});

/**
 * Both tabs that use this get empty maps, which is enough because their lists stay empty or fail
 * to load.
 */
const tab = { channelNames: new Map(), people: new Map(), onJump: () => undefined };

/**
 * `failure` and `empty` must exclude each other: each test waits for one and then checks that the
 * other is not on the screen.
 */
type Screen = {
  /**
   * This is a function because the table below is built when the file loads, before `serverId` has
   * a value.
   */
  readonly path: () => string;
  readonly view: () => Promise<ComponentType>;
  readonly failure: string;
  readonly empty: string;
};

const SCREENS: Readonly<Record<string, Screen>> = {
  bans: {
    path: () => `/api/servers/${serverId}/moderation/bans`,
    view: async () => {
      const { ModerationPage } = await import('#settings/server/people/ModerationPage.tsx');
      return () => <ModerationPage serverId={serverId} />;
    },
    failure: 'Could not load the ban list.',
    empty: 'Nobody is banned.',
  },
  'blocked people': {
    path: () => '/api/blocks',
    view: async () => (await import('#settings/account/BlockedPeople.tsx')).BlockedPeople,
    failure: 'Could not load the people you blocked.',
    empty: "You haven't blocked anyone.",
  },
  'friend requests': {
    path: () => '/api/friends/pending',
    view: async () => {
      const { friendRequests, friends } = await import('#core/people/friends.ts');
      const { useFriendFilter } = await import('#home/friends/friendsPage.ts');
      const { default: FriendsPage } = await import('#home/friends/FriendsPage.tsx');
      // The test intercepts the path before it calls `view`, so here `friends` loads normally
      // while `friendRequests` gets the error. A failed reload must not reject, or the page would
      // never be rendered.
      await Promise.all([friends.reload(), friendRequests.reload()]);
      // The page shows requests only under this filter, so without it neither text would appear.
      useFriendFilter.setState({ filter: 'pending' });
      return FriendsPage;
    },
    failure: 'Could not load your friend requests.',
    empty: 'No pending requests.',
  },
  events: {
    path: () => `/api/servers/${serverId}/events`,
    view: async () => {
      const { events } = await import('#core/servers/events.ts');
      // Not awaited, so the modal opens while the list is still loading and has to handle the
      // failure when it comes.
      void events.reload();
      const { default: EventsModal } = await import('#events/EventsModal.tsx');
      return () => <EventsModal onClose={() => undefined} />;
    },
    failure: 'Could not load the events.',
    empty: 'There are no upcoming events.',
  },
  soundboard: {
    path: () => `/api/servers/${serverId}/sounds`,
    view: async () => {
      const { default: Soundboard } = await import('#voice/soundboard/Soundboard.tsx');
      const at = document.body;
      return () => <Soundboard at={at} serverId={serverId} userId="" onClose={() => undefined} />;
    },
    failure: 'Could not load the sounds.',
    empty: 'No sounds yet.',
  },
  stickers: {
    path: () => `/api/servers/${serverId}/stickers`,
    view: async () => {
      const { StickerPane } = await import('#chat/picker/StickerPane.tsx');
      return () => <StickerPane serverId={serverId} onPick={() => undefined} />;
    },
    failure: 'Could not load the stickers.',
    empty: 'No stickers yet.',
  },
  'saved messages': {
    path: () => '/api/me/saved',
    view: async () => {
      const { SavedTab } = await import('#chat/tools/tabs/SavedTab.tsx');
      return () => <SavedTab {...tab} />;
    },
    failure: 'Could not load your saved messages.',
    empty: 'Nothing saved yet.',
  },
  reminders: {
    path: () => '/api/me/reminders',
    view: async () => {
      const { RemindersTab } = await import('#chat/tools/tabs/RemindersTab.tsx');
      return () => <RemindersTab {...tab} />;
    },
    failure: 'Could not load your reminders.',
    empty: 'No reminders.',
  },
};

// Each screen starts with a failing request and then gets a working one, so the same screen shows
// both texts in turn. The new server and account have no such records, which makes an empty list
// the right answer at the end.
test.each(Object.keys(SCREENS))(
  'shows an error instead of an empty list when loading fails: %s',
  async name => {
    const { path, view, failure, empty } = SCREENS[name] as Screen;
    // This must come before `view`, because some views start to load before they are rendered.
    const requests = intercept(path(), async () => Response.json({ error: 'Flooded.' }, { status: 500 }));
    render(await view());
    await waitForText(failure);
    // This is the point of the test: an empty list would tell the user something that isn't known.
    expect(getScreenText()).not.toContain(empty);
    // `send` passes the request on to the real server, so from here on the retry gets the true,
    // empty list.
    requests.mockImplementation(send => send());
    await click('Retry');
    await waitForText(empty);
    expect(getScreenText()).not.toContain(failure);
  },
);

// Both statuses must show the error. After 500 the list has to load again without a click, while
// after 403 it must not ask again.
test.each([500, 403])(
  'shows an error instead of an empty channel, and retries by itself unless access is denied (status %i)',
  async status => {
    const { ConversationContext } = await import('#chat/conversationContext.ts');
    const { getChannelAppearance } = await import('#chat/ChannelChat.tsx');
    const { MessageList } = await import('#chat/list/MessageList.tsx');
    const { api } = await import('#core/requests/api.ts');
    const { getChannelConversation } = await import('#core/messages/channelConversation.ts');
    const { useChat } = await import('#core/messages/chat.ts');
    // Sending messages goes through the chat, so it is started first. `start` returns the function
    // that ends it.
    const stop = useChat.getState().start();
    const { id = '' } = (await api.serverChannels(serverId)).find(({ type }) => type === 'Text') ?? {};
    const conversation = getChannelConversation(id);
    // Sent before the path is intercepted, so the message is on the server but missing from the
    // failed list. When it appears later, that shows that the list was loaded again.
    await conversation.send('Soup is ready');
    const { FIRST_RETRY_MS } = await import('#core/loading/sharedData.ts');
    // Only the delay that equals `FIRST_RETRY_MS` is cut to 300 ms. Other timeouts keep their
    // length, so nothing else in the page speeds up.
    changeTimeouts(ms => (ms === FIRST_RETRY_MS ? 300 : ms));
    const requests = intercept(`/api/channels/${id}/messages`, async () => new Response('{}', { status }));
    const value = { conversation, appearance: getChannelAppearance({ name: 'talk', backgroundUrl: null }) };
    const reader = { id: 'sam', userName: 'sam', displayName: 'Sam' };
    const nothing = () => undefined;
    const on = { reply: nothing, edit: nothing, write: nothing, jumpTo: nothing, remove: nothing };
    const list = {
      ref: null,
      people: new Map(),
      reader,
      editingId: null,
      on,
      onOpened: nothing,
      onFollow: nothing,
    };
    render(() => (
      <ConversationContext value={value}>
        <MessageList {...list} />
      </ConversationContext>
    ));
    await waitForText('Could not load the messages.');
    // A new message arrives although the older ones failed to load. The list is then no longer
    // empty, so the error has to move above it and speak of older messages.
    await conversation.send('Who wants some?');
    await waitForText('Who wants some?');
    expect(getScreenText()).toContain('Could not load older messages. Retry');
    // Forgets the failed requests so far, but keeps the mock in place. The check for 403 below
    // counts only requests made after this line.
    requests.mockClear();
    requests.mockImplementation(send => send());
    if (status === 500) await waitForText('Soup is ready');
    else {
      // A wait of 1,000 ms is more than three times the shortened delay of 300 ms, so a planned
      // retry would have been sent by now.
      await wait(1_000);
      expect(requests).not.toHaveBeenCalled();
    }
    stop();
  },
);

test('offers to reload the page if a screen cannot be loaded although the server responds', async () => {
  const { lazyComponent } = await import('#core/lazy/lazyComponent.ts');
  const { useToastMessage } = await import('#core/notifications/toastMessage.ts');
  const { ReloadBanner } = await import('#shell/updates/ReloadBanner.tsx');
  // The loader below reads this on each call, so changing it later repairs the screen without
  // creating a new component.
  let isBroken = true;
  const onClose = vi.fn();
  // Throws the same kind of error as a lost connection, although the local server still responds.
  // The page has to tell the two cases apart.
  const View = lazyComponent<{ onClose(): void }>(async () => {
    if (isBroken) throw new TypeError('Failed to fetch');
    return { default: () => 'Soup night' };
  });
  // The banner is rendered next to the screen and not inside it, so it can still appear when the
  // screen fails.
  const open = () =>
    render(() => (
      <>
        <ReloadBanner />
        <View onClose={onClose} />
      </>
    ));
  open();
  await waitForText("Some parts won't open until you reload.");
  expect(onClose).toHaveBeenCalledOnce();
  // There is no toast, because it would blame the connection.
  expect(useToastMessage.getState().message).toBeNull();
  // The second opening must call the loader again. If the component kept the first failure, "Soup
  // night" would never appear.
  isBroken = false;
  open();
  await waitForText('Soup night');
});
