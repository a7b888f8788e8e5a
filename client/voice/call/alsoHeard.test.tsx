// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest';
import { click, render, unmount, waitForText } from '#core/testing/screen.ts';
import { hasJustShifted } from '#ui/layoutShifts.ts';
import { useCall } from '../stores/call.ts';
import { startMuteState } from '../stores/own/muteState.ts';
import { useVoice } from '../stores/voice.ts';
import { AlsoHeard } from './AlsoHeard.tsx';

afterEach(unmount);

test('pressing "Mute there" just as the user leaves the channel does not unmute the call', async () => {
  startMuteState({ talkKind: 'voice', talkId: 'fire', isTakenOver: false });
  startMuteState({ talkKind: 'direct', talkId: 'theo', isTakenOver: false });
  useVoice.setState({ channelId: 'fire' });
  useCall.setState({ status: 'active' });
  useCall.getState().toggleMute();
  render(AlsoHeard);
  await waitForText('can hear you.');
  void useVoice.getState().leave();
  await click('Mute there');
  expect(useCall.getState().muted).toBe(true);
});

test.each([{ otherLeft: false }, { otherLeft: true }])(
  'a quick second press on "Mute there" does not unmute the user (%o)',
  async ({ otherLeft }) => {
    useCall.setState({ status: 'active', muted: false, otherLeft });
    useVoice.setState({
      channelId: 'fire',
      muted: false,
      toggleMute: () => useVoice.setState(({ muted }) => ({ muted: !muted })),
    });
    render(AlsoHeard);
    await click('Mute there');
    await new Promise(requestAnimationFrame);
    document.querySelector('button')?.click();
    expect(useVoice.getState().muted).toBe(true);
  },
);

test('during a call, one press mutes the user and turns off their camera in the channel, and the next one stops the shared screen', async () => {
  useCall.setState({ status: 'active' });
  useVoice.setState({
    channelId: 'fire',
    muted: false,
    cameraOn: true,
    screenOn: true,
    toggleMute: () => useVoice.setState({ muted: true }),
    toggleCamera: async () => useVoice.setState({ cameraOn: false }),
    toggleScreen: async () => useVoice.setState({ screenOn: false }),
  });
  render(AlsoHeard);
  await click('Mute and turn off camera there');
  await waitForText('can see your screen.');
  expect(useVoice.getState()).toMatchObject({ muted: true, cameraOn: false, screenOn: true });
  await click('Stop sharing there');
  expect(useVoice.getState().screenOn).toBe(false);
});

test('a user who is muted in the channel and left alone in a call sees that nobody hears them, and can unmute', async () => {
  const toggleMute = () => useVoice.setState(({ muted }) => ({ muted: !muted }));
  const toggleScreen = vi.fn();
  useCall.setState({ status: 'active', muted: false, otherLeft: true });
  useVoice.setState({
    channelId: 'fire',
    muted: true,
    cameraOn: false,
    screenOn: false,
    toggleMute,
    toggleScreen,
  });
  render(AlsoHeard);
  await waitForText("You're muted in");
  const buttons = [...document.querySelectorAll('button')];
  expect(buttons.map(({ textContent }) => textContent)).toEqual(['Unmute there']);
  const isSurprise = hasJustShifted({ target: buttons[0] ?? null, clientX: 0, clientY: 0, timeStamp: 0 });
  expect(isSurprise, 'a press meant for what it covers does not unmute').toBe(true);
  await click('Unmute there');
  await new Promise(requestAnimationFrame);
  buttons[0]?.click();
  await waitForText('can hear you.');
  expect([useVoice.getState().muted, toggleScreen.mock.calls]).toEqual([false, []]);
});

test('offers to end the call if both people are also in the same voice channel', async () => {
  const endCall = vi.fn(async () => undefined);
  const peer = { userId: 'theo', speaking: false, muted: false, deafened: false };
  useCall.setState({
    status: 'active',
    muted: false,
    otherLeft: false,
    other: { id: 'theo' } as never,
    endCall,
  });
  useVoice.setState({
    channelId: 'fire',
    channelName: 'Fireplace',
    muted: false,
    cameraOn: false,
    screenOn: false,
    peers: { laptop: peer },
  });
  render(AlsoHeard);
  await waitForText("You're both in Fireplace and can talk there.");
  await click('Leave call');
  expect(endCall).toHaveBeenCalledOnce();
  // If others are there as well, the two may want to keep talking privately.
  useVoice.setState({ peers: { laptop: peer, phone: { ...peer, userId: 'noor' } } });
  await waitForText('People in Fireplace can hear you too.');
  expect([...document.querySelectorAll('button')].map(({ textContent }) => textContent)).toEqual([
    'Mute there',
    'Leave call',
  ]);
});
