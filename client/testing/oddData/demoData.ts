/*
 * Reads the records of a running local server over its HTTP API, so that tests can refer to ids
 * that really exist there. The first server in the list decides which channels, members and events
 * are loaded, and its first text channel decides which messages. A multi-factor setup follows,
 * whose secret stays available through the returned code function.
 */
import type { DirectConversation } from '#contract/chat/direct.ts';
import type { ChannelMessage } from '#contract/chat/messages.ts';
import type { WatchBookmark, WatchCollection } from '#contract/library/watch.ts';
import type { DenLayout } from '#contract/places/denLayout.ts';
import type { ServerEvent } from '#contract/places/events.ts';
import type { Channel, Server, ServerMember } from '#contract/places/servers.ts';
import { DEMO_PASSWORD } from '../../../localserver/demoData/addDemoData.ts';
import type { LocalServer } from '../../../localserver/server.ts';
import { getAuthenticatorCode, sendRequest } from '../../../localserver/testPerson.ts';

export type DemoData = Awaited<ReturnType<typeof loadDemoData>>;

/**
 * Throws on an empty list, so that a gap in the demo data shows up while loading and not later as
 * an undefined id in some screen.
 */
const first = <Item>(items: readonly Item[]): Item => {
  const [item] = items;
  if (!item) throw new Error('The demo data has no such record.');
  return item;
};

/**
 * Loads everything that the signed-in owner of the installation can see, and sets up an
 * authenticator to unlock the console.
 */
export async function loadDemoData(server: LocalServer, token: string, ownId: string) {
  const get = async (path: string) =>
    (await sendRequest(server, 'GET', `/api/${path}`, undefined, token)).body;
  const post = async (path: string, body?: object) =>
    (await sendRequest(server, 'POST', `/api/${path}`, body, token)).body;

  const servers: readonly Server[] = await get('servers');
  const { id: serverId } = first(servers);
  const channels: readonly Channel[] = await get(`servers/${serverId}/channels`);
  // Messages are read from this channel alone, so it needs at least one, or the lookup of the
  // first message below throws.
  const text = first(channels.filter(({ type }) => type === 'Text'));
  const members: readonly ServerMember[] = await get(`servers/${serverId}/members`);
  const events: readonly ServerEvent[] = await get(`servers/${serverId}/events`);
  const messages: readonly ChannelMessage[] = await get(`channels/${text.id}/messages`);
  const conversations: readonly DirectConversation[] = await get('dms');
  const library: readonly WatchCollection[] = await get('watch/library');
  const den: DenLayout = await get(`dens/${ownId}`);
  const bookmarks: readonly WatchBookmark[] = await get('watch/bookmarks');

  // The setup has to come first, because its response holds the secret from which the confirming
  // code is computed.
  const { secret } = await post('me/mfa/setup');
  await post('me/mfa/setup/verify', { code: getAuthenticatorCode(secret) });

  // The voice channel must have a room theme, because a screen enters its 3D room. Library entries
  // without a `tmdbId` are dropped, as a title is opened by that number.
  return {
    servers,
    serverId,
    channels,
    text,
    voice: first(channels.filter(({ type, roomTheme }) => type === 'Voice' && roomTheme !== 'None')),
    friend: first(members.filter(({ userName }) => userName === 'sam')),
    event: first(events),
    message: first(messages),
    conversations,
    conversation: first(conversations),
    titles: library.flatMap(({ entries }) => entries).filter(({ tmdbId }) => tmdbId !== null),
    bookmarks,
    den,
    password: DEMO_PASSWORD,
    /** Returns the next code, because each code works only once and the setup has used the current one. */
    nextCode: () => getAuthenticatorCode(secret, Date.now() + 30_000),
  };
}
