// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { useNavigation } from '#core/navigation/navigation.ts';
import { SETTINGS_KEY, useSettings } from '#core/settings/settings.ts';
import { voice } from '#core/voiceLink.ts';
import { useCall } from './call.ts';
import { startVoice } from './startVoice.ts';
import { useVoice } from './voice.ts';

test('a microphone that is chosen in another window is heard in this one, too', () => {
  const [inChannel, inCall] = [vi.fn(), vi.fn()];
  useVoice.setState({ changeInputDevice: inChannel });
  useCall.setState({ changeInputDevice: inCall });
  const stop = startVoice();
  useSettings.getState().update({ soundVolume: 0.5 });
  expect(inChannel).not.toHaveBeenCalled();

  const stored = JSON.parse(localStorage.getItem(SETTINGS_KEY) ?? '');
  localStorage.setItem(SETTINGS_KEY, JSON.stringify({ ...stored, inputDeviceId: 'headset' }));
  window.dispatchEvent(new StorageEvent('storage', { key: SETTINGS_KEY }));
  expect([inChannel, inCall].map(({ mock }) => mock.calls.length)).toEqual([1, 1]);
  stop();
});

test('while a call covers everything, the keys for the camera and for leaving are about the call, not a channel behind it', () => {
  const inChannel = { toggleCamera: vi.fn(), leave: vi.fn() };
  const inCall = { toggleCamera: vi.fn(), endCall: vi.fn() };
  useVoice.setState({ channelId: 'fire', ...inChannel });
  useCall.setState({ status: 'active', conversationId: 'theo', docked: false, ...inCall });
  const stop = startVoice();
  const steered = () => voice().channelControls() ?? voice().callControls();
  const press = () => {
    steered()?.toggleCamera();
    steered()?.disconnect();
    return [inCall.toggleCamera, inCall.endCall, inChannel.toggleCamera, inChannel.leave].map(
      ({ mock }) => mock.calls.length,
    );
  };
  expect([steered()?.opens('toggleCamera'), press()]).toEqual(['theo', [1, 1, 0, 0]]);
  useCall.setState({ docked: true });
  expect([steered()?.opens('toggleCamera'), press()]).toEqual(['fire', [1, 1, 1, 1]]);
  stop();
});

test('a call made from a drawer is at hand once the other answers', () => {
  const stop = startVoice();
  useCall.setState({ status: 'outgoing' });
  useNavigation.getState().openDrawer('members');
  useCall.setState({ status: 'active' });
  expect(useNavigation.getState().drawer).toBeNull();
  stop();
});
