// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest';
import { click, getScreenText, render, unmount, waitForText } from '#core/testing/screen.ts';
import { CallOverlay, CallRingOverlay } from '../CallOverlays.tsx';
import { useCall } from '../stores/call.ts';

/**
 * `vi.mock` calls are moved above the imports, so the factory they share must be hoisted too. The
 * component throws when it renders, not when its module loads.
 */
const broken = vi.hoisted(() => () => ({
  default: () => {
    throw new Error('This makes no sense.');
  },
}));
vi.mock('./CallScreen.tsx', broken);
vi.mock('./CallRing.tsx', broken);

afterEach(unmount);

test.each([
  ['active', "You're in a call with Sam", 'Leave call', 'endCall'],
  ['incoming', 'Sam is calling', 'Decline', 'declineIncoming'],
  ['outgoing', 'Calling Sam', 'Cancel', 'cancelOutgoing'],
] as const)('a call (%s) can be ended even if its screen is broken', async (status, text, button, end) => {
  const ended = vi.fn(async () => useCall.setState({ status: 'idle' }));
  // The store merges this into its state, so the computed key replaces just the one action that
  // this row's button should call.
  useCall.setState({ status, other: { displayName: 'Sam' } as never, [end]: ended });
  render(() => (
    <>
      <CallOverlay />
      <CallRingOverlay />
    </>
  ));
  await waitForText(text);
  await click(` ${button}`);
  // The mocked action sets the status to idle, which has to remove the overlay even though its
  // screen has failed.
  await vi.waitFor(() => expect(getScreenText()).not.toContain(text));
  expect(ended).toHaveBeenCalledOnce();
});
