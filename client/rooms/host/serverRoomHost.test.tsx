// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest';
import type { User } from '#contract/people/session.ts';
import { useRoom } from '#core/navigation/room.ts';
import { useAuth } from '#core/session/auth.ts';
import { render, unmount, waitForText } from '#core/testing/screen.ts';
import { useVoice } from '#voice/stores/voice.ts';
import { ServerRoomHost } from './ServerRoomHost.tsx';

// Vitest moves this call above the imports, so the overlay gets the stub when `ServerRoomHost`
// loads it. The stub only returns a handle that can be closed.
vi.mock('../overlay/openRoom.ts', () => ({ openRoom: () => ({ close: () => undefined }) }));

afterEach(unmount);

test('shows the new name of a renamed voice channel in its 3D room, and keeps the tablet open', async () => {
  useAuth.setState({ user: { id: 'sam' } as User });
  // The host closes a requested room unless its id equals the joined channel and the theme isn't
  // 'None', so both stores must agree before rendering.
  useVoice.setState({ channelId: 'sofa', channelName: 'Sofa', roomTheme: 'Lounge' });
  useRoom.setState({ serverRoomId: 'sofa' });
  render(ServerRoomHost);
  await waitForText('Sofa · Connecting');
  useRoom.getState().openTablet();
  // Only the name changes. The host keys the room by channel id, so the room is updated in place
  // and not mounted again.
  useVoice.getState().updateChannel({ name: 'Hearth', roomTheme: 'Lounge' });
  await waitForText('Hearth · Connecting');
  expect(useRoom.getState()).toMatchObject({ room: { name: 'Hearth' }, tabletOpen: true });
});
