// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { LocalServer } from '../../../localserver/server.ts';
import { inviteFriend } from '../../../localserver/testPerson.ts';
import type { Message } from '../messages/conversation.ts';
import { desktopNotifications } from '../testing/desktopNotifications.ts';
import { closePage, intercept, openPageOf } from '../testing/page.ts';

let server: LocalServer;
/**
 * The modules under test are assigned in `beforeEach`, once `openPageOf` has set up the page. Up
 * here they are only types.
 */
let api: typeof import('../requests/api.ts')['api'];
let servers: typeof import('../servers/servers.ts')['useServers'];
let list: typeof import('../servers/servers.ts')['serverList'];
let lists: typeof import('../servers/serverLists.ts');
let navigation: typeof import('./navigation.ts')['useNavigation'];
let goTo: typeof import('./goTo.ts');
let news: typeof import('../notifications/toastMessage.ts')['useToastMessage'];
let stop: () => void;
let household: string;
let garden: string;

beforeEach(async () => {
  server = await openPageOf('maya');
  ({ api } = await import('../requests/api.ts'));
  ({ serverList: list, useServers: servers } = await import('../servers/servers.ts'));
  lists = await import('../servers/serverLists.ts');
  ({ useNavigation: navigation } = await import('./navigation.ts'));
  goTo = await import('./goTo.ts');
  ({ useToastMessage: news } = await import('../notifications/toastMessage.ts'));
  const { followServer } = await import('./followServer.ts');
  // Garden is made first and gets a second channel. Household is then selected, so Garden is the
  // server that remains when a test deletes Household.
  ({ id: garden } = await servers.getState().create('Garden', '#3f8f6a'));
  await api.createChannel(garden, 'roses', 'Text');
  ({ id: household } = await servers.getState().create('Household', '#ff8552'));
  servers.getState().select(household);
  stop = followServer();
  // Waits for the first lists, so that each test starts with a channel selected.
  await vi.waitFor(() => expect(shown()).toEqual(['Household', 'general']));
});
afterEach(async () => {
  stop();
  await closePage(server);
});

/** Returns the names of the current server and its selected channel. */
function shown() {
  const { servers: all, currentId } = servers.getState();
  const { selectedChannelId } = navigation.getState();
  // The name is undefined while the channels of the server are still loading, or when nothing is
  // selected.
  const channel = lists.getServerLists(currentId).channels?.find(({ id }) => id === selectedChannelId);
  return [all.find(({ id }) => id === currentId)?.name, channel?.name];
}
const newsTitle = () => news.getState().message?.title;
/**
 * Asks the server and not the loaded lists, so it also finds channels that the client doesn't know
 * yet.
 */
const channelNamed = async (serverId: string, name: string) =>
  (await api.serverChannels(serverId)).find(channel => channel.name === name)?.id ?? '';

test('a notification opens a channel of another server', async () => {
  const channelId = await channelNamed(garden, 'roses');
  goTo.navigateTo({ type: 'channel', serverId: garden, channelId });
  await vi.waitFor(() => expect(shown()).toEqual(['Garden', 'roses']));
});

test('a notification shows the first text channel if its channel was deleted, and changes nothing if its server was deleted', async () => {
  // No channel has this id, which is how a deleted one looks to the client.
  goTo.navigateTo({ type: 'channel', serverId: garden, channelId: 'gone' });
  await vi.waitFor(() => expect(shown()).toEqual(['Garden', 'general']));
  // The lists of both servers are loaded now.
  for (const [serverId, name] of [
    [garden, 'Garden'],
    [household, 'Household'],
  ] as const) {
    goTo.navigateTo({ type: 'channel', serverId, channelId: 'gone' });
    await vi.waitFor(() => expect(shown()).toEqual([name, 'general']));
  }
  // The loop ended in Household. Starting from Garden shows that the failed navigation leaves the
  // current place alone, and doesn't fall back to another server.
  navigation.getState().showServer(garden);
  await list.reload();
  goTo.navigateTo({ type: 'channel', serverId: 'left', channelId: 'gone' });
  await vi.waitFor(() => expect(newsTitle()).toBe('That server is no longer available'));
  expect(shown()).toEqual(['Garden', 'general']);
});

test('a notification opens a channel or server that is newer than the loaded lists', async () => {
  // Created through the API and not through the store, so the loaded lists don't contain it.
  const { id: channelId } = await api.createChannel(household, 'soup', 'Text');
  goTo.navigateTo({ type: 'channel', serverId: household, channelId });
  await vi.waitFor(() => expect(shown()).toEqual(['Household', 'soup']));
  await list.reload();
  const { id: serverId } = await api.createServer('Cellar', '#3f8f6a');
  goTo.navigateTo({ type: 'channel', serverId, channelId: await channelNamed(serverId, 'general') });
  await vi.waitFor(() => expect(shown()).toEqual(['Cellar', 'general']));
  // The user asked for this channel, so it doesn't count as a move by the client, and there is no
  // toast.
  expect([navigation.getState().isMoved, newsTitle()]).toEqual([false, undefined]);
});

test('a notification finds a channel whose server is not known, or shows that the channel was deleted, even on a new page', async () => {
  const { id: channelId } = await api.createChannel(garden, 'tulips', 'Text');
  // Imitates a page that has just loaded: no known servers and nothing selected. The target below
  // has no `serverId` either, so its server has to be found from the channel alone.
  const freshPage = () => {
    list.forget();
    navigation.getState().reset();
  };
  freshPage();
  goTo.navigateTo({ type: 'channel', channelId });
  await vi.waitFor(() => expect(shown()).toEqual(['Garden', 'tulips']));
  freshPage();
  // Every plain object inherits a property of this name, so a careless lookup by id would seem to
  // find a channel.
  goTo.navigateTo({ type: 'channel', channelId: 'constructor' });
  await vi.waitFor(() => expect(newsTitle()).toBe('That channel is no longer available'));
  expect(navigation.getState().homeView).toBe(true);

  // With one server's channels unreadable, nobody can tell whether the channel is gone. The toast
  // must therefore say that opening failed, not that the channel was deleted.
  intercept(`/api/servers/${garden}/channels`, async () => new Response('{}', { status: 500 }));
  goTo.navigateTo({ type: 'channel', channelId: 'gone' });
  await vi.waitFor(() => expect(newsTitle()).toBe('Could not open that channel'));
});

test('when the open channel or its server is deleted, shows a toast and marks the next channel as not chosen by the user', async () => {
  const party = await api.createChannel(household, 'surprise-party', 'Text');
  lists.invalidateLists('channels');
  // The client has to know the channel before it is deleted, because the toast gives its name.
  await vi.waitFor(() => expect(lists.getServerLists(household).channels).toContainEqual(party));
  navigation.getState().showChannel(party.id);
  // Deleted through the API, as if by someone else. The client learns of it only from the reload
  // that follows.
  await api.deleteChannel(household, party.id);
  lists.invalidateLists('channels');
  await vi.waitFor(() => expect(shown()).toEqual(['Household', 'general']));
  expect([navigation.getState().isMoved, newsTitle()]).toEqual([
    true,
    '#surprise-party is no longer available',
  ]);

  // A choice by the user clears `isMoved`, so the true expected below can only come from the
  // deletion of the server.
  navigation.getState().showServer(household);
  expect(navigation.getState().isMoved).toBe(false);
  await api.deleteServer(household);
  await list.reload();
  await vi.waitFor(() => expect(shown()).toEqual(['Garden', 'general']));
  expect([navigation.getState().isMoved, newsTitle()]).toEqual([true, 'Household is no longer available']);
});

test('closes the thread and the chat tools when the user leaves their channel', async () => {
  const { openDialog, useOpenDialogs } = await import('./screens.ts');
  const attic = await api.createChannel(household, 'attic', 'Text');
  // The client must know the attic before the first case can show it.
  await lists.reloadLists(household, 'channels');
  const { showChannel, showServer } = navigation.getState();
  const here = await channelNamed(household, 'general');
  // The order matters: the last way deletes Household, which the loop opens again at the start of
  // each round.
  const leave = {
    'for another channel': () => showChannel(attic.id),
    'for another server': () => showServer(garden),
    'for Home': () => navigation.setState({ homeView: true }),
    'since the server is gone': () => servers.getState().remove(household),
  };
  for (const [why, go] of Object.entries(leave)) {
    showServer(household);
    showChannel(here);
    openDialog('chatTools', { tab: 'pins' });
    // An empty root will do, since only the names of the open dialogs are checked.
    openDialog('thread', { channelId: here, root: {} as Message });
    // Showing the channel that is already open is not leaving it, so both dialogs must survive
    // this.
    showChannel(here);
    expect(Object.keys(useOpenDialogs.getState())).toEqual(['chatTools', 'thread']);
    // Only removing the server takes time; awaiting the other ways does no harm.
    await go();
    expect(useOpenDialogs.getState(), why).toEqual({});
  }
});

test('does not show lists under another server when they arrive after the user has moved on', async () => {
  // Holds the real answer until the user is back in Household, so the list of Garden arrives under
  // the wrong server.
  const late = intercept(`/api/servers/${garden}/channels`, async send => {
    const answer = await send();
    navigation.getState().showServer(household);
    return answer;
  });
  navigation.getState().showServer(garden);
  expect(shown()).toEqual(['Garden', undefined]);
  // Without this wait, the checks below could pass before the late answer has arrived.
  await vi.waitFor(() => expect(late).toHaveResolved());
  await vi.waitFor(() => expect(shown()).toEqual(['Household', 'general']));
  expect(lists.getServerLists(household).channels?.map(({ name }) => name)).not.toContain('roses');
});

test('reports a failed load, keeps the loaded lists, and tries again on the next change or after a sleep', async () => {
  const { startHub } = await import('../hub/chatHub.ts');
  const { emitMissed } = await import('../hub/missed.ts');
  await startHub();
  lists.useServerLists.getState().start();
  // Counting from 1, odd requests fail and even ones go through. Each round of the loop uses two:
  // the change fails, and the next attempt succeeds.
  const channels = intercept(`/api/servers/${household}/channels`, async send =>
    channels.mock.calls.length % 2 === 1 ? new Response('{}', { status: 500 }) : send(),
  );
  const change = () => lists.invalidateLists('channels');
  const failed = () => lists.useServerLists.getState().failed;
  // Both triggers must lead to a new attempt: another change, and events missed during a sleep.
  for (const tryAgain of [change, () => emitMissed('sleep')]) {
    const known = lists.getServerLists(household).channels;
    change();
    await vi.waitFor(() => expect(failed()).toHaveLength(1));
    // Compares by identity: a failed load must leave the very same list in place, not an equal
    // copy or an empty one.
    expect(lists.getServerLists(household).channels).toBe(known);
    tryAgain();
    await vi.waitFor(() => expect(failed()).toEqual([]));
  }
});

test('keeps a channel selected while it exists', async () => {
  const attic = await api.createChannel(household, 'attic', 'Text');
  const change = () => lists.invalidateLists('channels');
  change();
  await vi.waitFor(() => expect(lists.getServerLists(household).channels).toContainEqual(attic));
  navigation.getState().showChannel(attic.id);
  // This reload happens while the attic still exists, so the selection must not fall back to the
  // first channel.
  change();
  await vi.waitFor(() => expect(shown()).toEqual(['Household', 'attic']));
  await api.deleteChannel(household, attic.id);
  change();
  await vi.waitFor(() => expect(shown()).toEqual(['Household', 'general']));
});

test('with notifications for mentions only, shows mentions from servers that were never opened', async () => {
  const { useSettings } = await import('../settings/settings.ts');
  useSettings.getState().update({ notifyMentionsOnly: true });
  // Hides the outer `shown` within this test: here it is the collected desktop notifications.
  const shown = desktopNotifications();
  const { useChat } = await import('../messages/chat.ts');
  const stops = [lists.useServerLists.getState().start(), useChat.getState().start()];
  const sam = await inviteFriend(server, 'sam', (await api.createInvite()).code);
  await sam.request('POST', '/api/servers/join', await api.createServerInvite(garden));
  const roses = await channelNamed(garden, 'roses');
  // Sends the message again on every attempt, since one that arrives before the client is ready
  // would not be shown, and waiting alone wouldn't bring another. Repeats do no harm, because one
  // match is enough.
  await vi.waitFor(async () => {
    await sam.hub.invoke('SendMessage', roses, '@maya They bloom!', null, null);
    expect(shown).toContain('sam mentioned you · Garden: @maya They bloom!');
  });
  for (const end of stops) end();
});

// After Household goes, Garden is still there to move to. Only the second removal leaves nothing,
// and then the channel must be cleared along with the server.
test('clears the selection when the last server is deleted', async () => {
  await servers.getState().remove(household);
  await servers.getState().remove(garden);
  expect(servers.getState().currentId).toBeNull();
  expect(navigation.getState().selectedChannelId).toBeNull();
});
