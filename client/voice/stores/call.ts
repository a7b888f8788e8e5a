import { create } from 'zustand';
import { debounce, ignoreFailure, latestOnly, within } from '#core/async.ts';
import { getHub, pingHub, startHub, subscribeHubReconnected, subscribeWake } from '#core/hub/chatHub.ts';
import { hearHub } from '#core/hub/hearHub.ts';
import { subscribeMissed } from '#core/hub/missed.ts';
import { answered } from '#core/hub/supervision.ts';
import { validEvent } from '#core/hub/validEvent.ts';
import { together } from '#core/listeners.ts';
import { isDialogCovering, useOpenDialogs } from '#core/navigation/screens.ts';
import { notifyDesktop } from '#core/notifications/notify.ts';
import { isSoundingWindow } from '#core/notifications/soundingWindow.ts';
import { isNativeAndroid, isPhone } from '#core/platform/platform.ts';
import { failureText, isRefused } from '#core/requests/failure.ts';
import { startRingLoop } from '#core/sounds/ringLoop.ts';
import { sounds } from '#core/sounds/sounds.ts';
import type { Talk } from '../talk/talk.ts';
import type { OwnSound } from '../talk/talkState.ts';
import type { CallActions, CallState } from './callState.ts';
import { IDLE_TALK } from './idleTalk.ts';
import { incomingCalls, RINGS_FOR_MS } from './incomingCalls.ts';
import {
  beginOwnSound,
  endOwnSound,
  followOwnSound,
  MUTED_HERE,
  muteWithoutMicrophone,
  SOUND_ON,
  tellIfMuted,
} from './own/ownSound.ts';
import { shortNotice } from './shortNotice.ts';
import { talkActions } from './talkActions.ts';
import { talkSlot } from './talkSlot.ts';

/** Without the server, the caller would hear it ring while nobody is called. */
const REACHED_WITHIN_MS = 10_000;

/** A friend who comes back later than this has to ring: nobody expects to be heard any more. */
const ALONE_FOR_MS = 180_000;

const INTERRUPTED = 'Call cancelled: connection interrupted';

/** How far the call on this device has got. */
type Phase =
  | 'none'
  | 'rings here'
  /** The server has not confirmed the user's call yet. A `CallEnded` that arrives now is about the previous call. */
  | 'calling'
  /** Accepted before the server confirmed it: both were calling each other. */
  | 'accepted early'
  | 'rings there'
  /** The user has accepted, but the server may not know yet. Until it does, the call keeps ringing. */
  | 'answering'
  | 'joining'
  | 'talking';

/** What views see of each phase. */
const SHOWN: Readonly<Record<Phase, Pick<CallState, 'status' | 'connecting'>>> = {
  none: { status: 'idle', connecting: false },
  'rings here': { status: 'incoming', connecting: false },
  calling: { status: 'outgoing', connecting: false },
  'accepted early': { status: 'outgoing', connecting: false },
  'rings there': { status: 'outgoing', connecting: false },
  answering: { status: 'active', connecting: true },
  joining: { status: 'active', connecting: true },
  talking: { status: 'active', connecting: false },
};

const NO_CALL: Omit<CallState, keyof OwnSound | 'elsewhere'> = {
  ...IDLE_TALK,
  ...SHOWN.none,
  conversationId: null,
  other: null,
  video: false,
  showChat: false,
  minimized: false,
  docked: true,
  dockSlot: null,
  peerSeen: false,
  otherLeft: false,
  endNotice: null,
};

/** Why a call cannot ring. */
function busyText(reason: string, name = 'This person'): string {
  if (reason === 'callee') return `${name} is already in another call. Try again later.`;
  if (reason === 'caller') return 'You are already in another call on another device.';
  return 'A call in this conversation is already in progress.';
}

/** The call is shown over the whole workspace. */
export const isCallCovering = ({ status, minimized, docked }: CallState): boolean =>
  status === 'active' && !minimized && !docked;

/** With whom the user talks in a call, on this device or another, or will once it is answered. */
export function callPartnerId({ status, other, elsewhere }: CallState): string | undefined {
  if (status !== 'idle') return other?.id;
  return elsewhere?.left ? undefined : elsewhere?.other.id;
}

/** The conversation that shows beside such a call, and then nowhere else. */
export const conversationBesideCall = (call: CallState): string | null =>
  isCallCovering(call) && call.showChat ? call.conversationId : null;

/** The other one has left, or has never come. One who has only lost the line is waited for. */
const isAlone = ({ status, connecting, peerSeen, otherLeft }: CallState) =>
  status === 'active' && !connecting && (otherLeft || !peerSeen);

type End = { readonly notice?: string; readonly withSound?: boolean };

/** The one direct call that this device rings, answers or takes part in. */
export const useCall = create<CallState & CallActions>()((set, get, store) => {
  followOwnSound('direct', set);
  const showNotice = shortNotice(endNotice => set({ endNotice }));
  const nameOr = (nobody: string) => get().other?.displayName || nobody;
  /**
   * Behind the settings, another full screen or another program nobody sees who leaves the call, and who hears them again
   * without a ring.
   */
  function tellIfHidden(text: string) {
    notifyDesktop({ title: text, body: '', silent: true });
    const isBehindOther = document.fullscreenElement && !isCallCovering(get());
    const isHidden = isBehindOther || isDialogCovering(useOpenDialogs.getState());
    if (isHidden && get().endNotice?.kind !== 'muted') showNotice(text);
  }
  const endedText = () => `Call with ${nameOr('them')} ended`;
  const isOpen = (conversationId: string, ...during: readonly CallState['status'][]) =>
    get().conversationId === conversationId && during.includes(get().status);

  let phase: Phase = 'none';
  function enter(next: Phase, change?: Partial<CallState>) {
    phase = next;
    set({ ...SHOWN[next], ...change });
  }

  const slot = talkSlot(
    store,
    {
      session: 'direct',
      tag: 'call',
      sendSignal: (connectionId, payload) => getHub().invoke('CallSignal', connectionId, payload),
      tellState: (...state) => getHub().invoke('CallState', get().conversationId ?? '', ...state),
      tellKinds: (...kinds) => getHub().invoke('CallVideoKinds', get().conversationId ?? '', ...kinds),
      notify: showNotice,
      onMicrophoneLost: () => muteWithoutMicrophone('direct'),
      noKeepAliveText:
        'Android could not keep the microphone active in the background. Keep Quorvel open during this call.',
      maxVolume: 1,
      linkEveryMs: 0,
      leaveSoundAfterMs: 2_500,
      onPeerAdded() {
        set({ peerSeen: true, otherLeft: false });
        tellIfHidden(`You are in a call with ${nameOr('them')}`);
      },
      onAlone() {
        set({ otherLeft: true });
        tellIfHidden(`${nameOr('They')} left the call`);
      },
      onGiveUp: () => void leave(`Lost connection to ${nameOr('them')}`),
    },
    {
      async join() {
        const conversationId = get().conversationId ?? '';
        if (phase === 'answering') {
          const isSame = slot.untilEnd();
          await answerThere(conversationId);
          if (!isSame()) return false;
          // A later try may have joined already.
          if (phase === 'answering') enter('joining');
        }
        return getHub().invoke('JoinCall', conversationId);
      },
      resume: previousId => getHub().invoke('ResumeCall', get().conversationId ?? '', previousId),
    },
  );

  const incoming = incomingCalls({
    openCall: get,
    ring({ conversationId, from, video }) {
      // The user may be about to call somebody: the call that rings was faster.
      slot.end();
      startRinging();
      showNotice(null);
      enter('rings here', { conversationId, other: from, video });
    },
    giveUp: () => reset({ notice: INTERRUPTED }),
  });

  let stopRinging: () => void = () => undefined;
  /** Until then the server may still speak of the call that the user has left. */
  let farewell: Promise<void> = Promise.resolve();
  /** Answers about calls elsewhere that something newer has overtaken are dropped. */
  const beginElsewhere = latestOnly();

  function startRinging(onEnd?: () => void) {
    stopRinging();
    // All windows are told of an incoming call, and only one rings.
    const stopLoop = startRingLoop(onEnd ? undefined : isSoundingWindow);
    const timer = onEnd && setTimeout(onEnd, RINGS_FOR_MS);
    stopRinging = () => {
      stopLoop();
      clearTimeout(timer);
    };
  }

  /** Resets all state of the call on this device. */
  function reset({ notice, withSound = false }: End = {}) {
    const wasActive = get().status === 'active';
    beginElsewhere();
    stopRinging();
    slot.end();
    endOwnSound('direct', !get().connecting);
    enter('none', NO_CALL);
    showNotice(notice ?? null);
    if (withSound && wasActive) sounds.disconnect();
  }

  /**
   * A call that reaches the server late may have answered one of the other's. There is nothing to cancel then, but somebody
   * who waits.
   */
  async function tellCancelled(conversationId: string) {
    try {
      await getHub().invoke('CancelCall', conversationId);
    } catch (failure) {
      if (!isRefused(failure)) throw failure;
      if (!isOpen(conversationId, 'active')) await getHub().invoke('LeaveCall', conversationId);
    }
  }

  /**
   * Ends the open call on this device at once, so that nobody hears the user any more, and then tells the server by `method`.
   * Null for a call that went with its connection: the server is told which one that was.
   */
  function leaveWith(method: 'DeclineCall' | 'CancelCall' | 'LeaveCall' | null, end?: End): Promise<void> {
    const { conversationId } = get();
    const isDeclined = method === 'DeclineCall' || phase === 'answering';
    reset(end);
    if (!conversationId) return farewell;
    const said =
      method &&
      Promise.all([
        isDeclined && incoming.decline(conversationId),
        method === 'CancelCall' && tellCancelled(conversationId),
        method === 'LeaveCall' && getHub().invoke(method, conversationId),
      ]);
    farewell = slot.farewell(
      said,
      // Another device may call by then. This ends only what was begun or answered here.
      connectionId => getHub().invoke('LeaveCall', conversationId, connectionId),
      () => get().conversationId === conversationId,
    );
    return farewell;
  }

  /** The user is led out of the workspace. What rings for them goes on ringing on their other devices. */
  function endWithStay() {
    const { status } = get();
    if (status === 'outgoing') void get().cancelOutgoing();
    else if (status === 'active') void leaveWith('LeaveCall', { withSound: true });
    else reset();
    set({ elsewhere: null });
  }

  /**
   * The other one is not there any more. On a stalled line that may arrive at once with the word that it rings, or be about
   * the call before: then the server has to end this one, too.
   */
  function endOutgoing(notice: string) {
    if (phase === 'rings there') reset({ notice });
    else void leaveWith('CancelCall', { notice });
  }

  async function leave(notice?: string) {
    await leaveWith('LeaveCall', { notice, withSound: true });
    await get().refreshElsewhere();
  }

  async function leaveIfAlone() {
    const isSame = slot.untilEnd();
    // The other one may have come back while this device slept or was without the server.
    const isTold = await pingHub();
    if (!isSame() || !isAlone(get())) return;
    if (isTold) await leave(endedText());
    else leaveAloneLater();
  }
  const leaveAloneLater = debounce(leaveIfAlone, ALONE_FOR_MS);

  /** A new talk with its microphone. Null when that failed, which the user is told, or when it was ended. */
  async function begin(): Promise<Talk | null> {
    // "They declined the call" would be taken for the new one.
    showNotice(null);
    try {
      return await slot.begin();
    } catch (error) {
      showNotice(failureText(error));
      return null;
    }
  }

  async function ringThere(talk: Talk, conversationId: string, video: boolean) {
    await startHub();
    if (!talk.isOver) await answered(getHub().invoke('StartCall', conversationId, video));
  }

  async function answerThere(conversationId: string) {
    try {
      await getHub().invoke('AcceptCall', conversationId);
    } catch (failure) {
      // A refusal means that it has ended, or was answered already. Joining tells which.
      if (!isRefused(failure)) throw failure;
    }
  }

  async function joinMedia(talk: Talk, withCamera: boolean, isTakenOver = false) {
    stopRinging();
    const talkId = get().conversationId ?? '';
    beginOwnSound({ session: 'direct', talkId, isTakenOver });
    enter(phase === 'rings here' ? 'answering' : 'joining');
    // A phone has no room for a conversation beside two faces.
    if (withCamera && isPhone) set({ docked: false });
    // At once, so that later presses of the camera button are carried out after it.
    if (withCamera) void get().toggleCamera();
    try {
      const isIn = await slot.enter();
      if (talk.isOver) return;
      if (!isIn) {
        reset({ notice: 'That call has ended' });
        // The other one may have given up on a bad line, and called again.
        incoming.ringWaiting();
        return;
      }
    } catch (error) {
      // Otherwise the other one would go on waiting.
      if (!talk.isOver)
        await leaveWith('LeaveCall', {
          notice: failureText(error, 'Could not join the call. Please try again.'),
        });
      return;
    }
    sounds.connect();
    enter('talking');
    tellIfMuted('direct', () => showNotice(MUTED_HERE, 'muted'));
  }

  async function hearReconnected() {
    // It may have been answered meanwhile.
    if (phase === 'rings there') void leaveWith(null, { notice: INTERRUPTED });
    const isSame = slot.untilEnd();
    const notice = endedText();
    try {
      if (!(await slot.reconnect()) && isSame()) reset({ notice, withSound: true });
    } catch (refusal) {
      if (isSame()) reset({ notice: failureText(refusal, notice), withSound: true });
    }
    incoming.ringWaiting();
    await get().refreshElsewhere();
  }

  function hearWake() {
    const { talk } = slot;
    if (!talk || get().status !== 'active') return;
    talk.mesh.wake();
    if (isNativeAndroid) void talk.reacquireMicrophone();
  }

  function sayGone() {
    const { status, conversationId } = get();
    if (status === 'active' && conversationId)
      void ignoreFailure(getHub().invoke('LeaveCall', conversationId), 'the page closes');
  }

  return {
    ...NO_CALL,
    ...SOUND_ON,
    elsewhere: null,
    ...talkActions(store, slot),

    start: () =>
      together([
        slot.own(endWithStay, sayGone),
        store.subscribe((now, before) => {
          if (!now.muted && now.endNotice?.kind === 'muted') showNotice(null);
          if (isAlone(now) === isAlone(before)) return;
          if (isAlone(now)) leaveAloneLater();
          else leaveAloneLater.cancel();
        }),
        incoming.start(),
        subscribeHubReconnected(() => void hearReconnected()),
        subscribeWake(hearWake),
        // A call of this device has to come back first.
        subscribeMissed(cause => cause !== 'return' && void get().refreshElsewhere()),
        hearHub({
          CallAccepted({ conversationId }) {
            if (!isOpen(conversationId, 'outgoing') || !slot.talk) return;
            if (phase === 'rings there') void joinMedia(slot.talk, get().video);
            else enter('accepted early');
          },
          CallDeclined({ conversationId }) {
            if (isOpen(conversationId, 'outgoing')) endOutgoing(`${nameOr('They')} declined the call.`);
          },
          CallBusy({ conversationId, reason }) {
            if (isOpen(conversationId, 'outgoing'))
              reset({ notice: busyText(reason, get().other?.displayName) });
          },
          CallEnded({ conversationId }) {
            beginElsewhere();
            if (get().elsewhere?.conversationId === conversationId) set({ elsewhere: null });
            if (get().conversationId !== conversationId) return;
            if (phase === 'accepted early') endOutgoing(endedText());
            else if (phase !== 'calling')
              reset({ notice: get().status === 'active' ? endedText() : undefined, withSound: true });
          },
          CallHandled({ conversationId }) {
            if (isOpen(conversationId, 'incoming')) reset();
            void get().refreshElsewhere();
          },
          CallMoved({ conversationId }) {
            if (isOpen(conversationId, 'active') && !slot.isNew)
              reset({ notice: 'Call moved to your other device' });
            void get().refreshElsewhere();
          },
          ActiveCallChanged(elsewhere) {
            beginElsewhere();
            if (get().status === 'idle') set({ elsewhere });
          },
          CallParticipants({ participants }) {
            slot.hearTaken();
            slot.talk?.peers.meet(participants);
          },
          CallPeerJoined: peer => slot.talk?.peers.joined(peer),
          CallPeerLeft: peer => slot.talk?.peers.left(peer),
          CallStateChanged: state => slot.talk?.peers.hearState(state),
          CallVideoKindsChanged: kinds => slot.talk?.media.hearKinds(kinds),
          CallSignal(signal) {
            // Nobody but the other person may open a link, which would hear the microphone.
            if (get().status === 'active' && signal.fromUserId === get().other?.id)
              void slot.talk?.peers.hearSignal(signal);
          },
        }),
      ]),

    async startCall(conversationId, other, video) {
      incoming.welcome(conversationId);
      await farewell;
      if (get().status !== 'idle' || !slot.isFree) return;
      if (get().elsewhere?.conversationId === conversationId) {
        await get().transferHere();
        return;
      }
      const talk = await begin();
      if (!talk) return;
      startRinging(() => void get().cancelOutgoing());
      enter('calling', { conversationId, other, video });
      try {
        await within(REACHED_WITHIN_MS, ringThere(talk, conversationId, video));
        if (talk.isOver) return;
        if (phase === 'accepted early') void joinMedia(talk, video);
        else enter('rings there');
      } catch (failure) {
        if (talk.isOver || get().status !== 'outgoing') return;
        const notice = isRefused(failure)
          ? failureText(failure)
          : 'Could not reach the server. Please try again.';
        await leaveWith('CancelCall', { notice });
      }
    },

    async acceptIncoming(withCamera = get().video) {
      const { status, conversationId } = get();
      if (status !== 'incoming' || !conversationId || !slot.isFree) return;
      incoming.welcome(conversationId);
      stopRinging();
      let talk: Talk | null;
      try {
        talk = await slot.begin();
      } catch (error) {
        await leaveWith('DeclineCall', { notice: failureText(error) });
        return;
      }
      if (talk) await joinMedia(talk, withCamera);
    },

    declineIncoming: () => leaveWith('DeclineCall'),
    cancelOutgoing: () => leaveWith('CancelCall'),

    endCall: () => leave(),

    async transferHere() {
      const { elsewhere, status } = get();
      if (!elsewhere || status !== 'idle' || !slot.isFree) return;
      const talk = await begin();
      if (!talk) return;
      const { conversationId, other, video, left } = elsewhere;
      set({ conversationId, other, video, elsewhere: null });
      await joinMedia(talk, false, !left);
    },

    async refreshElsewhere() {
      const isLatest = beginElsewhere();
      try {
        const answer = await getHub().invoke('GetActiveCall');
        const [elsewhere] = validEvent('ActiveCallChanged', [answer]) ?? [null];
        if (isLatest() && get().status === 'idle') set({ elsewhere });
      } catch {
        // The hub's next start asks again.
      }
    },

    toggleChat: () => set({ showChat: !get().showChat }),
    toggleMinimize: () => set({ minimized: !get().minimized }),
    setDocked: docked => set({ docked, minimized: false }),
    setDockSlot: dockSlot => set({ dockSlot }),
  };
});
