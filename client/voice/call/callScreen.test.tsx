// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest';
import { useRoom } from '#core/navigation/room.ts';
import { useSettings } from '#core/settings/settings.ts';
import { click, render, unmount, waitForText } from '#core/testing/screen.ts';
import { CallOverlay } from '../CallOverlays.tsx';
import { useCall } from '../stores/call.ts';

afterEach(unmount);

// The call has a dock slot, yet the room takes precedence. Opening the tablet removes the small
// window, and closing it brings the window back.
test('a call docked in its conversation becomes a small window in a 3D room, and the window stays where the user puts it', async () => {
  const dockSlot = document.body.appendChild(document.createElement('div'));
  useCall.setState({ status: 'active', other: { id: 'maya', displayName: 'Maya' } as never, dockSlot });
  useRoom.getState().enter({ id: 'sam', name: 'My Room', close: () => undefined });
  render(CallOverlay);
  await waitForText('Connecting…');
  const smallWindow = () => document.querySelector<HTMLElement>('.movable');
  // Undefined means that there is no window at all. A window without the property would give an
  // empty string.
  const left = () => smallWindow()?.style.getPropertyValue('--x');
  // happy-dom does no layout, so the page needs a width set by hand for the window to have room to
  // move.
  Object.defineProperty(document.documentElement, 'offsetWidth', { value: 1_000 });
  smallWindow()
    ?.querySelector('.movegrip')
    ?.dispatchEvent(new KeyboardEvent('keydown', { key: 'ArrowRight', bubbles: true }));
  await expect.poll(left).toBe('10px');
  useRoom.getState().openTablet();
  await expect.poll(left).toBeUndefined();
  useRoom.getState().closeTablet();
  // The window was mounted anew, so its position must have come from the store.
  await expect.poll(left).toBe('10px');
});

test('a press on the video of the small window enlarges the call, but a press next to its buttons does not', async () => {
  useCall.setState({
    status: 'active',
    other: { id: 'maya', displayName: 'Maya' } as never,
    minimized: true,
  });
  render(CallOverlay);
  await waitForText('Connecting…');
  // Sends a press without any movement, which the window must tell from a drag, and returns
  // whether the call is still small.
  const isSmallAfterPress = (on: Element | null | undefined) => {
    for (const type of ['pointerdown', 'pointerup'])
      on?.dispatchEvent(new PointerEvent(type, { bubbles: true }));
    return useCall.getState().minimized;
  };
  const picture = document.querySelector('[title^="Click to expand"]');
  // The row around the buttons stands for the gaps between them.
  const buttons = document.querySelector('[aria-label="Leave call"]')?.parentElement;
  // The row has to be pressed first, because the press on the picture enlarges the call.
  expect([isSmallAfterPress(buttons), isSmallAfterPress(picture)]).toEqual([true, false]);
});

test.each([
  { view: 'small window', minimized: true },
  { view: 'large view', minimized: false, docked: false },
])('the $view of a call shows that the user has muted and hidden the other person', async layout => {
  // Maya has not muted herself, so the marks can only come from the user's settings.
  const maya = { userId: 'maya', speaking: false, muted: false, deafened: false };
  useCall.setState({
    ...layout,
    status: 'active',
    other: { id: 'maya', displayName: 'Maya' } as never,
    peers: { connection: maya },
    videoStreams: { connection: {} as never },
  });
  // The user muted and hid Maya in a voice channel, days ago.
  useSettings.setState({ mutedUsers: ['maya'], hiddenVideoUsers: ['maya'] });
  render(CallOverlay);
  await waitForText('Muted by you');
  const marks = [...document.querySelectorAll('[role=img]')].map(mark => mark.getAttribute('aria-label'));
  expect(marks).toContain('Video turned off by you');
  // The stores are shared by the tests in this file, and unmounting doesn't reset them. Maya would
  // otherwise stay muted and hidden in the tests that follow.
  useSettings.setState({ mutedUsers: [], hiddenVideoUsers: [] });
});

test('the tile of someone who is speaking lights up', async () => {
  const maya = { userId: 'maya', speaking: true, muted: false, deafened: false, link: 'connected' } as const;
  // Sets `docked` and `minimized` explicitly, because earlier tests leave their own values in the
  // store.
  useCall.setState({
    status: 'active',
    docked: false,
    minimized: false,
    other: { id: 'maya', displayName: 'Maya' } as never,
    peers: { connection: maya },
    videoStreams: {},
  });
  render(CallOverlay);
  await vi.waitFor(() => expect(document.querySelector('.tile.speaking')).not.toBeNull());
});

test('"Watch Now" in the row of small tiles enlarges the shared screen', async () => {
  const connection = { userId: 'noor', speaking: false, muted: false, deafened: false };
  // Both streams exist, and `picked` makes the camera the large tile. The shared screen therefore
  // starts in the row of small tiles, where its button is.
  useCall.setState({
    status: 'active',
    docked: false,
    minimized: false,
    other: { id: 'noor', displayName: 'Noor' } as never,
    peers: { connection },
    videoStreams: { connection: new MediaStream() },
    screenStreams: { connection: new MediaStream() },
    picked: { id: 'connection-camera', userId: 'noor', kind: 'camera' } as never,
  });
  render(CallOverlay);
  // The large tile is a direct child of the stage. The small ones lie deeper, inside their row, so
  // this selector doesn't match them.
  const getLargeTile = () => document.querySelector('.stage > .tile button')?.getAttribute('aria-label');
  // Waiting for the camera first proves that the click made the change, not the initial choice of
  // tile.
  await vi.waitFor(() => expect(getLargeTile()).toBe('Noor'));
  await click('Watch Now');
  await vi.waitFor(() => expect(getLargeTile()).toBe('Noor is sharing their screen'));
});
