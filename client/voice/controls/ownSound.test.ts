/*
 * Runs the mute toggle against the real voice and call stores, setting who is in a channel or call
 * and then reading both mute flags as a pair, voice first.
 */
import { afterEach, expect, test } from 'vitest';
import { useCall } from '../stores/call.ts';
import { useVoice } from '../stores/voice.ts';
import { toggleOwnSound } from './ownSound.ts';

const STORES = [useVoice, useCall] as const;
// The stores outlive a test, so each is replaced whole, not merged, with its initial state.
afterEach(() => {
  useVoice.setState(useVoice.getInitialState(), true);
  useCall.setState(useCall.getInitialState(), true);
});

const mutes = () => STORES.map(store => store.getState().muted);

test('muting at one’s own name never opens a microphone that was closed', () => {
  useVoice.setState({ channelId: 'c1' });
  // The voice channel is asked first and is unmuted, so the wanted state is muted. The call
  // already has it and is skipped; flipping both would give true and false.
  useCall.setState({ status: 'active', muted: true });
  toggleOwnSound('muted');
  expect(mutes()).toEqual([true, true]);
  toggleOwnSound('muted');
  expect(mutes()).toEqual([false, false]);
});

test('without a channel it is for the call, and without either for the next channel', () => {
  toggleOwnSound('muted');
  expect(mutes()).toEqual([true, false]);
  useCall.setState({ status: 'active' });
  toggleOwnSound('muted');
  expect(mutes()).toEqual([true, true]);
});
