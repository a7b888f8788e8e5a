// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { combineStops } from '#core/listeners.ts';
import { closePage, openPageOf } from '#core/testing/page.ts';
import { fakeMicrophone } from '#voice/testing/microphones.ts';
import type { LocalServer } from '../../localserver/server.ts';

/** Maya's page, in her server with a voice channel. */
let server: LocalServer;
/**
 * The id of the server that each test starts in.
 */
let porch: string;
let voiceChannelId: string;
let microphoneRequests: ReturnType<typeof fakeMicrophone>;
/**
 * The stores are typed through `typeof import` because they are only loaded in `beforeEach`, after
 * the page has been opened.
 */
let navigation: typeof import('#core/navigation/navigation.ts')['useNavigation'];
let voice: typeof import('#voice/stores/voice.ts')['useVoice'];
let invites: typeof import('#voice/stores/voiceInvites.ts')['useVoiceInvites'];
let stop: () => void;

beforeEach(async () => {
  server = await openPageOf('maya');
  microphoneRequests = fakeMicrophone();
  const { api } = await import('#core/requests/api.ts');
  const { useServers } = await import('#core/servers/servers.ts');
  ({ useNavigation: navigation } = await import('#core/navigation/navigation.ts'));
  ({ useVoice: voice } = await import('#voice/stores/voice.ts'));
  ({ useVoiceInvites: invites } = await import('#voice/stores/voiceInvites.ts'));
  ({ id: porch } = await useServers.getState().create('Porch', '#ff8552'));
  ({ id: voiceChannelId } = await api.createChannel(porch, 'Fire', 'Voice'));
  await (await import('#core/hub/chatHub.ts')).startHub();
  const { followServer } = await import('#core/navigation/followServer.ts');
  const { followVoice } = await import('./followVoice.ts');
  // `followVoice` reacts to changes in the stores, so it has to be subscribed before a test
  // changes them.
  stop = combineStops([followServer(), followVoice(), voice.getState().start()]);
  // Waits until a channel has been selected, so that this late selection cannot interfere with a
  // channel that a test opens.
  await vi.waitFor(() => expect(navigation.getState().selectedChannelId).not.toBeNull());
});
afterEach(async () => {
  // Leaves while the subscriptions still run, and closes the page last, because leaving may still
  // need it.
  await voice.getState().leave();
  stop();
  await closePage(server);
});

/** Joins as the channel's screen does when it opens. */
async function joinVoice(answer: 'allow' | 'refuse') {
  navigation.getState().showChannel(voiceChannelId);
  // Counts the earlier requests, so that a second join in the same test waits for its own request
  // instead of answering an old one.
  const known = microphoneRequests.length;
  // Not awaited yet, because joining cannot finish before the microphone request below is
  // answered.
  const joining = voice.getState().join({ channelId: voiceChannelId, channelName: 'Fire', serverId: porch });
  await vi.waitFor(() => expect(microphoneRequests.length).toBeGreaterThan(known));
  microphoneRequests.at(-1)?.[answer]();
  await joining;
}
const isVoiceChannelOpen = () => navigation.getState().selectedChannelId === voiceChannelId;

test('coming back to a server opens a text channel, unless the user is still in the voice channel', async () => {
  await joinVoice('allow');
  navigation.setState({ homeView: true });
  // Going home looks for a text channel only if the user is not in the selected channel. Here both
  // ids are the same, so the selection stays.
  expect(isVoiceChannelOpen()).toBe(true);
  // Leaving changes the channel id in the voice store from this channel to null, and that alone
  // triggers the return to a text channel.
  await voice.getState().leave();
  expect(isVoiceChannelOpen()).toBe(false);

  // After a failed join, the channel's screen stays open to show the reason.
  navigation.setState({ homeView: false });
  await expect(joinVoice('refuse')).rejects.toThrow('microphone');
  expect(isVoiceChannelOpen()).toBe(true);
  // The failed join left the user outside the selected channel, so this time going home replaces
  // it.
  navigation.setState({ homeView: true });
  expect(isVoiceChannelOpen()).toBe(false);
});

test('an invite to a deleted channel shows a notice', async () => {
  navigation.setState({ homeView: true });
  // No list contains this id, so the request goes the whole way: the first lookup fails, the
  // channels are reloaded, the second lookup fails, and the notice appears.
  invites.getState().go(porch, 'gone');
  await vi.waitFor(
    () => expect(voice.getState().notice).toMatch(/^Could not open that voice channel/),
    10_000,
  );
  // The request is cleared, so it cannot open anything later, and the user stays on the home view.
  expect([invites.getState().pendingJoin, navigation.getState().homeView]).toEqual([null, true]);
});

test('renaming a channel updates its name for the people in it', async () => {
  await joinVoice('allow');
  const { api } = await import('#core/requests/api.ts');
  await api.updateChannel(porch, voiceChannelId, { name: 'Card cave', roomTheme: 'Cinema' });
  // The new list is what passes the change on: `followVoice` watches the server lists and copies
  // the name and theme into the voice store.
  await (await import('#core/servers/serverLists.ts')).reloadLists(porch, 'channels');
  expect(voice.getState()).toMatchObject({ channelName: 'Card cave', roomTheme: 'Cinema' });
});
