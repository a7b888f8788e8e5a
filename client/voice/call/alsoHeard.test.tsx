// @vitest-environment happy-dom
import { afterEach, expect, test } from 'vitest';
import { click, getScreenText, render, unmount, waitForText } from '#core/testing/screen.ts';
import { useVoice } from '../stores/voice.ts';
import { AlsoHeard } from './AlsoHeard.tsx';

afterEach(unmount);

test('during a call, the user sees that people in the voice channel can hear them, and can mute themselves there', async () => {
  const peer = { userId: 'noor', speaking: false, muted: false, deafened: false };
  // The bot has the same user id as the person below, so what keeps the notice away must be its
  // connection id.
  useVoice.setState({ channelId: 'fire', channelName: 'Fireplace', peers: { 'bot:music': peer } });
  render(AlsoHeard);
  expect(getScreenText()).toBe('');
  useVoice.setState({ peers: { phone: peer } });
  await waitForText('People in Fireplace can hear you too.');
  // Mutes the user in the voice channel's store. With nobody there able to hear them, the notice
  // goes away.
  await click('Mute there');
  await expect.poll(getScreenText).toBe('');
  expect(useVoice.getState().muted).toBe(true);
});
