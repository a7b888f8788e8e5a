// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { useRoom } from '#core/navigation/room.ts';
import { useSettings } from '#core/settings/settings.ts';
import { useCall } from '#voice/stores/call.ts';
import { useVoice } from '#voice/stores/voice.ts';
import { installBackgroundPowerSave } from './backgroundPowerSave.ts';

test('throttles the hidden window, but not during a talk or in a 3D room', () => {
  const setBackgroundThrottling = vi.fn();
  // Stubbed before the install, which reads the bridge just once.
  vi.stubGlobal('quorvel', { performance: { setBackgroundThrottling } });
  const stop = installBackgroundPowerSave();
  // Removes the recorded calls as it reads them, so each expectation covers only what was sent
  // since the last one.
  const getSent = () => setBackgroundThrottling.mock.calls.splice(0).flat();
  expect(getSent()).toEqual([true]);

  // The call begins before the voice channel is left, so something needs full speed throughout.
  // Three changes therefore send a single `false`.
  useVoice.setState({ channelId: 'fireplace' });
  useCall.setState({ status: 'active' });
  useVoice.setState({ channelId: null });
  expect(getSent()).toEqual([false]);
  useCall.setState({ status: 'idle' });
  useRoom.getState().enter({ id: 'den', name: 'Den', close: () => undefined });
  useRoom.getState().exit('den');
  expect(getSent()).toEqual([true, false, true]);
  useSettings.getState().update({ backgroundPowerSave: false });
  useSettings.getState().update({ backgroundPowerSave: true });
  expect(getSent()).toEqual([false, true]);

  // The window is throttled at this point, so stopping has to send a last `false` to bring it back
  // to full speed.
  stop();
  useSettings.getState().update({ backgroundPowerSave: false });
  expect(getSent()).toEqual([false]);
});
