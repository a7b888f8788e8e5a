// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { Channel } from '#contract/places/servers.ts';
import { closePage, openPage } from '#core/testing/page.ts';
import { DEMO_PASSWORD } from '../../../localserver/demoData/addDemoData.ts';
import { type LocalServer, startLocalServer } from '../../../localserver/server.ts';
import { openRoomHub, type Person, signIn } from '../../../localserver/testPerson.ts';
import type { CreateLoungeScene, LoungeScene } from '../scene/loungeScene.ts';
import type { openRoom } from './openRoom.ts';
import type { RoomViewStore } from './roomView.ts';

let server: LocalServer;
let priya: Person;
let channelId: string;
/** The state of the room on Sam's page. */
let view: RoomViewStore;
/**
 * Two tests close the room themselves and `afterEach` then closes it again, so `close` has to
 * allow a second call.
 */
let room: ReturnType<typeof openRoom> | undefined;
let frame: HTMLElement;
const onOver = vi.fn();

beforeEach(async () => {
  server = await startLocalServer({ demo: true });
  priya = await signIn(server, 'priya');
  const [porch] = (await priya.request('GET', '/api/servers')).body;
  const channels: Channel[] = (await priya.request('GET', `/api/servers/${porch.id}/channels`)).body;
  channelId = channels.find(({ name }) => name === 'Game table')?.id ?? '';
  openPage(server);
  frame = document.body.appendChild(document.createElement('section'));
});
afterEach(async () => {
  room?.close();
  room = undefined;
  frame.remove();
  onOver.mockReset();
  await closePage(server);
});

/** A scene that draws nothing and records its calls. */
function fakeScene(): LoungeScene {
  const received: Record<string, unknown> = {};
  // A method name gets its mock on first access and keeps it, so `scene.showChat` in a test is the
  // same mock that the room has called.
  return new Proxy({} as LoungeScene, {
    get(_, name: string) {
      received[name] ??= vi.fn();
      return received[name];
    },
  });
}

async function open(createScene: CreateLoungeScene) {
  // The stores and the room load only now, after `openPage` has run. The top of the file imports
  // just the types of `openRoom` and its view.
  const { useAuth } = await import('#core/session/auth.ts');
  await useAuth.getState().login('sam', DEMO_PASSWORD);
  const { useVoice } = await import('#voice/stores/voice.ts');
  // Must come before `openRoom`, which reports the end only when the voice channel changes from
  // this room's ID to another value.
  useVoice.setState({ channelId });
  const { createRoomView } = await import('./roomView.ts');
  view = createRoomView();
  const { openRoom } = await import('./openRoom.ts');
  room = openRoom({
    container: frame.appendChild(document.createElement('div')),
    view,
    channelId,
    userId: useAuth.getState().user?.id ?? '',
    theme: 'GameRoom',
    createScene,
    people: () => new Map(),
    onOver,
  });
  return { useVoice };
}

async function enterAsPriya() {
  const { hub } = await openRoomHub(server, priya);
  await hub.invoke('Join', channelId);
  return hub;
}

test('people sound quieter from further away, until the user leaves the voice channel', async () => {
  const hub = await enterAsPriya();
  const scene = fakeScene();
  const { useVoice } = await open(({ onStatus }) => {
    // Reported while the scene is still being created, so before the session starts. It goes to a
    // separate status line, and therefore stays when joining clears `status`.
    onStatus('3D rendering stopped.');
    return scene;
  });
  await vi.waitFor(() => expect(view.getState().avatars).toHaveLength(2));
  expect(view.getState()).toMatchObject({ status: '', sceneStatus: '3D rendering stopped.' });

  const { proximityFactor } = await import('#voice/playback/volumes.ts');
  await hub.invoke('MoveAt', 30, 0, 0, null, 5);
  await vi.waitFor(() => expect(proximityFactor(channelId, priya.id)).toBeCloseTo(0.35));
  await hub.invoke('SendChat', 'Over here!');
  await vi.waitFor(() => expect(scene.showChat).toHaveBeenCalledWith(priya.id, 'Over here!'));

  // Zustand calls its subscribers inside `setState`, so the next line needs no wait. `onOver` is a
  // mock that closes nothing, so the test closes the room itself.
  useVoice.setState({ channelId: null });
  expect(onOver).toHaveBeenCalled();
  room?.close();
  expect(scene.dispose).toHaveBeenCalled();
  expect(proximityFactor(channelId, priya.id)).toBe(1);
  await hub.stop();
});

test('keeps showing the video and the chat while offline', async () => {
  const hub = await enterAsPriya();
  await hub.invoke('SendChat', 'Shh, it begins.');
  await hub.invoke('ControlVideo', 'load', 'aaaaaaaaaaa', 0);
  await open(fakeScene);
  const seen = () => [view.getState().video?.videoId, view.getState().messages.length];
  await vi.waitFor(() => expect(seen()).toEqual(['aaaaaaaaaaa', 1]));
  server.hangUp();
  await vi.waitFor(() => expect(view.getState().status).toBe('Reconnecting...'));
  // While offline, `openRoom` ignores a missing video, and an empty message list unless the chat
  // history is complete, so both values stay.
  expect(seen()).toEqual(['aaaaaaaaaaa', 1]);

  const again = await enterAsPriya();
  await again.invoke('DeleteRoomChat', 1);
  await vi.waitFor(() => expect(view.getState().status).toBe(''));
  // Now an empty list has to reach the view, which `openRoom` allows only when
  // `chatHistoryComplete` is set. The count goes from 1 to 0 and the video stays.
  await vi.waitFor(() => expect(seen()).toEqual(['aaaaaaaaaaa', 0]));
  await again.stop();
});

test('does not enter the room on a device without 3D', async () => {
  const hub = await enterAsPriya();
  // The error makes `openRoom` skip `session.start`, so Sam never joins and the list of avatars
  // stays empty.
  await open(() => {
    throw new Error('No WebGL.');
  });
  expect(view.getState().status).toContain('3D is unavailable');
  expect(await hub.invoke('MoveAt', 0, 0, 0, null, 5)).not.toBeNull();
  expect(view.getState().avatars).toEqual([]);

  const { useLoungePresence } = await import('#core/people/loungePresence.ts');
  const others = new Set([priya.id]);
  useLoungePresence.getState().setPresence(channelId, others);
  room?.close();
  // `close` clears the presence only if the view has avatars. It has none here, so the very same
  // set must remain.
  expect(useLoungePresence.getState().byChannel[channelId]).toBe(others);
  await hub.stop();
});

test('keeps the camera view when the theme changes, and shows an error if a theme fails to load', async () => {
  const scenes = [fakeScene(), fakeScene()];
  const themes: string[] = [];
  await open(({ theme }) => {
    // `push` returns the new length, so the first theme gets index 0 and the second index 1. The
    // third gets index 2, where there is no scene, and throws.
    const scene = scenes[themes.push(theme) - 1];
    if (!scene) throw new Error('Out of memory.');
    return scene;
  });
  expect(scenes[0]?.focus).toHaveBeenCalled();
  view.setState({ cameraView: 'overview', isTvFocused: true });
  // The input is a sibling of the room's container. `show` looks for a focused field in their
  // common parent, and then leaves the focus there.
  frame.appendChild(document.createElement('input')).focus();
  room?.changeTheme('Cinema');
  expect(scenes[1]?.focus).not.toHaveBeenCalled();
  expect(scenes[0]?.dispose).toHaveBeenCalled();
  expect(scenes[1]?.setView).toHaveBeenCalledWith('overview');
  expect(scenes[1]?.setScreenFocus).toHaveBeenCalledWith(true);
  room?.changeTheme('Lounge');
  expect(themes).toEqual(['GameRoom', 'Cinema', 'Lounge']);
  // The old scene is removed before the next one is created, so a theme that fails leaves `scene`
  // at null instead of bringing Cinema back.
  expect(view.getState()).toMatchObject({ scene: null, sceneError: 'Could not load this room theme.' });
});
