// @vitest-environment happy-dom
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import type { PublicUser, User } from '#contract/people/session.ts';
import { getHub } from '#core/hub/chatHub.ts';
import { useVoicePresence } from '#core/people/voicePresence.ts';
import { useAuth } from '#core/session/auth.ts';
import { tellHandlersOf } from '#core/testing/hubEvents.ts';
import { useVoiceInvites } from './voiceInvites.ts';

let tell: ReturnType<typeof tellHandlersOf>;
let stop: () => void;
beforeAll(() => {
  vi.useFakeTimers();
  useAuth.setState({ user: { id: 'maya' } as User });
  tell = tellHandlersOf(getHub());
  stop = useVoiceInvites.getState().start();
});
afterAll(() => {
  stop();
  vi.useRealTimers();
});

const sitThere = (...userIds: string[]) => useVoicePresence.setState({ users: { fire: userIds } });
const isShown = () => useVoiceInvites.getState().incoming !== null;

test.each<[string, string[], string[], boolean, string[]?]>([
  ['stays while its sender waits there', ['sam'], ['sam', 'noor'], true],
  ['goes once they have left', ['sam', 'noor'], ['noor'], false],
  ['stays when their connection is lost for a moment', ['sam'], [], true, ['sam']],
  ['goes once one is there on any device', ['sam'], ['sam', 'maya'], false],
  ['stays when they have invited from outside', ['noor'], [], true],
  ['does not come where one is already', ['sam', 'maya'], ['sam', 'maya'], false],
])('an invite %s', (_, before, after, stays, soon = after) => {
  sitThere(...before);
  const from = { id: 'sam', displayName: 'Sam' } as PublicUser;
  tell('VoiceInviteReceived', { from, serverId: 'porch', channelId: 'fire', channelName: 'Fire' });
  expect(isShown()).toBe(!before.includes('maya'));
  sitThere(...after);
  vi.advanceTimersByTime(1_500);
  sitThere(...soon);
  vi.advanceTimersByTime(3_000);
  expect(isShown()).toBe(stays);
  useVoiceInvites.setState({ incoming: null });
});
