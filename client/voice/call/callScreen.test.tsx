// @vitest-environment happy-dom
import { afterEach, test } from 'vitest';
import { useRoom } from '#core/navigation/room.ts';
import { leave, press, show } from '#core/testing/screen.ts';
import { CallOverlay } from '../CallOverlays.tsx';
import { useCall } from '../stores/call.ts';

afterEach(leave);

test('a call that stands in its conversation comes along into a 3D room', async () => {
  const dockSlot = document.body.appendChild(document.createElement('div'));
  useCall.setState({ status: 'active', other: { id: 'maya', displayName: 'Maya' } as never, dockSlot });
  useRoom.getState().enter({ id: 'sam', name: 'My Room', close: () => undefined });
  show(CallOverlay);
  // Only the small window has this one.
  await press('Expand call');
});
