// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { useNavigation } from '#core/navigation/navigation.ts';
import { getVoice } from '#core/navigation/voice.ts';
import { SETTINGS_KEY, useSettings } from '#core/settings/settings.ts';
import { useCall } from './call.ts';
import { pressMainButton } from './muting/mainButtons.ts';
import { startVoice } from './startVoice.ts';
import { useVoice } from './voice.ts';

test('switches to a microphone that was chosen in another window', () => {
  const [inChannel, inCall] = [vi.fn(), vi.fn()];
  useVoice.setState({ changeInputDevice: inChannel });
  useCall.setState({ changeInputDevice: inCall });
  const stop = startVoice();
  // Neither the microphone nor the noise suppression changes here, so the talks must be left
  // alone.
  useSettings.getState().update({ soundVolume: 0.5 });
  expect(inChannel).not.toHaveBeenCalled();

  const stored = JSON.parse(localStorage.getItem(SETTINGS_KEY) ?? '');
  // Written past the store, as another window would do it. Browsers send the storage event only to
  // the other windows, so the test has to dispatch it itself.
  localStorage.setItem(SETTINGS_KEY, JSON.stringify({ ...stored, inputDeviceId: 'headset' }));
  window.dispatchEvent(new StorageEvent('storage', { key: SETTINGS_KEY }));
  expect([inChannel, inCall].map(({ mock }) => mock.calls.length)).toEqual([1, 1]);
  stop();
});

test('while a call covers everything, the camera and leave shortcuts control the call, not a channel behind it', () => {
  const inChannel = { toggleCamera: vi.fn(), leave: vi.fn() };
  const inCall = { toggleCamera: vi.fn(), endCall: vi.fn() };
  useVoice.setState({ channelId: 'fire', ...inChannel });
  useCall.setState({ status: 'active', conversationId: 'theo', docked: false, ...inCall });
  const stop = startVoice();
  // The channel's controls are asked for first and are null while a call covers the workspace.
  // Only then does the call get the keys.
  const controls = () => getVoice().channelControls() ?? getVoice().callControls();
  const press = () => {
    controls()?.toggleCamera();
    controls()?.disconnect();
    return [inCall.toggleCamera, inCall.endCall, inChannel.toggleCamera, inChannel.leave].map(
      ({ mock }) => mock.calls.length,
    );
  };
  expect(press()).toEqual([1, 1, 0, 0]);
  useCall.setState({ docked: true });
  // The mocks keep counting. The first press reached only the call, and the second, with the call
  // docked, only the channel.
  expect(press()).toEqual([1, 1, 1, 1]);
  stop();
});

test('the main buttons mute and unmute a call or a channel, mute both together, and then unmute only the call', () => {
  const press = (channelId: string | null, status: 'idle' | 'active', otherLeft = false) => {
    useVoice.setState({ channelId, muted: false });
    useCall.setState({ status, muted: false, otherLeft });
    // Presses twice without a reset in between. Each pair holds the channel's mute first and then
    // the call's.
    return [1, 2].map(() => {
      pressMainButton('muted');
      return [useVoice.getState().muted, useCall.getState().muted];
    });
  };
  // Without any talk, the press is kept in the voice store.
  expect(press(null, 'idle')).toEqual([
    [true, false],
    [false, false],
  ]);
  expect(press('fire', 'idle')).toEqual([
    [true, false],
    [false, false],
  ]);
  expect(press(null, 'active')).toEqual([
    [false, true],
    [false, false],
  ]);
  // The second press opens only the call, so that people in the channel don't hear what is said
  // there.
  expect(press('fire', 'active')).toEqual([
    [true, true],
    [true, false],
  ]);
  // Only people in the channel can hear the user once the other person has left the call.
  expect(press('fire', 'active', true)).toEqual([
    [true, true],
    [false, false],
  ]);
});

test('closes an open drawer when the other person answers', () => {
  const stop = startVoice();
  // The drawer closes only on the change to active, so the call must be in another status before.
  useCall.setState({ status: 'outgoing' });
  useNavigation.getState().openDrawer('members');
  useCall.setState({ status: 'active' });
  expect(useNavigation.getState().drawer).toBeNull();
  stop();
});
