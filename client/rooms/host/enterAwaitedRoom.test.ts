// @vitest-environment happy-dom
import { afterEach, expect, test } from 'vitest';
import type { User } from '#contract/people/session.ts';
import { useRoom } from '#core/navigation/room.ts';
import { useAuth } from '#core/session/auth.ts';
import { useVoice } from '#voice/stores/voice.ts';
import { enterAwaitedRoom } from './enterAwaitedRoom.ts';

afterEach(() => {
  useRoom.setState(useRoom.getInitialState());
  useVoice.setState(useVoice.getInitialState());
});

test.each([
  ['opens the chosen room once its voice channel is joined', 'night', 'NightLounge', 'night'],
  ['opens no room if the channel has none', 'night', 'None', undefined],
  ['opens no room if the user joins another channel', 'fire', 'Campfire', undefined],
] as const)('%s', (_, joined, roomTheme, entered) => {
  useAuth.setState({ user: { id: 'sam' } as User });
  useVoice.setState({ channelId: 'fire', roomTheme: 'Campfire' });
  const stop = enterAwaitedRoom();
  useRoom.setState({ autoEnterChannelId: 'night' });
  // Someone speaks while the user is still leaving the old channel.
  useVoice.setState({ speaking: true });
  useVoice.setState({ channelId: null, roomTheme: 'None' });
  useVoice.setState({ channelId: joined, roomTheme, connecting: true });
  expect(useRoom.getState().serverRoom).toBeNull();
  useVoice.setState({ connecting: false });
  expect(useRoom.getState().serverRoom?.channelId).toBe(entered);
  expect(useRoom.getState().autoEnterChannelId).toBeNull();
  stop();
});
