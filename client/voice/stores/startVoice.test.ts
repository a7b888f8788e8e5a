// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { SETTINGS_KEY, useSettings } from '#core/settings/settings.ts';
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
