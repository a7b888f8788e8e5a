// @vitest-environment happy-dom
import { afterEach, expect, test } from 'vitest';
import { useRoom } from '#core/navigation/room.ts';
import { leave, see, show } from '#core/testing/screen.ts';
import { CallOverlay } from '../CallOverlays.tsx';
import { useCall } from '../stores/call.ts';

afterEach(leave);

test('a call that stands in its conversation comes along into a 3D room, and stays where it is put there', async () => {
  const dockSlot = document.body.appendChild(document.createElement('div'));
  useCall.setState({ status: 'active', other: { id: 'maya', displayName: 'Maya' } as never, dockSlot });
  useRoom.getState().enter({ id: 'sam', name: 'My Room', close: () => undefined });
  show(CallOverlay);
  await see('Connecting…');
  const smallWindow = () => document.querySelector<HTMLElement>('.movable');
  const left = () => smallWindow()?.style.getPropertyValue('--x');
  Object.defineProperty(document.documentElement, 'offsetWidth', { value: 1_000 });
  smallWindow()
    ?.querySelector('.movegrip')
    ?.dispatchEvent(new KeyboardEvent('keydown', { key: 'ArrowRight', bubbles: true }));
  await expect.poll(left).toBe('10px');
  useRoom.getState().openTablet();
  await expect.poll(left).toBeUndefined();
  useRoom.getState().closeTablet();
  await expect.poll(left).toBe('10px');
});
