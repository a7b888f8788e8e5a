// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Permission } from '#contract/places/roles.ts';
import { closePage } from '#core/testing/page.ts';
import { permissionMask } from '#rules/permissions.ts';
import { type LocalServer, startLocalServer } from '../../../../localserver/server.ts';

import { type GuestPage, openGuestPage } from '../../testing/guestPage.ts';

/** Maya's page and Theo. She is a guest on his server. */
let server: LocalServer;
let { theo, maya, porch, fire, asked, voice } = {} as GuestPage;

// The lists are started too, because enforcement runs when a server's member list changes.
beforeEach(async () => {
  server = await startLocalServer();
  ({ theo, maya, porch, fire, asked, voice } = await openGuestPage(server));
  (await import('#core/servers/serverLists.ts')).useServerLists.getState().start();
  (await import('../startVoice.ts')).startVoice();
});
afterEach(async () => {
  await voice.getState().leave();
  await closePage(server);
});

async function joinFire() {
  // Not awaited yet, because joining finishes only after the microphone request is allowed.
  const joining = voice.getState().join({ channelId: fire, serverId: porch });
  await vi.waitFor(() => expect(asked).toHaveLength(1));
  asked[0]?.allow();
  await joining;
}

/**
 * The part after the colon appears when one of the member's roles grants Speak but the member's
 * own permissions lack it.
 */
const IN_TIMEOUT = "You were muted: you're timed out in this server.";

test('a timeout mutes the user and says why, and they can only unmute after it has ended', async () => {
  const timeout = (minutes: number) =>
    theo.request('PUT', `/api/servers/${porch}/moderation/members/${maya}/timeout`, { minutes });
  const shownMute = () => [voice.getState().muted, voice.getState().notice];
  await joinFire();
  expect([shownMute(), asked[0]?.track.enabled]).toEqual([[false, null], true]);

  await timeout(10);
  await vi.waitFor(() => expect(shownMute()).toEqual([true, IN_TIMEOUT]));
  expect(asked[0]?.track.enabled).toBe(false);
  // Clears the notice, so that the same text can only come from a second enforcement. Unmuting
  // finds a denial in the member list, reloads it and mutes again.
  voice.setState({ notice: null });
  voice.getState().toggleMute();
  await vi.waitFor(() => expect(shownMute()).toEqual([true, IN_TIMEOUT]));
  voice.getState().playSound('airhorn');
  await vi.waitFor(() => expect(shownMute()).toEqual([true, "You're timed out for another 10 minutes."]));

  // The timeout ends, which the server doesn't announce.
  voice.setState({ notice: null });
  // Eleven minutes are past the 10-minute timeout. Only the clock reading is replaced, so real
  // timers keep running.
  const now = Date.now();
  vi.spyOn(Date, 'now').mockReturnValue(now + 11 * 60_000);
  voice.getState().toggleMute();
  // Waits until the list is loaded, because the page still holds the one from the timeout.
  // Checking earlier would miss a mute that follows the reload.
  await (await import('#core/servers/serverLists.ts')).reloadLists(porch, 'members');
  expect([shownMute(), asked[0]?.track.enabled]).toEqual([[false, null], true]);
});

test('losing the permission to show video turns off the camera, and the server refuses if the user turns it on again', async () => {
  const [member] = (await theo.request('GET', `/api/servers/${porch}/roles`)).body;
  // Unlike muting, which only disables the track, turning the camera off ends it.
  const shown = () => [voice.getState().cameraOn, asked.at(-1)?.track.readyState, voice.getState().notice];
  const turnCameraOn = async () => {
    const opening = voice.getState().toggleCamera();
    asked.at(-1)?.allow();
    await opening;
  };
  await joinFire();
  await turnCameraOn();
  expect(shown()).toEqual([true, 'live', null]);

  // Leaves out Video but keeps Speak, because losing both would mute the user too and replace the
  // video notice.
  await theo.request('PATCH', `/api/servers/${porch}/roles/${member.id}`, {
    permissions: permissionMask([Permission.ViewChannels, Permission.Connect, Permission.Speak]),
  });
  const why = "Your video was turned off: you don't have permission to share video in this channel.";
  await vi.waitFor(() => expect(shown()).toEqual([false, 'ended', why]));
  // Enforcement doesn't react to the camera being turned on, so this time the text is a different
  // one: the server's refusal.
  await turnCameraOn();
  await vi.waitFor(() => expect(shown()).toEqual([false, 'ended', "You don't have permission to do this."]));
});
