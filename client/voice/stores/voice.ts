import { create } from 'zustand';
import { ignoreFailure } from '#core/async.ts';
import { getHub, pingHub, subscribeHubReconnected, subscribeWake } from '#core/hub/chatHub.ts';
import { hearHub } from '#core/hub/hearHub.ts';
import { subscribeLongSleep } from '#core/hub/missed.ts';
import { answered } from '#core/hub/supervision.ts';
import { untilAnswered } from '#core/hub/untilAnswered.ts';
import { nextCall, together } from '#core/listeners.ts';
import { confirmRoomSwitch } from '#core/navigation/room.ts';
import { isInVoice, useVoicePresence } from '#core/people/voicePresence.ts';
import { isNativeAndroid } from '#core/platform/platform.ts';
import { untilReleased } from '#core/presses.ts';
import { failureText } from '#core/requests/failure.ts';
import { useAuth } from '#core/session/auth.ts';
import { sounds } from '#core/sounds/sounds.ts';
import { isLinked } from '../linkStates.ts';
import { proximityFactor } from '../playback/volumes.ts';
import type { Talk } from '../talk/talk.ts';
import { callPartnerId, useCall } from './call.ts';
import type { CallState } from './callState.ts';
import { IDLE_TALK } from './idleTalk.ts';
import {
  beginOwnSound,
  endOwnSound,
  followOwnSound,
  MUTED_HERE,
  mutedIn,
  muteWithoutMicrophone,
  partFromCall,
  SOUND_ON,
  tellIfMuted,
} from './own/ownSound.ts';
import { reasonOfServer } from './reasonToGo.ts';
import { shortNotice } from './shortNotice.ts';
import { talkActions } from './talkActions.ts';
import { talkSlot } from './talkSlot.ts';
import type { VoiceActions, VoiceState } from './voiceState.ts';

const SOUND_FLASH_MS = 1_200;

const STILL_ELSEWHERE = 'Could not join: you are talking in another window or on another device.';

/** What ends with the stay in a channel. */
const NO_CHANNEL = {
  channelId: null,
  channelName: null,
  serverId: null,
  roomTheme: 'None',
  connecting: false,
  watchers: {},
} as const;

/**
 * The person whom the user hears in a direct call, and so not in the channel too: only for as long as they do. Each of the
 * two may be muted or deafened in one of these talks alone.
 */
export const heardInCall = ({
  peers,
  deafened,
}: Pick<CallState, 'peers' | 'deafened'>): string | undefined =>
  deafened ? undefined : Object.values(peers).find(({ link, muted }) => isLinked(link) && !muted)?.userId;

const isSharing = ({ channelId, userId }: NonNullable<VoiceState['watchRequest']>) =>
  useVoicePresence.getState().sharers[channelId]?.includes(userId) ?? false;

const self = (channelId: string) => ({ channelId, userId: useAuth.getState().user?.id ?? '' });

/** The server sees the user in that channel, from this window or from anywhere else. */
export const isListedIn = (channelId: string): boolean =>
  isInVoice(useVoicePresence.getState(), self(channelId));

type Seen = Pick<VoiceState, 'leaving'> & Pick<ReturnType<typeof useVoicePresence.getState>, 'users'>;

/**
 * The channels in which another window or device has the user: the server sees them there, and they did not leave here.
 * Views hand in what they follow.
 */
export const channelsElsewhere = (
  { leaving, users }: Seen = { ...useVoicePresence.getState(), ...useVoice.getState() },
): readonly string[] =>
  Object.keys(users).filter(id => !leaving.includes(id) && isInVoice({ users }, self(id)));

/** The one voice channel that the user is in on this device. */
export const useVoice = create<VoiceState & VoiceActions>()((set, get, store) => {
  followOwnSound('voice', set);
  const showNotice = shortNotice(notice => set({ notice }));
  const tellMuted = () =>
    showNotice(callPartnerId(useCall.getState()) ? mutedIn(get().channelName) : MUTED_HERE, 'muted');
  /** Sends what concerns the joined channel, if there is one. Its failure changes nothing here. */
  function tell(send: (channelId: string) => Promise<unknown>) {
    const { channelId } = get();
    if (channelId) void ignoreFailure(send(channelId), 'the next word replaces it');
  }

  const slot = talkSlot(
    store,
    {
      session: 'voice',
      tag: 'voice',
      sendSignal: (connectionId, payload) => getHub().invoke('Signal', connectionId, payload),
      tellState: (...state) => getHub().invoke('VoiceState', get().channelId ?? '', ...state),
      tellKinds: (...kinds) => getHub().invoke('VideoKinds', get().channelId ?? '', ...kinds),
      tellSharing: sharing => getHub().invoke('ScreenShare', get().channelId ?? '', sharing),
      tellWatching: sharerId => get().watchScreen(sharerId, true),
      notify: showNotice,
      onMicrophoneLost: () => muteWithoutMicrophone('voice'),
      noKeepAliveText:
        'Android could not keep the microphone active in the background. Keep Quorvel open during voice chat.',
      maxVolume: 2,
      nearness: userId => proximityFactor(get().channelId ?? '', userId),
      // The server also reports people as muted who may not speak.
      isSilent: ({ userId, muted }) => muted || userId === heardInCall(useCall.getState()),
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

  /** Resets all state of the channel on this device. */
  function reset() {
    slot.end();
    endOwnSound('voice', !get().connecting);
    set({ ...IDLE_TALK, ...NO_CHANNEL });
  }

  /** Tells the server. On this device the user has left already. */
  async function tellLeft(channelId: string): Promise<void> {
    sounds.disconnect();
    if (!slot.mayBeSeen) return;
    const others = () => get().leaving.filter(id => id !== channelId);
    set({ leaving: [...others(), channelId] });
    const say = async (lostId?: string) => {
      await getHub().invoke('LeaveVoice', channelId, ...(lostId === undefined ? [] : [lostId]));
      set({ leaving: others() });
    };
    await slot.farewell(say(), say, () => get().channelId === channelId);
  }

  /** A sound that follows within the flash does not make it longer. */
  function flash(userId: string) {
    if (get().soundUsers[userId]) return;
    set({ soundUsers: { ...get().soundUsers, [userId]: true } });
    setTimeout(() => {
      const { [userId]: _over, ...soundUsers } = get().soundUsers;
      set({ soundUsers });
    }, SOUND_FLASH_MS);
  }

  /** The server has ended the stay. The lists of servers and channels tell the reason better than its message. */
  function hearEnd(lastWord: string | null = null) {
    const stay = get();
    reset();
    sounds.disconnect();
    const tellWhy = (reason: string | null) => {
      // Not for a user who is in another channel by now.
      if (reason && get().channelId === null) showNotice(reason);
    };
    void ignoreFailure(
      reasonOfServer(stay).then(reason => tellWhy(reason ?? lastWord)),
      'the stay is over with or without a reason',
    );
  }

  /** The others learn of an unmuted microphone only from the server, so without it the user is told. */
  async function hearUnmuted() {
    const isSame = slot.untilEnd();
    try {
      await answered(getHub().invoke('GetActiveCall'));
    } catch {
      if (isSame() && !get().muted) showNotice('Others hear you again once Quorvel has reconnected.');
    }
  }

  async function hearReconnected() {
    const isSame = slot.untilEnd();
    try {
      await slot.reconnect();
    } catch (refusal) {
      if (isSame()) hearEnd(failureText(refusal, 'You have left the voice channel.'));
    }
  }

  /**
   * The page goes back into the channel by itself, but nobody there hears or sees the user unasked. The press that has woken
   * it comes first: it turns off what was still on, and must not turn that on again.
   */
  async function closeUp(lastId: string | null) {
    const before = get();
    if (before.channelId === null) return;
    const isSame = slot.untilEnd();
    await untilReleased();
    // The server soon gives up a connection on which nothing is said. On this one, the others have heard the user all the time.
    const wasThere = getHub().connectionId === lastId && (await pingHub());
    if (wasThere || !isSame()) return;
    const { cameraOn, screenOn, muted, toggleCamera, toggleScreen, toggleMute } = get();
    if (before.cameraOn && cameraOn) void toggleCamera();
    if (before.screenOn && screenOn) void toggleScreen();
    if (before.muted || muted) return;
    toggleMute();
    // Behind a lock screen it would go unread.
    if (document.hidden) await nextCall({ add: subscribeWake });
    if (isSame() && get().muted) tellMuted();
  }

  function hearWake() {
    slot.talk?.mesh.wake();
    if (isNativeAndroid) void slot.talk?.reacquireMicrophone();
  }

  return {
    ...IDLE_TALK,
    ...NO_CHANNEL,
    ...SOUND_ON,
    leaving: [],
    notice: null,
    soundUsers: {},
    watchRequest: null,
    ...talkActions(store, slot),

    start: () =>
      together([
        slot.own(
          () => void get().leave(),
          () => tell(id => getHub().invoke('LeaveVoice', id)),
        ),
        subscribeHubReconnected(() => void hearReconnected()),
        subscribeWake(hearWake),
        subscribeLongSleep(lastId => void closeUp(lastId)),
        useCall.subscribe((call, before) => {
          if (heardInCall(call) !== heardInCall(before)) slot.talk?.media.apply();
        }),
        store.subscribe((now, { channelId, muted }) => {
          if (!now.muted && now.notice?.kind === 'muted') showNotice(null);
          if (now.channelId !== null && channelId === now.channelId && muted && !now.muted)
            void hearUnmuted();
          // A request to watch a screen ends with the stay in its channel.
          if (channelId !== now.channelId && channelId === now.watchRequest?.channelId)
            now.clearWatchRequest();
        }),
        useVoicePresence.subscribe(() => {
          const { watchRequest, clearWatchRequest, leaving } = get();
          if (watchRequest && !isSharing(watchRequest)) clearWatchRequest();
          if (!leaving.every(isListedIn)) set({ leaving: leaving.filter(isListedIn) });
        }),
        hearHub({
          VoiceParticipants({ participants }) {
            slot.hearTaken();
            slot.talk?.peers.meet(participants);
          },
          VoicePeerJoined: peer => slot.talk?.peers.joined(peer),
          VoicePeerLeft: peer => slot.talk?.peers.left(peer),
          VoiceStateChanged: state => slot.talk?.peers.hearState(state),
          VideoKindsChanged: kinds => slot.talk?.media.hearKinds(kinds),
          VoiceSignal: signal => void slot.talk?.peers.hearSignal(signal),
          VoiceMoved({ channelId }) {
            // Without a word, nobody would know why joining has ended.
            const lastWord = get().connecting ? STILL_ELSEWHERE : null;
            if (channelId === get().channelId && !slot.isNew) hearEnd(lastWord);
          },
          WatchersChanged({ channelId, watchers }) {
            if (channelId === get().channelId) set({ watchers: watchers ?? {} });
          },
          SoundboardPlayed({ url, userId }) {
            slot.talk?.media.playSoundboardUrl(userId ?? '', url);
            if (userId) flash(userId);
          },
        }),
      ]),

    async join({ channelId, channelName = null, serverId = null, roomTheme = 'None', isLetIn }, until) {
      if (!(await confirmRoomSwitch(channelId, channelName ?? 'another voice channel', until))) {
        // A later join is for its own reasons.
        if (get().watchRequest?.channelId === channelId) get().clearWatchRequest();
        return;
      }
      const { channelId: from } = get();
      // A join to the same channel is under way already.
      if (from === channelId || !slot.hasOwner || until?.aborted) return;
      slot.end();
      const call = useCall.getState();
      // With the owner of a den one goes on talking there.
      const isOverhearing = isLetIn && ![undefined, channelId].includes(callPartnerId(call));
      if (isOverhearing && call.status !== 'idle') partFromCall();
      beginOwnSound({
        session: 'voice',
        talkId: channelId,
        isTakenOver: channelsElsewhere().includes(channelId),
        isOverhearing,
      });
      set({ ...IDLE_TALK, ...NO_CHANNEL, connecting: true, channelId, channelName, serverId, roomTheme });
      if (from !== null) void tellLeft(from);
      let talk: Talk | null;
      try {
        const beginning = slot.begin();
        const isSame = slot.untilEnd();
        until?.addEventListener('abort', () => isSame() && void get().leave());
        talk = await beginning;
      } catch (error) {
        // The server has not been told yet.
        reset();
        throw error;
      }
      if (!talk) return;
      try {
        if (!(await slot.enter())) return;
      } catch (cause) {
        if (talk.isOver) return;
        await get().leave();
        throw new Error(failureText(cause, 'Could not join the voice channel. Please try again.'), { cause });
      }
      sounds.connect();
      set({ connecting: false, leaving: get().leaving.filter(id => id !== channelId) });
      // The server tells of music only when that changes.
      const isWanted = () => !talk.isOver;
      const asking = untilAnswered(() => getHub().invoke('RequestMusicState', channelId), { isWanted });
      void ignoreFailure(asking, 'the next connection asks again');
      tellIfMuted('voice', tellMuted);
    },

    async leave() {
      const { channelId } = get();
      if (channelId === null) return;
      reset();
      await tellLeft(channelId);
    },

    async putOut(reason) {
      void get().leave();
      showNotice(reason);
    },

    describeChannel({ name, roomTheme }) {
      const now = get();
      if (now.channelName !== name || now.roomTheme !== roomTheme) set({ channelName: name, roomTheme });
    },
    showNotice,
    playSound: soundId =>
      tell(id =>
        getHub()
          .invoke('PlaySound', id, soundId)
          .catch(failure => showNotice(failureText(failure, 'Could not play that sound. Try again.'))),
      ),
    requestWatch(channelId, userId) {
      const watchRequest = { channelId, userId };
      if (isSharing(watchRequest)) set({ watchRequest });
    },
    clearWatchRequest: () => set({ watchRequest: null }),
    watchScreen: (sharerId, watching) => tell(id => getHub().invoke('WatchScreen', id, sharerId, watching)),
    screenStreamForUser(userId) {
      const { peers, screenStreams } = get();
      const connectionId = Object.keys(screenStreams).find(id => peers[id]?.userId === userId);
      return (connectionId && screenStreams[connectionId]) || null;
    },
  };
});
