import { create, type StoreApi, type UseBoundStore } from 'zustand';
import { ignoreFailure, wait } from '#core/async.ts';
import { getHub, subscribeHubReconnected } from '#core/hub/chatHub.ts';
import { silentCommand } from '#core/hub/commands.ts';
import { subscribeLongSleep } from '#core/hub/missed.ts';
import { subscribeHubEvents } from '#core/hub/subscribeHubEvents.ts';
import { combineStops } from '#core/listeners.ts';
import { useSocial } from '#core/messages/social.ts';
import { confirmRoomSwitch } from '#core/navigation/room.ts';
import { getFailureText } from '#core/requests/failure.ts';
import { sounds } from '#core/sounds/sounds.ts';
import { isLinked } from '../linkStates.ts';
import { proximityFactor } from '../playback/volumes.ts';
import type { Talk } from '../talk/talk.ts';
import { NOT_MUTED } from '../talk/talkState.ts';
import { useCall } from './call.ts';
import type { CallState } from './callState.ts';
import { IDLE_TALK } from './idleTalk.ts';
import { createShortNotice } from './shortNotice.ts';
import { createTalkActions } from './talkActions.ts';
import { createTalkSlot } from './talkSlot.ts';
import type { ChannelToJoin, VoiceActions, VoiceState } from './voiceState.ts';

const SOUND_FLASH_MS = 1_200;

/** State that is reset when the user leaves a channel. */
const NO_CHANNEL = {
  channelId: null,
  channelName: null,
  serverId: null,
  roomTheme: 'None',
  connecting: false,
  watchers: {},
} as const;

/**
 * Returns the person whose voice the user hears in a direct call, so that it can be silenced in the channel. Returns
 * undefined if their voice doesn't arrive in the call, for example because they are muted only there.
 */
export const getUserHeardInCall = ({
  peers,
  deafened,
}: Pick<CallState, 'peers' | 'deafened'>): string | undefined =>
  deafened ? undefined : Object.values(peers).find(({ link, muted }) => isLinked(link) && !muted)?.userId;

/**
 * The voice channel that the user is in on this device. There is only one at a time. The type is explicit for the same
 * reason as that of `useCall`.
 */
export const useVoice: UseBoundStore<StoreApi<VoiceState & VoiceActions>> = create((set, get, store) => ({
  ...IDLE_TALK,
  ...NO_CHANNEL,
  ...NOT_MUTED,
  notice: null,
  soundUsers: {},
  watchRequest: null,
  ...createTalkActions(store, () => slot),
  start,
  join,
  leave,
  updateChannel({ name, roomTheme }) {
    const now = get();
    if (now.channelName !== name || now.roomTheme !== roomTheme) set({ channelName: name, roomTheme });
  },
  showNotice: text => showNotice(text),
  playSound: soundId => sendToChannel(id => getHub().invoke('PlaySound', id, soundId)),
  requestWatch: (channelId, userId) => set({ watchRequest: { channelId, userId } }),
  clearWatchRequest: () => set({ watchRequest: null }),
  watchScreen: (sharerId, watching) =>
    sendToChannel(id => getHub().invoke('WatchScreen', id, sharerId, watching)),
  screenStreamForUser(userId) {
    const { peers, screenStreams } = get();
    const connectionId = Object.keys(screenStreams).find(id => peers[id]?.userId === userId);
    return (connectionId && screenStreams[connectionId]) || null;
  },
}));

const { getState: get, setState: set } = useVoice;

const showNotice = createShortNotice(notice => set({ notice }));

/** Sends something to the joined channel, if there is one. Failures are ignored. */
function sendToChannel(send: (channelId: string) => Promise<unknown>) {
  const { channelId } = get();
  if (channelId) void ignoreFailure(send(channelId), 'the next message replaces it');
}

const slot = createTalkSlot(
  useVoice,
  {
    talkKind: 'voice',
    tag: 'voice',
    sendSignal: (connectionId, payload) => getHub().invoke('Signal', connectionId, payload),
    sendState: (...state) => getHub().invoke('VoiceState', get().channelId ?? '', ...state),
    sendVideoKinds: (...kinds) => getHub().invoke('VideoKinds', get().channelId ?? '', ...kinds),
    sendSharing: sharing => getHub().invoke('ScreenShare', get().channelId ?? '', sharing),
    sendWatching: sharerId => get().watchScreen(sharerId, true),
    notify: showNotice,
    noKeepAliveText:
      'Android could not keep the microphone active in the background. Keep Quorvel open during voice chat.',
    maxVolume: 2,
    nearness: userId => proximityFactor(get().channelId ?? '', userId),
    // The server also reports people as muted if they aren't allowed to speak.
    isSilent: ({ userId, muted }) => muted || userId === getUserHeardInCall(useCall.getState()),
    linkEveryMs: 80,
    leaveSoundAfterMs: 0,
  },
  {
    join: async () => {
      await getHub().invoke('JoinVoice', get().channelId ?? '');
      return true;
    },
    resume: async previousId => {
      await getHub().invoke('ResumeVoice', get().channelId ?? '', previousId);
      return true;
    },
  },
);

function start() {
  return combineStops([
    slot.enable(
      () => void leave(),
      () => sendToChannel(id => getHub().invoke('LeaveVoice', id)),
    ),
    subscribeHubReconnected(() => void handleReconnected()),
    subscribeLongSleep(() => void hideAfterSleep()),
    useCall.subscribe((call, before) => {
      if (getUserHeardInCall(call) !== getUserHeardInCall(before)) slot.talk?.media.apply();
    }),
    subscribeChannelEvents(),
  ]);
}

/** Handles what the server reports about the joined channel. */
function subscribeChannelEvents() {
  return subscribeHubEvents({
    VoiceParticipants: ({ participants }) => slot.talk?.peers.handleParticipants(participants),
    VoicePeerJoined: peer => slot.talk?.peers.handleJoined(peer),
    VoicePeerLeft: peer => slot.talk?.peers.handleLeft(peer),
    VoiceStateChanged: state => slot.talk?.peers.handlePeerState(state),
    VideoKindsChanged: kinds => slot.talk?.media.handleVideoKinds(kinds),
    VoiceSignal: signal => void slot.talk?.peers.handleSignal(signal),
    VoiceMoved({ channelId }) {
      if (channelId === get().channelId) handleRemoved();
    },
    WatchersChanged({ channelId, watchers }) {
      if (channelId === get().channelId) set({ watchers: watchers ?? {} });
    },
    SoundboardPlayed({ url, userId }) {
      slot.talk?.media.playSoundboardUrl(userId ?? '', url);
      if (userId) flash(userId);
    },
  });
}

/** Briefly marks someone who has played a soundboard sound. Another sound in that time doesn't prolong it. */
function flash(userId: string) {
  if (get().soundUsers[userId]) return;
  set({ soundUsers: { ...get().soundUsers, [userId]: true } });
  setTimeout(() => {
    const { [userId]: _over, ...soundUsers } = get().soundUsers;
    set({ soundUsers });
  }, SOUND_FLASH_MS);
}

async function join(
  { channelId, channelName = null, serverId = null, roomTheme = 'None' }: ChannelToJoin,
  until?: AbortSignal,
) {
  if (!(await confirmRoomSwitch(channelId, channelName ?? 'another voice channel', until))) return;
  const { channelId: from } = get();
  // The user is already in this channel, or joining it.
  if (from === channelId || !slot.isEnabled || until?.aborted) return;
  slot.end();
  set({
    ...IDLE_TALK,
    ...NO_CHANNEL,
    // A mute chosen before joining applies to this channel, but one chosen in the last channel doesn't.
    ...(from !== null && NOT_MUTED),
    connecting: true,
    channelId,
    channelName,
    serverId,
    roomTheme,
  });
  if (from !== null) void sendLeave(from);
  until?.addEventListener('abort', () => {
    if (get().channelId === channelId) void leave();
  });
  const talk = await startTalk();
  if (talk) await enter(talk, channelId);
}

/** Opens the microphone. Returns null if the user has left in the meantime. */
async function startTalk() {
  try {
    return await slot.start();
  } catch (error) {
    // Only reset this device, because the server doesn't know about this join yet. A muted user stays muted for the next try.
    set({ ...IDLE_TALK, ...NO_CHANNEL });
    throw error;
  }
}

async function enter(talk: Talk, channelId: string) {
  try {
    if (!(await slot.enter(talk))) return;
  } catch (cause) {
    if (talk.isOver) return;
    await leave();
    throw new Error(getFailureText(cause, 'Could not join the voice channel. Please try again.'), { cause });
  }
  sounds.connect();
  useSocial.getState().markInvitesRead(channelId);
  set({ connecting: false });
  // Ask for the music state, because the server only sends it when it changes.
  void silentCommand('RequestMusicState')(channelId);
}

async function leave() {
  const { channelId } = get();
  if (channelId === null) return;
  endHere();
  await sendLeave(channelId);
}

/** Leaves the channel on this device. Does not notify the server. */
function endHere() {
  slot.end();
  set({ ...IDLE_TALK, ...NO_CHANNEL, ...NOT_MUTED });
}

/** Notifies the server that the user has left the channel. Call this after ending the talk on this device. */
async function sendLeave(channelId: string) {
  sounds.disconnect();
  await silentCommand('LeaveVoice')(channelId);
}

/** Called when the server has removed the user from the channel, for example because they joined it on another device. */
function handleRemoved() {
  endHere();
  sounds.disconnect();
}

async function handleReconnected() {
  const { talk } = slot;
  if (!(await slot.reconnect()) && !talk?.isOver) handleRemoved();
}

/** People in the channel must not suddenly hear or see the user when the device wakes, for example the next morning. */
async function hideAfterSleep() {
  if (get().channelId === null) return;
  set({ muted: true });
  // If the press that woke the device was on the mute button, it must not unmute the user.
  await wait(500);
  const { channelId, cameraOn, screenOn, toggleCamera, toggleScreen } = get();
  if (channelId === null) return;
  if (cameraOn) void toggleCamera();
  if (screenOn) void toggleScreen();
  set({ muted: true });
  showNotice("You're muted, because your device was asleep.");
}
