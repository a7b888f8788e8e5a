// @vitest-environment happy-dom
import { useState } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { closePage } from '#core/testing/page.ts';
import { getScreenText, render, unmount, waitForText } from '#core/testing/screen.ts';
import { type GuestPage, openGuestPage } from '#voice/testing/guestPage.ts';
import { type LocalServer, startLocalServer } from '../../localserver/server.ts';

/** Maya's whole window, while she is in a voice channel with Theo. */
let server: LocalServer;
/**
 * The empty object only gives these variables their types. Their values come from `beforeEach`.
 */
let { theo, maya, porch, fire, asked, voice } = {} as GuestPage;
let session: typeof import('#core/session/auth.ts')['useAuth'];

/**
 * Assigned whenever `Fragile` renders. Calling it changes the state, and the next render throws
 * inside `CrashBoundary`.
 */
let crash: () => void;
function Fragile() {
  const [isBroken, setIsBroken] = useState(false);
  crash = () => setIsBroken(true);
  if (isBroken) throw new Error('A view failed.');
  return null;
}

beforeEach(async () => {
  server = await startLocalServer();
  ({ theo, maya, porch, fire, asked, voice } = await openGuestPage(server));
  // A reload does nothing here, so the page under test stays in place.
  vi.spyOn(location, 'reload').mockReturnValue(undefined);
  ({ useAuth: session } = await import('#core/session/auth.ts'));
  localStorage.setItem(`quorvel:onboarded:${maya}`, '1');
  const { CrashBoundary } = await import('./CrashBoundary.tsx');
  const { AppRoot } = await import('./AppRoot.tsx');
  render(() => (
    <CrashBoundary>
      <Fragile />
      <AppRoot />
    </CrashBoundary>
  ));
  const { useChat } = await import('#core/messages/chat.ts');
  await vi.waitFor(() => expect(useChat.getState().ready).toBe(true));
  // The join can't finish until the request in `asked` is allowed. Awaiting it here would block
  // the test before it reaches `allow()`.
  const joining = voice.getState().join({ channelId: fire, serverId: porch });
  await vi.waitFor(() => expect(asked).toHaveLength(1));
  asked[0]?.allow();
  await joining;
  // Theo has to be in the channel to be told that Maya leaves.
  await theo.hub.invoke('JoinVoice', fire);
});
afterEach(async () => {
  unmount();
  await closePage(server);
});

/**
 * Changes only the page's own session state, not the server's record of the user.
 */
const setEmailVerified = (emailVerified: boolean) => {
  const { user } = session.getState();
  if (user) session.setState({ user: { ...user, emailVerified } });
};

test.each([
  { way: 'signs out', go: () => session.getState().logout() },
  { way: 'has to confirm an e-mail address', go: () => setEmailVerified(false) },
  {
    way: 'is signed out by the server',
    async go() {
      await theo.request('POST', `/api/users/${maya}/kick?serverId=${porch}`);
      // Sends a request from Maya's page after the kick. Its failure is ignored, because the test
      // looks at what the page does next.
      await (await import('#core/requests/api.ts')).api.servers().catch(() => undefined);
    },
  },
  {
    way: 'sees the page crash',
    go() {
      // Keeps the expected crash out of the test output.
      vi.spyOn(console, 'error').mockReturnValue();
      crash();
    },
  },
])('a user who $way during a talk is no longer heard, and the others see them leave', async ({ go }) => {
  // Listening starts before the action, so an event that arrives while `go` runs isn't missed.
  const left = theo.next('VoicePeerLeft');
  await go();
  const isOver = () => expect(getScreenText()).toMatch(/Sign in|Verify your email|Something went wrong/);
  // The code of the sign-in card loads on first use.
  await vi.waitFor(isOver);
  // Leaving the channel isn't enough: the audio track must have ended too, or the microphone would
  // stay in use.
  expect([voice.getState().channelId, asked[0]?.track.readyState]).toEqual([null, 'ended']);
  expect(await left).toMatchObject({ userId: maya, dropped: false });
});

test('after the user confirms their e-mail address, the page shows who is in the voice channel now', async () => {
  const { useVoicePresence } = await import('#core/people/voicePresence.ts');
  const here = () => useVoicePresence.getState().users[fire];
  await vi.waitFor(() => expect(here()).toHaveLength(2));
  setEmailVerified(false);
  await waitForText('Verify your email');
  // Theo leaves while the page shows the e-mail card. If the page kept its old list, he would
  // still appear after the confirmation. With both gone, the channel has no entry at all, rather
  // than an empty list.
  await theo.hub.invoke('LeaveVoice', fire);
  setEmailVerified(true);
  await vi.waitFor(() => expect(here()).toBeUndefined());
});
