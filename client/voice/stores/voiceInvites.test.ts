// @vitest-environment happy-dom
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import type { PublicUser, User } from '#contract/people/session.ts';
import { getHub } from '#core/hub/chatHub.ts';
import { useVoicePresence } from '#core/people/voicePresence.ts';
import { useAuth } from '#core/session/auth.ts';
import { captureHandlers } from '#core/testing/hubEvents.ts';
import { useVoiceInvites } from './voiceInvites.ts';

let receive: ReturnType<typeof captureHandlers>;
let stop: () => void;
beforeAll(() => {
  vi.useFakeTimers();
  useAuth.setState({ user: { id: 'maya' } as User });
  receive = captureHandlers(getHub());
  stop = useVoiceInvites.getState().start();
});
afterAll(() => {
  stop();
  vi.useRealTimers();
});

const setInChannel = (...userIds: string[]) => useVoicePresence.setState({ users: { fire: userIds } });
const isShown = () => useVoiceInvites.getState().incoming !== null;

test.each<[string, string[], string[], boolean, string[]?]>([
  ['stays while its sender is in the channel', ['sam'], ['sam', 'noor'], true],
  ['disappears when its sender leaves', ['sam', 'noor'], ['noor'], false],
  ['stays when its sender briefly loses their connection', ['sam'], [], true, ['sam']],
  ['disappears when the user joins on any device', ['sam'], ['sam', 'maya'], false],
  ['stays if it was sent from outside the channel', ['noor'], [], true],
  ['does not appear if the user is already in the channel', ['sam', 'maya'], ['sam', 'maya'], false],
])('an invite %s', (_, before, after, stays, soon = after) => {
  setInChannel(...before);
  const from = { id: 'sam', displayName: 'Sam' } as PublicUser;
  receive('VoiceInviteReceived', { from, serverId: 'porch', channelId: 'fire', channelName: 'Fire' });
  expect(isShown()).toBe(!before.includes('maya'));
  setInChannel(...after);
  vi.advanceTimersByTime(1_500);
  setInChannel(...soon);
  vi.advanceTimersByTime(3_000);
  expect(isShown()).toBe(stays);
  useVoiceInvites.setState({ incoming: null });
});
