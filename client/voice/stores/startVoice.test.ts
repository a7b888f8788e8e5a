// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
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

test('the key for the camera shows nobody to a channel while a call covers everything', () => {
  const [toChannel, toCaller] = [vi.fn(), vi.fn()];
  useVoice.setState({ channelId: 'fire', toggleCamera: toChannel });
  useCall.setState({ status: 'active', conversationId: 'theo', docked: false, toggleCamera: toCaller });
  const stop = startVoice();
  expect(voice().channelControls()?.opens('toggleCamera')).toBe('theo');
  voice().channelControls()?.toggleCamera();
  useCall.setState({ docked: true });
  voice().channelControls()?.toggleCamera();
  expect([toCaller, toChannel].map(({ mock }) => mock.calls.length)).toEqual([1, 1]);
  stop();
});
