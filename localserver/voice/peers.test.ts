/*
 * Tests voice channels and calls from the outside, with signed-in clients that talk to a real
 * local server. The server is shared by the whole file, while Maya and Theo get new connections
 * before each test. Most tests start waiting for an event before they trigger it, because an event
 * that arrives earlier would be missed. Outages are made by cutting connections, and long absences
 * by moving `Date.now` forward, which the server sees because it runs in the same process.
 */
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { Permission } from '#contract/places/roles.ts';
import type { Channel, Server } from '#contract/places/servers.ts';
import { permissionMask } from '#rules/permissions.ts';
import { type LocalServer, startLocalServer } from '../server.ts';
import { type Person, signIn } from '../testPerson.ts';

let server: LocalServer;
let maya: Person;
let theo: Person;
/** Ids of Maya's server and of a voice channel there. */
let porch: string;
let lounge: string;

beforeAll(async () => {
  server = await startLocalServer({ demo: true });
});
beforeEach(async () => {
  // Signing in again gives each test its own connections, whatever the previous test did to the
  // old ones.
  [maya, theo] = await Promise.all([signIn(server, 'maya'), signIn(server, 'theo')]);
  const servers: Server[] = (await maya.request('GET', '/api/servers')).body;
  porch = servers.find(({ ownerId }) => ownerId === maya.id)?.id ?? '';
  const channels: Channel[] = (await maya.request('GET', `/api/servers/${porch}/channels`)).body;
  lounge = channels.find(({ name }) => name === 'Night Lounge')?.id ?? '';
});
afterAll(() => server.close());

/**
 * Read this before a connection is cut. The old id is what a new connection hands over to claim
 * its place.
 */
const idOf = ({ hub }: Person) => hub.connectionId ?? '';

/** Collects the events that a client gets about its peers from now on, in order. */
function recordPeerEvents({ hub }: Person) {
  // Short strings let one comparison check the kind, content and order of events. Someone who
  // joins without replacing a connection shows up as `for undefined`.
  const received: string[] = [];
  hub.on('VoiceParticipants', ({ participants }) => received.push(`with ${participants.length}`));
  hub.on('VoicePeerJoined', ({ connectionId, resumes }) => received.push(`${connectionId} for ${resumes}`));
  hub.on('VoicePeerLeft', ({ connectionId, dropped }) => received.push(`${connectionId} gone ${dropped}`));
  return received;
}

test('a newcomer learns who is there, and people who lose their connection at the same time find each other again', async () => {
  await maya.hub.invoke('JoinVoice', lounge);
  const before = recordPeerEvents(theo);
  await theo.hub.invoke('JoinVoice', lounge);
  // Checked without waiting: the list of participants has to arrive before `JoinVoice` returns.
  expect(before).toEqual(['with 1']);
  const [lostMaya, lostTheo] = [idOf(maya), idOf(theo)];

  // Cuts both connections at once, so neither person is there to see the other leave.
  server.hangUp();
  const [mayaAgain, theoAgain] = [await signIn(server, 'maya'), await signIn(server, 'theo')];
  const [toMaya, toTheo] = [recordPeerEvents(mayaAgain), recordPeerEvents(theoAgain)];
  // Maya returns first and finds nobody, hence `with 0` below. Theo then finds her, and she learns
  // which lost connection his new one replaces.
  await mayaAgain.hub.invoke('ResumeVoice', lounge, lostMaya);
  await theoAgain.hub.invoke('ResumeVoice', lounge, lostTheo);
  // This needs waiting because Theo's return reaches Maya on another connection than the one that
  // made the call. Neither list may contain a `gone` event.
  await vi.waitFor(() => expect(toMaya).toEqual(['with 0', `${idOf(theoAgain)} for ${lostTheo}`]));
  expect(toTheo).toEqual(['with 1']);
});

test('after an outage, peers learn which lost connection a new one replaces', async () => {
  await maya.hub.invoke('JoinVoice', lounge);
  await theo.hub.invoke('JoinVoice', lounge);
  const lostTheo = idOf(theo);
  const lost = maya.next('VoicePeerLeft');
  await theo.hub.stop();
  // Maya must have seen Theo leave before he returns. Otherwise this would test a quick reconnect,
  // not an outage.
  await lost;

  const theoAgain = await signIn(server, 'theo');
  const [toTheo, joined] = [recordPeerEvents(theoAgain), maya.next('VoicePeerJoined')];
  const now = Date.now();
  // Theo returns as if 25 seconds had passed, and must still be recognized as the one who left.
  const clock = vi.spyOn(Date, 'now').mockReturnValue(now + 25_000);
  await theoAgain.hub.invoke('ResumeVoice', lounge, lostTheo);
  // Restored right after the call, so the waits below run on real time.
  clock.mockRestore();
  expect(toTheo).toEqual(['with 1']);
  expect(await joined).toMatchObject({ connectionId: idOf(theoAgain), resumes: lostTheo });
});

test('a client keeps its place when it reconnects twice in a row', async () => {
  await maya.hub.invoke('JoinVoice', lounge);
  await theo.hub.invoke('JoinVoice', lounge);
  // The first connection is never stopped, so the second takes over from one that the server may
  // still consider alive.
  const [first, second] = [theo, await signIn(server, 'theo')];
  await second.hub.invoke('ResumeVoice', lounge, idOf(first));
  const third = await signIn(server, 'theo');
  // Maya also hears about the second connection, so the filter makes sure that this waits for the
  // third.
  const [moved, joined] = [
    vi.fn(),
    maya.next('VoicePeerJoined', ({ connectionId }) => connectionId === idOf(third)),
  ];
  third.hub.on('VoiceMoved', moved);
  await third.hub.invoke('ResumeVoice', lounge, idOf(second));
  expect(await joined).toMatchObject({ resumes: idOf(second) });
  // The third connection takes over the place, so it must not be told that the voice session has
  // moved to another device.
  expect(moved).not.toHaveBeenCalled();
});

test('a call survives both people being offline for more than a minute', async () => {
  const conversation = (await maya.request('POST', '/api/dms', { userId: theo.id })).body.id;
  await maya.hub.invoke('StartCall', conversation, false);
  await theo.hub.invoke('AcceptCall', conversation);
  await maya.hub.invoke('JoinCall', conversation);
  await theo.hub.invoke('JoinCall', conversation);
  // Both ids are needed later, to resume after the connections are gone.
  const [lostMaya, lostTheo] = [idOf(maya), idOf(theo)];
  server.hangUp();
  const again = await signIn(server, 'maya');
  // A call that nobody is connected to is not offered.
  const isHidden = async () => expect(await again.hub.invoke('GetActiveCall')).toBeNull();
  // Retries for up to 5 seconds, since the server may need a moment to notice that the connections
  // are gone.
  await vi.waitFor(isHidden, 5_000);
  const now = Date.now();
  // With 70 seconds gone by, the call must still be hidden. The resumes below then prove that it
  // was kept and not ended.
  const clock = vi.spyOn(Date, 'now').mockReturnValue(now + 70_000);
  await isHidden();
  clock.mockRestore();

  expect(await again.hub.invoke('ResumeCall', conversation, lostMaya)).toBe(true);
  // Maya reconnects a second time, now replacing a connection that is still open. Theo must then
  // be announced to the newest one.
  const oncemore = await signIn(server, 'maya');
  expect(await oncemore.hub.invoke('ResumeCall', conversation, idOf(again))).toBe(true);
  const joined = oncemore.next('CallPeerJoined');
  const theoAgain = await signIn(server, 'theo');
  expect(await theoAgain.hub.invoke('ResumeCall', conversation, lostTheo)).toBe(true);
  expect(await joined).toMatchObject({ connectionId: idOf(theoAgain) });
  // Both leave, so that the call doesn't continue into later tests on the same server.
  await theoAgain.hub.invoke('LeaveCall', conversation);
  await oncemore.hub.invoke('LeaveCall', conversation);
});

test('someone who accepted a call but never joined can receive other calls once the caller is long gone', async () => {
  const conversation = (await maya.request('POST', '/api/dms', { userId: theo.id })).body.id;
  await maya.hub.invoke('StartCall', conversation, false);
  // Theo accepts but doesn't join, so no connection of his is in the call when the server hangs
  // up.
  await theo.hub.invoke('AcceptCall', conversation);
  await maya.hub.invoke('JoinCall', conversation);
  server.hangUp();
  const [again, noor] = [await signIn(server, 'theo'), await signIn(server, 'noor')];
  const now = Date.now();
  // Stays in place until Noor's call has rung, because the server has to see the earlier call as
  // 70 seconds old when she starts hers.
  const clock = vi.spyOn(Date, 'now').mockReturnValue(now + 70_000);
  const other = (await noor.request('POST', '/api/dms', { userId: theo.id })).body.id;
  const rings = again.next('IncomingCall');
  await noor.hub.invoke('StartCall', other, false);
  expect(await rings).toMatchObject({ conversationId: other });
  clock.mockRestore();
  // Ends the ringing, so that Theo is free for the tests that follow.
  await noor.hub.invoke('CancelCall', other);
});

test('a signal only reaches clients in the same channel, and no one can take someone else’s place', async () => {
  const noor = await signIn(server, 'noor');
  await maya.hub.invoke('JoinVoice', lounge);
  const callback = vi.fn();
  maya.hub.on('VoiceSignal', callback);
  // Noor isn't in the channel yet, so this signal must not arrive. The count of one call below
  // covers it.
  await noor.hub.invoke('Signal', idOf(maya), { reset: true });

  const joined = maya.next('VoicePeerJoined');
  // Noor names Maya's connection as the one she lost. She gets into the channel, but as a
  // newcomer, without `resumes`.
  await noor.hub.invoke('ResumeVoice', lounge, idOf(maya));
  expect(await joined).not.toHaveProperty('resumes');
  await noor.hub.invoke('Signal', idOf(maya), { reset: true });
  // The same signal is delivered now that both are in the channel. It is the only one that may be
  // counted.
  await vi.waitFor(() => expect(callback).toHaveBeenCalledTimes(1));
  expect(callback).toHaveBeenCalledWith(expect.objectContaining({ fromUserId: noor.id }));
});

test('people who are not allowed to speak are reported as muted immediately, and again when they rejoin', async () => {
  // Times Theo out for a number of minutes. 0 lifts the timeout.
  const timeout = (minutes: number) =>
    maya.request('PUT', `/api/servers/${porch}/moderation/members/${theo.id}/timeout`, { minutes });
  const reported = () => maya.next('VoiceStateChanged', ({ userId }) => userId === theo.id);

  await maya.hub.invoke('JoinVoice', lounge);
  await theo.hub.invoke('JoinVoice', lounge);
  // The wait starts before the timeout is set, because the report comes from the server without
  // Theo's client doing anything.
  const silenced = reported();
  await timeout(5);
  expect(await silenced).toMatchObject({ muted: true });
  await theo.hub.invoke('LeaveVoice', lounge);
  const joined = reported();
  // Theo doesn't send a voice state after joining, so the muted report has to come from the join
  // itself.
  await theo.hub.invoke('JoinVoice', lounge);
  expect(await joined).toMatchObject({ muted: true });

  await timeout(0);
  const unmuted = reported();
  // With the timeout lifted, the server must accept what Theo's client says about itself again.
  await theo.hub.invoke('VoiceState', lounge, false, false, true);
  expect(await unmuted).toMatchObject({ muted: false, speaking: true });
});

test('two people who call each other at the same time are in one call, which moves to the device that joins last', async () => {
  const conversation = (await maya.request('POST', '/api/dms', { userId: theo.id })).body.id;
  // Neither of them accepts. The second `StartCall` has to count as accepting the first, so both
  // get this event.
  const accepted = [maya.next('CallAccepted'), theo.next('CallAccepted')];
  await maya.hub.invoke('StartCall', conversation, false);
  await theo.hub.invoke('StartCall', conversation, false);
  await Promise.all(accepted);
  await maya.hub.invoke('JoinCall', conversation);
  await theo.hub.invoke('JoinCall', conversation);

  // A second connection for Theo's account, which takes the call over from his first one.
  const phone = await signIn(server, 'theo');
  const moved = theo.next('CallMoved');
  expect(await phone.hub.invoke('JoinCall', conversation)).toBe(true);
  await moved;
  // The first device returns after an outage, too late to take the call back.
  expect(await theo.hub.invoke('ResumeCall', conversation, 'old')).toBe(false);

  // The call ends once the phone and Maya have both left. Theo's first device has no part in it
  // any more.
  const ended = maya.next('CallEnded');
  await phone.hub.invoke('LeaveCall', conversation);
  await maya.hub.invoke('LeaveCall', conversation);
  await ended;
});

test('accepting a call at the moment it is cancelled does not leave anyone waiting', async () => {
  const conversation = (await maya.request('POST', '/api/dms', { userId: theo.id })).body.id;
  await maya.hub.invoke('StartCall', conversation, false);
  // Theo accepts and joins, but Maya never joins. Her cancel arrives when he is already in the
  // call alone.
  await theo.hub.invoke('AcceptCall', conversation);
  await theo.hub.invoke('JoinCall', conversation);
  const ended = theo.next('CallEnded');
  await maya.hub.invoke('CancelCall', conversation);
  await ended;
  // The call must be gone from the server too, not just announced as ended.
  expect(await theo.hub.invoke('GetActiveCall')).toBeNull();
});

test('someone who watched a screen does not count as watching the next one', async () => {
  await maya.hub.invoke('JoinVoice', lounge);
  await theo.hub.invoke('JoinVoice', lounge);
  // Compares lists as text. A missing entry becomes `undefined`, which differs from an empty list,
  // so `watched([])` needs an entry for Maya without any watchers.
  const watched = (ids?: readonly string[]) =>
    maya.next('WatchersChanged', ({ watchers }) => `${watchers?.[maya.id]}` === `${ids}`);
  await maya.hub.invoke('ScreenShare', lounge, true);
  const started = watched([theo.id]);
  await theo.hub.invoke('WatchScreen', lounge, maya.id, true);
  await started;
  // Theo never says that he stopped watching. The new share has to start with no watchers all the
  // same.
  await maya.hub.invoke('ScreenShare', lounge, false);
  const again = watched([]);
  await maya.hub.invoke('ScreenShare', lounge, true);
  await again;
});

test('hides video that someone is no longer allowed to show', async () => {
  await maya.hub.invoke('JoinVoice', lounge);
  await theo.hub.invoke('JoinVoice', lounge);
  // Waits until Maya is told that the screen stream has this id, or null when it is hidden.
  const kinds = (screen: string | null) =>
    maya.next('VideoKindsChanged', ({ screenStreamId }) => screenStreamId === screen);
  const sharing = (isOn: boolean) =>
    maya.next('ScreenShareChanged', ({ userIds }) => userIds.includes(theo.id) === isOn);

  // Both reports must arrive first, so that the events awaited later can only come from the loss
  // of permission.
  const started = [kinds('film'), sharing(true)];
  await theo.hub.invoke('VideoKinds', lounge, null, 'film');
  await theo.hub.invoke('ScreenShare', lounge, true);
  await Promise.all(started);
  const ended = [kinds(null), sharing(false)];
  // Leaves out everything but seeing and joining channels, so Theo stays in the channel while he
  // loses the right to share.
  const permissions = permissionMask([Permission.ViewChannels, Permission.Connect]);
  const roles = `/api/servers/${porch}/roles`;
  // Changes every role, since a permission that remained in one of Theo's roles could still let
  // him share.
  for (const { id } of (await maya.request('GET', roles)).body)
    await maya.request('PATCH', `${roles}/${id}`, { permissions });
  await Promise.all(ended);
  // Hiding the current video isn't enough: a new attempt has to be refused as well.
  await expect(theo.hub.invoke('ScreenShare', lounge, true)).rejects.toThrow(
    "You don't have permission to do this.",
  );
});
