// @vitest-environment happy-dom
import { afterEach, expect, test } from 'vitest';
import { useRoom } from '#core/navigation/room.ts';
import { useVoice } from '#voice/stores/voice.ts';
import { enterAwaitedRoom } from './enterAwaitedRoom.ts';

// Both stores outlive a test, so a room or channel left by one case would change the next.
afterEach(() => {
  useRoom.setState(useRoom.getInitialState());
  useVoice.setState(useVoice.getInitialState());
});

test.each([
  ['opens the chosen room once its voice channel is joined', 'night', 'NightLounge', 'night'],
  ['opens no room if the channel has none', 'night', 'None', null],
  ['opens no room if the user joins another channel', 'fire', 'Campfire', null],
] as const)('%s', (_, joined, roomTheme, entered) => {
  // Starts in another channel that has a room of its own, so that entering the wrong one would
  // show.
  useVoice.setState({ channelId: 'fire', roomTheme: 'Campfire' });
  const stop = enterAwaitedRoom();
  useRoom.setState({ autoEnterChannelId: 'night' });
  // An unrelated change arrives while the user is still in the old channel.
  useVoice.setState({ speaking: true });
  // Leaving the old channel must not end the wait, because a switch passes through a state without
  // a channel.
  useVoice.setState({ channelId: null, roomTheme: 'None' });
  // The channel is already set but still connecting, so no room may open yet.
  useVoice.setState({ channelId: joined, roomTheme, connecting: true });
  expect(useRoom.getState().serverRoomId).toBeNull();
  useVoice.setState({ connecting: false });
  expect(useRoom.getState().serverRoomId).toBe(entered);
  // The wait ends in all three cases, even if no room was entered. Otherwise a later join could
  // open the room unexpectedly.
  expect(useRoom.getState().autoEnterChannelId).toBeNull();
  stop();
});
