/*
 * Lists ways to open the client's screens, each as a name and a function, so that a test can visit
 * them one after another. Most of them act directly on the client's stores and navigation
 * functions, with ids from the demo data; only the console is unlocked by filling in its form.
 * Opening one screen doesn't close the one before, so the caller should run `closeAll` in between.
 */
import type { HomeSection } from '#core/navigation/navigation.ts';
import type { DialogName, DialogProps } from '#core/navigation/screens.ts';
import { click, fill } from '#core/testing/screen.ts';
import type { DemoData } from './demoData.ts';

/**
 * A position for the menus and the alert that take coordinates.
 */
const AT = { x: 1, y: 1 };

/**
 * Each dialog has a list of props, and each item of it becomes a screen of its own: `events` opens
 * once without and once with an event. The type demands an entry for every dialog name, but an
 * empty list would satisfy it and open nothing, so dialogs without props need `[{}]`.
 */
const dialogs = ({
  serverId,
  text,
  voice,
  friend,
  event,
  message,
}: DemoData): { readonly [Name in DialogName]: readonly DialogProps[Name][] } => ({
  // The test opens the other pages of the settings by clicking their navigation.
  settings: [{ page: 'profile' }],
  serverSettings: [{ serverId, page: 'overview' }],
  events: [{}, { eventId: event.id }],
  leaveEvent: [{ event }],
  whatsNew: [{}],
  quickSwitcher: [{}],
  suggestions: [{}],
  suggestionAlerts: [AT],
  admin: [{}],
  report: [{ target: { kind: 'user', userId: friend.id, who: 'sam' } }],
  forward: [{ source: { content: 'Soup', attachment: null, authorName: 'Sam' } }],
  thread: [{ channelId: text.id, root: message }],
  remind: [{ message }],
  chatTools: [{ tab: 'threads' }, { tab: 'pins' }, { tab: 'search' }, { tab: 'saved' }],
  channelType: [{ channel: text }],
  photoViewer: [{ url: '/soup.png', name: 'Soup' }],
  profileCard: [{ person: friend }],
  memberMenu: [{ ...AT, person: friend }],
  voiceUserMenu: [{ ...AT, userId: friend.id, name: 'Sam' }],
  inviteToVoice: [{ channelId: voice.id, channelName: voice.name }],
  codeCard: [{ title: 'Invite', note: 'Share it', code: 'soup', onRetry: async () => undefined }],
  channelMenu: [{ ...AT, channelId: text.id, name: text.name }],
  serverMenu: [{ ...AT, serverId }],
  prompt: [{ kind: 'create-server' }, { kind: 'join-server' }, { kind: 'create-channel' }],
});

/**
 * Names needn't be unique, as all direct conversations share one. The test puts them into its
 * fault reports and also picks by name the screens that receive events, so a renamed screen can
 * silently drop out of that set.
 */
type Screen = readonly [name: string, open: () => unknown];

/**
 * Returns every screen of the client with the function that opens it, and a function that closes
 * everything above the workspace.
 */
export async function createEveryScreen(known: DemoData) {
  // Imported during the call, because the test opens its page first and only then asks for the
  // screens.
  const { useNavigation } = await import('#core/navigation/navigation.ts');
  const { openSection } = await import('#home/sections.ts');
  const { openConversation } = await import('#core/navigation/goTo.ts');
  const { openDialog, useOpenDialogs } = await import('#core/navigation/screens.ts');
  const { useWatchTarget } = await import('#core/navigation/watchTarget.ts');
  const { useGameDetails } = await import('#core/games/gameDetails.ts');
  const { useRoom } = await import('#core/navigation/room.ts');
  const { useDenVisit, visitOwnDen } = await import('#core/navigation/denVisit.ts');
  const { useAuth } = await import('#core/session/auth.ts');
  const { useCall } = await import('#voice/stores/call.ts');
  const { useVoice } = await import('#voice/stores/voice.ts');

  const { serverId, conversation, voice } = known;
  const { showServer, showChannel } = useNavigation.getState();
  // Only builds the pair. The navigation changes when the returned function runs, which first
  // switches to the home view in which the section is shown.
  const home = (section: HomeSection): Screen => [
    section,
    () => {
      useNavigation.setState({ homeView: true });
      openSection(section);
    },
  ];
  // Writes an active call straight into the store, without ringing anybody. A docked call hides
  // its chat and a full one shows it.
  const call = (docked: boolean) => () => {
    const { id: conversationId, user: other } = conversation;
    useCall.setState({ status: 'active', conversationId, other, docked, showChat: !docked });
  };

  // Needs the console's dialog to be open already. The code is computed only now, because it
  // depends on the time.
  async function unlockConsole() {
    await fill('Password', known.password);
    await fill('Authenticator code', known.nextCode());
    await click('Unlock');
  }
  async function enterRoom() {
    // The theme comes from the demo data, which chose a voice channel whose theme isn't `None`.
    const { id: channelId, name: channelName, roomTheme } = voice;
    // Enter the room even if the server refuses to let the user join the call.
    await Promise.allSettled([useVoice.getState().join({ channelId, channelName, serverId, roomTheme })]);
    useRoom.getState().launch(channelId);
  }

  // Some places appear twice on purpose. The text channel is already among the `#` entries, but
  // only the name `text channel` makes the test send events there. At most three titles are
  // opened. Their `tmdbId ?? 0` merely satisfies the type, since entries with null were filtered
  // out during loading.
  const screens: readonly Screen[] = [
    ...(['hub', 'friends', 'bots', 'games', 'watch'] as const).map(home),
    ...known.conversations.map(({ id }): Screen => ['conversation', () => openConversation(id)]),
    ['docked call', call(true)],
    ['call', call(false)],
    ...known.titles
      .slice(0, 3)
      .map(
        ({ kind, tmdbId }): Screen => [
          'title',
          () => useWatchTarget.getState().open({ type: 'title', kind, id: tmdbId ?? 0 }),
        ],
      ),
    ...known.bookmarks.map(
      ({ token }): Screen => ['shared list', () => useWatchTarget.getState().open({ type: 'list', token })],
    ),
    ['game', () => useGameDetails.getState().open('Paper Harbor')],
    ...known.servers.map(({ id, name }): Screen => [name, () => showServer(id)]),
    ['own server', () => showServer(serverId)],
    ...known.channels.map(({ id, name }): Screen => [`#${name}`, () => showChannel(id)]),
    ['text channel', () => showChannel(known.text.id)],
    ...Object.entries(dialogs(known)).flatMap(([name, all]) =>
      all.map((props): Screen => [name, () => openDialog(name as DialogName, props as never)]),
    ),
    [
      'unlocked console',
      async () => {
        // The role has to be in the store before the dialog opens. Without a user, nothing is
        // changed here.
        const { user } = useAuth.getState();
        // The spoiled response may lack the user's role, and only the owner can open the console.
        if (user) useAuth.setState({ user: { ...user, role: 'Owner' } });
        openDialog('admin');
        await unlockConsole();
      },
    ],
    ['room', enterRoom],
    ['den', visitOwnDen],
  ];
  // Every step also has to work when its screen isn't open, because the test calls this before
  // each screen, including the first.
  function closeAll() {
    // The second argument replaces the whole state. Merging an empty object instead would leave
    // every dialog open.
    useOpenDialogs.setState({}, true);
    useWatchTarget.getState().close();
    useGameDetails.getState().close();
    // Answers a pending question about switching rooms with no, so that nothing keeps waiting for
    // it after the room has closed.
    useRoom.getState().switchRequest?.resolve(false);
    useRoom.getState().closeServer();
    useDenVisit.getState().close();
    // Resets only the store and tells the server nothing. `docked` and `showChat` keep their
    // values, but `call` sets both each time.
    useCall.setState({ status: 'idle', conversationId: null, other: null });
  }
  return { screens, closeAll };
}
