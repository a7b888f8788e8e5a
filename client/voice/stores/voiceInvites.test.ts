// @vitest-environment happy-dom
import { expect, onTestFinished, test } from 'vitest';
import type { PublicUser, User } from '#contract/people/session.ts';
import { getHub } from '#core/hub/chatHub.ts';
import { useAuth } from '#core/session/auth.ts';
import { useSettings } from '#core/settings/settings.ts';
import { captureHandlers } from '#core/testing/hubEvents.ts';
import { useVoiceInvites } from './voiceInvites.ts';

test('shows the last invite, but none from the user’s own other device or to a muted channel', () => {
  useAuth.setState({ user: { id: 'maya' } as User });
  useSettings.setState({ mutedChannels: ['attic'] });
  // Capture is set up before `start` subscribes, so that `receive` can hand an event straight to
  // the store's handler, with no server involved.
  const receive = captureHandlers(getHub());
  onTestFinished(useVoiceInvites.getState().start());
  const shownAfter = (sender: string, channelId: string) => {
    const from = { id: sender, displayName: sender } as PublicUser;
    receive('VoiceInviteReceived', { from, serverId: 'porch', channelId, channelName: channelId });
    return useVoiceInvites.getState().incoming?.channelId;
  };
  // A newer invite replaces the one on show, even though nobody dismissed it.
  expect([shownAfter('sam', 'sofa'), shownAfter('noor', 'fire')]).toEqual(['sofa', 'fire']);
  // Maya's own id and the muted attic are both ignored. An ignored invite must not clear the last
  // good one, so `fire` stays.
  expect([shownAfter('maya', 'sofa'), shownAfter('sam', 'attic')]).toEqual(['fire', 'fire']);
});
