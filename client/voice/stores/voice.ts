import { create, type StoreApi, type UseBoundStore } from 'zustand';
import { ignoreFailure } from '#core/async.ts';
import { getHub, pingHub, sendPing, subscribeHubReconnected, subscribeWake } from '#core/hub/chatHub.ts';
import { subscribeLongSleep } from '#core/hub/missed.ts';
import { retryUntilAnswered } from '#core/hub/retryUntilAnswered.ts';
import { subscribeHubEvents } from '#core/hub/subscribeHubEvents.ts';
import { checkConnectionIfSlow } from '#core/hub/supervision.ts';
import { waitForRelease } from '#core/input/presses.ts';
import { combineStops, waitForEvent } from '#core/listeners.ts';
import { useSocial } from '#core/messages/social.ts';
import { confirmRoomSwitch } from '#core/navigation/room.ts';
import { isInVoice, useVoicePresence } from '#core/people/voicePresence.ts';
import { getFailureText } from '#core/requests/failure.ts';
import { useAuth } from '#core/session/auth.ts';
import { sounds } from '#core/sounds/sounds.ts';
import { isLinked } from '../linkStates.ts';
import { proximityFactor } from '../playback/volumes.ts';
import type { Talk } from '../talk/talk.ts';
import { NOT_MUTED } from '../talk/talkState.ts';
import { getCallPartnerId, useCall } from './call.ts';
import type { CallState } from './callState.ts';
import { IDLE_TALK } from './idleTalk.ts';
import { getRemovalReason } from './leaveReasons.ts';
import {
  endMuteState,
  followMuteState,
  getMutedText,
  MUTED_HERE,
  muteWithoutMicrophone,
  notifyIfMuted,
  separateRingingCall,
  startMuteState,
} from './own/muteState.ts';
import { createShortNotice } from './shortNotice.ts';
import { createTalkActions } from './talkActions.ts';
import { createTalkSlot } from './talkSlot.ts';
import type { ChannelToJoin, VoiceActions, VoiceState } from './voiceState.ts';

const SOUND_FLASH_MS = 1_200;

const STILL_ELSEWHERE =
  "Could not join, because you're still in voice in another window or on another device. Leave there, then try again.";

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

const isSharing = ({ channelId, userId }: NonNullable<VoiceState['watchRequest']>) =>
  useVoicePresence.getState().sharers[channelId]?.includes(userId) ?? false;

const self = (channelId: string) => ({ channelId, userId: useAuth.getState().user?.id ?? '' });

/** True if the server lists the user in that channel, from any window or device. */
export const isListedIn = (channelId: string): boolean =>
  isInVoice(useVoicePresence.getState(), self(channelId));

type Seen = Pick<VoiceState, 'leaving'> & Pick<ReturnType<typeof useVoicePresence.getState>, 'users'>;

/**
 * Returns the channels that the user is in from another window or device: the server lists them there, and they didn't just
 * leave on this one. Views pass in the state that they subscribe to.
 */
export const getChannelsElsewhere = (
  { leaving, users }: Seen = { ...useVoicePresence.getState(), ...useVoice.getState() },
): readonly string[] =>
  Object.keys(users).filter(id => !leaving.includes(id) && isInVoice({ users }, self(id)));

/**
 * The voice channel that the user is in on this device. There is only one at a time. The type is explicit for the same
 * reason as that of `useCall`.
 */
export const useVoice: UseBoundStore<StoreApi<VoiceState & VoiceActions>> = create((set, get, store) => ({
  ...IDLE_TALK,
  ...NO_CHANNEL,
  ...NOT_MUTED,
  leaving: [],
  notice: null,
  soundUsers: {},
  watchRequest: null,
  ...createTalkActions(store, () => slot),
  start,
  join,
  leave,
  async leaveBecause(reason) {
    void leave();
    showNotice(reason);
  },
  describeChannel({ name, roomTheme }) {
    const now = get();
    if (now.channelName !== name || now.roomTheme !== roomTheme) set({ channelName: name, roomTheme });
  },
  showNotice: text => showNotice(text),
  playSound: soundId =>
    sendToChannel(id =>
      getHub()
        .invoke('PlaySound', id, soundId)
        .catch(failure => showNotice(getFailureText(failure, 'Could not play that sound. Try again.'))),
    ),
  requestWatch(channelId, userId) {
    const watchRequest = { channelId, userId };
    if (isSharing(watchRequest)) set({ watchRequest });
  },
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
followMuteState('voice', set);

const showNotice = createShortNotice(notice => set({ notice }));
const showMutedNotice = () =>
  showNotice(getCallPartnerId(useCall.getState()) ? getMutedText(get().channelName) : MUTED_HERE, 'muted');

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
    onMicrophoneLost: () => muteWithoutMicrophone('voice'),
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
    subscribeLongSleep(lastId => void muteAfterSleep(lastId)),
    useCall.subscribe((call, before) => {
      if (getUserHeardInCall(call) !== getUserHeardInCall(before)) slot.talk?.media.apply();
    }),
    useVoice.subscribe((now, { channelId, muted }) => {
      if (!now.muted && now.notice?.kind === 'muted') showNotice(null);
      if (now.channelId !== null && channelId === now.channelId && muted && !now.muted) void warnIfNotHeard();
      // Leaving a channel ends the request to watch a screen there.
      if (channelId !== now.channelId && channelId === now.watchRequest?.channelId) now.clearWatchRequest();
    }),
    useVoicePresence.subscribe(() => {
      const { watchRequest, clearWatchRequest, leaving } = get();
      if (watchRequest && !isSharing(watchRequest)) clearWatchRequest();
      if (!leaving.every(isListedIn)) set({ leaving: leaving.filter(isListedIn) });
    }),
    subscribeChannelEvents(),
  ]);
}

/** Handles what the server reports about the joined channel. */
function subscribeChannelEvents() {
  return subscribeHubEvents({
    VoiceParticipants({ participants }) {
      slot.handleLetIn();
      slot.talk?.peers.handleParticipants(participants);
    },
    VoicePeerJoined: peer => slot.talk?.peers.handleJoined(peer),
    VoicePeerLeft: peer => slot.talk?.peers.handleLeft(peer),
    VoiceStateChanged: state => slot.talk?.peers.handlePeerState(state),
    VideoKindsChanged: kinds => slot.talk?.media.handleVideoKinds(kinds),
    VoiceSignal: signal => void slot.talk?.peers.handleSignal(signal),
    VoiceMoved({ channelId }) {
      // If this interrupts joining, the user needs to know why.
      const fallbackReason = get().connecting ? STILL_ELSEWHERE : null;
      if (channelId === get().channelId && !slot.isJoining) handleRemoved(fallbackReason);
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
  { channelId, channelName = null, serverId = null, roomTheme = 'None', isLetIn }: ChannelToJoin,
  until?: AbortSignal,
) {
  if (!(await confirmRoomSwitch(channelId, channelName ?? 'another voice channel', until))) {
    // The user chose to stay elsewhere. A later join must not open the screen they wanted to watch.
    if (get().watchRequest?.channelId === channelId) get().clearWatchRequest();
    return;
  }
  const { channelId: from } = get();
  // The user is already in this channel, or joining it.
  if (from === channelId || !slot.isEnabled || until?.aborted) return;
  slot.end();
  const call = useCall.getState();
  // A call with the den's owner doesn't count, because the two continue talking in the den.
  const isDuringCall = isLetIn && ![undefined, channelId].includes(getCallPartnerId(call));
  if (isDuringCall && call.status !== 'idle') separateRingingCall();
  startMuteState({
    talkKind: 'voice',
    talkId: channelId,
    isTakenOver: getChannelsElsewhere().includes(channelId),
    isDuringCall,
  });
  set({ ...IDLE_TALK, ...NO_CHANNEL, connecting: true, channelId, channelName, serverId, roomTheme });
  if (from !== null) void sendLeave(from);
  const talk = await startTalk(until);
  if (talk) await enter(talk, channelId);
}

/** Opens the microphone. Returns null if the user has left in the meantime. */
async function startTalk(until?: AbortSignal) {
  try {
    const starting = slot.start();
    const isSame = slot.rememberTalk();
    until?.addEventListener('abort', () => isSame() && void leave());
    return await starting;
  } catch (error) {
    // Only reset this device, because the server doesn't know about this join yet.
    endHere();
    throw error;
  }
}

async function enter(talk: Talk, channelId: string) {
  try {
    if (!(await slot.enter())) return;
  } catch (cause) {
    if (talk.isOver) return;
    await leave();
    throw new Error(getFailureText(cause, 'Could not join the voice channel. Please try again.'), { cause });
  }
  sounds.connect();
  useSocial.getState().markInvitesRead(channelId);
  set({ connecting: false, leaving: get().leaving.filter(id => id !== channelId) });
  // Ask for the music state, because the server only sends it when it changes.
  const isWanted = () => !talk.isOver;
  const asking = retryUntilAnswered(() => getHub().invoke('RequestMusicState', channelId), { isWanted });
  void ignoreFailure(asking, 'the next connection asks again');
  notifyIfMuted('voice', showMutedNotice);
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
  endMuteState('voice', !get().connecting);
  set({ ...IDLE_TALK, ...NO_CHANNEL });
}

/** Notifies the server that the user has left the channel. Call this after ending the talk on this device. */
async function sendLeave(channelId: string) {
  sounds.disconnect();
  if (!slot.mayStillBeListed) return;
  const others = () => get().leaving.filter(id => id !== channelId);
  set({ leaving: [...others(), channelId] });
  const notifyServer = async (lostId?: string) => {
    await getHub().invoke('LeaveVoice', channelId, ...(lostId === undefined ? [] : [lostId]));
    set({ leaving: others() });
  };
  await slot.notifyLeft(notifyServer(), notifyServer, () => get().channelId === channelId);
}

/**
 * Called when the server has removed the user from the channel. The lists of servers and channels explain it better
 * than the server's message.
 */
function handleRemoved(fallbackReason: string | null = null) {
  const channel = get();
  endHere();
  sounds.disconnect();
  const showReason = (reason: string | null) => {
    // Don't show the reason if the user has already joined another channel.
    if (reason && get().channelId === null) showNotice(reason);
  };
  void ignoreFailure(
    getRemovalReason(channel).then(reason => showReason(reason ?? fallbackReason)),
    'the user is out of the channel with or without a reason',
  );
}

async function handleReconnected() {
  const isSame = slot.rememberTalk();
  try {
    await slot.reconnect();
  } catch (refusal) {
    if (isSame()) handleRemoved(getFailureText(refusal, 'You were disconnected from the voice channel.'));
  }
}

/**
 * Mutes the user and turns off their camera and screen after a long sleep. The page rejoins the channel by itself, but
 * nobody there should hear or see the user unexpectedly. The press that woke the page is handled first: if it turned
 * something off, toggling it here would turn it on again.
 */
async function muteAfterSleep(lastId: string | null) {
  const before = get();
  if (before.channelId === null) return;
  const isSame = slot.rememberTalk();
  await waitForRelease();
  // The server soon drops a silent connection. If it's still the same one, others could hear the user all along.
  const wasThere = getHub().connectionId === lastId && (await pingHub());
  if (wasThere || !isSame()) return;
  const { cameraOn, screenOn, muted, toggleCamera, toggleScreen, toggleMute } = get();
  if (before.cameraOn && cameraOn) void toggleCamera();
  if (before.screenOn && screenOn) void toggleScreen();
  if (before.muted || muted) return;
  toggleMute();
  // Nobody would read the notice behind a lock screen.
  if (document.hidden) await waitForEvent({ add: subscribeWake });
  if (isSame() && get().muted) showMutedNotice();
}

/** Notifies the user if nobody can hear them yet, because others only learn through the server that they are unmuted. */
async function warnIfNotHeard() {
  const isSame = slot.rememberTalk();
  try {
    await checkConnectionIfSlow(sendPing());
  } catch {
    if (isSame() && !get().muted) showNotice('Nobody can hear you until Quorvel reconnects.');
  }
}
