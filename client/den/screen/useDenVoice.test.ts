// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { closePage } from '#core/testing/page.ts';
import { renderHook } from '#core/testing/renderHook.ts';
import { type GuestPage, openGuestPage } from '#voice/testing/guestPage.ts';
import { type LocalServer, startLocalServer } from '../../../localserver/server.ts';

/**
 * Assigned anew before each test, so no test sees the server, page or voice state of the one
 * before.
 */
let server: LocalServer;
let { maya, asked, voice } = {} as GuestPage;
let stop: () => void;
beforeEach(async () => {
  server = await startLocalServer();
  ({ maya, asked, voice } = await openGuestPage(server));
  // `start` returns the function that ends it again; `afterEach` calls that before it closes the
  // page.
  stop = voice.getState().start();
});
afterEach(async () => {
  stop();
  await closePage(server);
});

/** Opens the den and renders the hook that joins its voice channel. */
async function open(ownerId = maya) {
  // Imported on opening and not at the top, so the hook's module is requested only after
  // `beforeEach` has set up the page.
  const { useDenVoice } = await import('./useDenVoice.ts');
  return renderHook(() => useDenVoice(ownerId, 'My Room'));
}
/** Waits, because the voice code is loaded on first use. */
const until = (look: () => void) => vi.waitFor(look);
const isReady = { isReady: true, error: '' };

test('voice works in a den that was closed and reopened while the browser asked for the microphone', async () => {
  const first = await open();
  await until(() => expect(asked).toHaveLength(1));
  // Closes the den while its microphone request is still unanswered, which aborts the signal given
  // to `join`.
  first.unmount();
  const second = await open();
  await until(() => expect(asked).toHaveLength(2));
  // Both requests are granted only now, including the one whose den has closed. Its track has to
  // end, and only the second may stay live.
  for (const { allow } of asked) allow();
  await until(() => expect(second.current()).toEqual(isReady));
  expect(asked.map(({ track }) => track.readyState)).toEqual(['ended', 'live']);
  expect(voice.getState()).toMatchObject({ channelId: maya, connecting: false });
  second.unmount();
  // There is no waiting here: leaving the channel and ending the track must both have happened by
  // the time `unmount` returns.
  expect([voice.getState().channelId, asked[1]?.track.readyState]).toEqual([null, 'ended']);
});

test('closing the den also closes the question about leaving another room', async () => {
  const { useRoom } = await import('#core/navigation/room.ts');
  // Being in another room is what makes joining the den ask whether to leave it.
  useRoom.getState().enter({ id: 'lounge', name: 'Lounge', close: () => undefined });
  const question = () => useRoom.getState().switchRequest;
  const first = await open();
  expect(question()).not.toBeNull();
  first.unmount();
  expect(question()).toBeNull();

  const second = await open();
  // Agreeing lets the join go on to the microphone request, which the next line waits for.
  question()?.resolve(true);
  await until(() => expect(asked).toHaveLength(1));
  asked[0]?.allow();
  await until(() => expect(second.current()).toEqual(isReady));
  second.unmount();

  const third = await open();
  // Staying in the other room must end in an error, since the hook accepts a join only if the
  // channel is then the owner's.
  question()?.resolve(false);
  await until(() => expect(third.current().error).toBe('Could not connect voice.'));
  third.unmount();
});
