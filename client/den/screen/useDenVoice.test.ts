// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { PublicUser } from '#contract/people/session.ts';
import { closePage } from '#core/testing/page.ts';
import { renderHook } from '#core/testing/renderHook.ts';
import { type GuestPage, openGuestPage } from '#voice/testing/guestPage.ts';
import { type LocalServer, startLocalServer } from '../../../localserver/server.ts';

let server: LocalServer;
let { theo, maya, asked, voice } = {} as GuestPage;
let stop: () => void;
beforeEach(async () => {
  server = await startLocalServer();
  ({ theo, maya, asked, voice } = await openGuestPage(server));
  stop = voice.getState().start();
});
afterEach(async () => {
  stop();
  await closePage(server);
});

/** Opens the den and renders the hook that joins its voice channel. */
async function open(ownerId = maya) {
  const { useDenVoice } = await import('./useDenVoice.ts');
  return renderHook(() => useDenVoice(ownerId, 'My Room'));
}
/** Waits, because the voice code is loaded on first use. */
const until = (look: () => void) => vi.waitFor(look);
const isReady = { isReady: true, error: '' };

test('voice works in a den that was closed and reopened while the browser asked for the microphone', async () => {
  const first = await open();
  await until(() => expect(asked).toHaveLength(1));
  first.unmount();
  const second = await open();
  await until(() => expect(asked).toHaveLength(2));
  for (const { allow } of asked) allow();
  await until(() => expect(second.current()).toEqual(isReady));
  expect(asked.map(({ track }) => track.readyState)).toEqual(['ended', 'live']);
  expect(voice.getState()).toMatchObject({ channelId: maya, connecting: false });
  second.unmount();
  expect([voice.getState().channelId, asked[1]?.track.readyState]).toEqual([null, 'ended']);
});

test('closing the den also closes the question about leaving another room', async () => {
  const { useRoom } = await import('#core/navigation/room.ts');
  useRoom.getState().enter({ id: 'lounge', name: 'Lounge', close: () => undefined });
  const question = () => useRoom.getState().switchRequest;
  const first = await open();
  expect(question()).not.toBeNull();
  first.unmount();
  expect(question()).toBeNull();

  const second = await open();
  question()?.resolve(true);
  await until(() => expect(asked).toHaveLength(1));
  asked[0]?.allow();
  await until(() => expect(second.current()).toEqual(isReady));
  second.unmount();

  const third = await open();
  question()?.resolve(false);
  await until(() => expect(third.current().error).toBe('Could not connect voice.'));
  third.unmount();
});

test('joins muted during a call, unless the call is with the owner of the den', async () => {
  const { getHub } = await import('#core/hub/chatHub.ts');
  const { useCall } = await import('#voice/stores/call.ts');
  const { getMuteState } = await import('#voice/stores/own/muteState.ts');
  const { id } = await getHub().invoke('RequestDenEntry', theo.id);
  await theo.hub.invoke('RespondDenEntry', id, true);
  const kofi = { id: 'kofi' } as PublicUser;
  const there = { conversationId: '', other: kofi, video: false };
  for (const [call, muted] of [
    [{ status: 'active', other: kofi }, true],
    [{ status: 'active', other: { id: theo.id } as PublicUser }, false],
    [{ status: 'idle', other: null }, false],
    [{ elsewhere: there }, true],
    [{ elsewhere: { ...there, left: true } }, false],
    // An incoming call may already be accepted, and would start with the current mute setting.
    [{ status: 'incoming', other: kofi }, true],
  ] as const) {
    useCall.setState(call);
    const den = await open(theo.id);
    await until(() => expect(asked).toHaveLength(1));
    asked.pop()?.allow();
    await until(() => expect(den.current()).toEqual(isReady));
    expect(voice.getState()).toMatchObject({
      muted,
      notice: muted ? { text: expect.stringContaining('My Room') } : null,
    });
    if (call.status === 'incoming') expect(getMuteState().muted).toBe(false);
    den.unmount();
    voice.setState({ notice: null });
  }
});
