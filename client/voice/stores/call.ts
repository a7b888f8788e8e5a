import { create, type StoreApi, type UseBoundStore } from 'zustand';
import type { PublicUser } from '#contract/people/session.ts';
import type { IncomingCallEvent } from '#contract/voice/calls.ts';
import { createLatestCheck, ignoreFailure } from '#core/async.ts';
import { getHub, startHub, subscribeHubLost, subscribeHubReconnected } from '#core/hub/chatHub.ts';
import { subscribeMissed } from '#core/hub/missed.ts';
import { subscribeHubEvents } from '#core/hub/subscribeHubEvents.ts';
import { validateEvent } from '#core/hub/validateEvent.ts';
import { combineStops } from '#core/listeners.ts';
import { notifyDesktop } from '#core/notifications/notify.ts';
import { getFailureText } from '#core/requests/failure.ts';
import { startRingLoop } from '#core/sounds/ringLoop.ts';
import { sounds } from '#core/sounds/sounds.ts';
import type { Talk } from '../talk/talk.ts';
import { NOT_MUTED } from '../talk/talkState.ts';
import type { CallActions, CallState } from './callState.ts';
import { IDLE_TALK } from './idleTalk.ts';
import { createShortNotice } from './shortNotice.ts';
import { createTalkActions } from './talkActions.ts';
import { createTalkSlot } from './talkSlot.ts';

/** How long an outgoing call rings. */
const RINGS_FOR_MS = 45_000;

const NO_CALL: Omit<CallState, 'elsewhere'> = {
  ...IDLE_TALK,
  ...NOT_MUTED,
  status: 'idle',
  conversationId: null,
  other: null,
  video: false,
  showChat: false,
  minimized: false,
  docked: true,
  dockSlot: null,
  smallRect: null,
  peerSeen: false,
  otherLeft: false,
  endNotice: null,
};

function getBusyText(reason: string, name: string): string {
  if (reason === 'callee') return `${name} is already in another call. Try again later.`;
  if (reason === 'caller') return 'You are already in another call on another device.';
  return 'A call in this conversation is already in progress.';
}

/** True when the call fills the whole workspace. */
export const isCallCovering = ({ status, minimized, docked }: CallState): boolean =>
  status === 'active' && !minimized && !docked;

/** True while the call is in a small window, because the user is looking at something else. */
export const isCallSmall = ({ status, minimized, docked, dockSlot }: CallState): boolean =>
  status === 'active' && (minimized || (docked && !dockSlot));

/**
 * Returns the conversation shown next to a call that fills the workspace. It isn't shown anywhere else at the same time.
 */
export const getConversationBesideCall = (call: CallState): string | null =>
  isCallCovering(call) && call.showChat ? call.conversationId : null;

/**
 * The direct call on this device, ringing or connected. There is only one at a time. The store needs an explicit type,
 * because the actions below use it themselves.
 */
export const useCall: UseBoundStore<StoreApi<CallState & CallActions>> = create((set, get, store) => ({
  ...NO_CALL,
  elsewhere: null,
  ...createTalkActions(store, () => slot),
  start,
  startCall,
  acceptIncoming,
  declineIncoming: () => endAndNotify('DeclineCall'),
  cancelOutgoing: () => endAndNotify('CancelCall'),
  endCall: () => leave(),
  transferHere,
  refreshElsewhere,
  toggleChat: () => set({ showChat: !get().showChat }),
  minimize: () => set({ minimized: true }),
  setDocked: docked => set({ docked, minimized: false }),
  setDockSlot: dockSlot => set({ dockSlot }),
  moveSmall: smallRect => set({ smallRect }),
}));

const { getState: get, setState: set } = useCall;

const isCurrent = (conversationId: string, status: CallState['status']) =>
  get().conversationId === conversationId && get().status === status;

const showNotice = createShortNotice(endNotice => set({ endNotice }));
const nameOr = (fallback: string) => get().other?.displayName || fallback;
const endedText = () => `Call with ${nameOr('them')} ended`;

const slot = createTalkSlot(
  useCall,
  {
    talkKind: 'direct',
    tag: 'call',
    sendSignal: (connectionId, payload) => getHub().invoke('CallSignal', connectionId, payload),
    sendState: (...state) => getHub().invoke('CallState', get().conversationId ?? '', ...state),
    sendVideoKinds: (...kinds) => getHub().invoke('CallVideoKinds', get().conversationId ?? '', ...kinds),
    notify: showNotice,
    noKeepAliveText:
      'Android could not keep the microphone active in the background. Keep Quorvel open during this call.',
    maxVolume: 1,
    linkEveryMs: 0,
    leaveSoundAfterMs: 2_500,
    onPeerAdded: () => set({ peerSeen: true, otherLeft: false }),
    onAlone: () => set({ otherLeft: true }),
    onGiveUp: () => void leave(`Lost connection to ${nameOr('them')}`),
  },
  {
    join: async () => (await getHub().invoke('JoinCall', get().conversationId ?? '')) !== false,
    resume: previousId => getHub().invoke('ResumeCall', get().conversationId ?? '', previousId),
  },
);

function start() {
  return combineStops([
    slot.enable(handleWorkspaceClosed, sendLeaveNow),
    subscribeHubLost(endRinging),
    subscribeHubReconnected(() => void handleReconnected()),
    // After a reconnect, `handleReconnected` refreshes `elsewhere` once the call on this device is restored.
    subscribeMissed(cause => cause !== 'return' && void refreshElsewhere()),
    subscribeCallEvents(),
  ]);
}

/** Handles what the server reports about calls. */
function subscribeCallEvents() {
  return subscribeHubEvents({
    IncomingCall: handleIncomingCall,
    CallAccepted({ conversationId }) {
      if (isCurrent(conversationId, 'outgoing') && slot.talk) void enter(slot.talk, get().video);
    },
    CallDeclined({ conversationId }) {
      if (isCurrent(conversationId, 'outgoing')) endHere({ notice: `${nameOr('They')} declined the call.` });
    },
    CallBusy({ conversationId, reason }) {
      if (isCurrent(conversationId, 'outgoing'))
        endHere({ notice: getBusyText(reason, nameOr('This person')) });
    },
    CallEnded({ conversationId }) {
      dropOlderAnswers();
      if (get().elsewhere?.conversationId === conversationId) set({ elsewhere: null });
      if (get().conversationId !== conversationId) return;
      endHere({ notice: get().status === 'active' ? endedText() : undefined, withSound: true });
    },
    CallHandled({ conversationId }) {
      if (isCurrent(conversationId, 'incoming')) endHere();
      void refreshElsewhere();
    },
    CallMoved({ conversationId }) {
      if (isCurrent(conversationId, 'active')) endHere({ notice: 'Call moved to your other device' });
      void refreshElsewhere();
    },
    ActiveCallChanged(elsewhere) {
      dropOlderAnswers();
      if (get().status === 'idle') set({ elsewhere });
    },
    CallParticipants: ({ participants }) => slot.talk?.peers.handleParticipants(participants),
    CallPeerJoined: peer => slot.talk?.peers.handleJoined(peer),
    CallPeerLeft: peer => slot.talk?.peers.handleLeft(peer),
    CallStateChanged: state => slot.talk?.peers.handlePeerState(state),
    CallVideoKindsChanged: kinds => slot.talk?.media.handleVideoKinds(kinds),
    CallSignal(signal) {
      // Only the other person may open a link, because it gives access to the microphone.
      if (get().status === 'active' && signal.fromUserId === get().other?.id)
        void slot.talk?.peers.handleSignal(signal);
    },
  });
}

function handleIncomingCall({ conversationId, from, video }: IncomingCallEvent) {
  const open = get();
  if (open.status !== 'idle') {
    if (open.conversationId !== conversationId)
      console.warn('[call] Ignoring an incoming call while another call is open.');
    return;
  }
  // End a call that the user was about to make, because the incoming one was faster.
  slot.end();
  startRinging();
  showNotice(null);
  set({ status: 'incoming', conversationId, other: from, video });
  notifyDesktop({
    title: `${from.displayName} is calling`,
    body: video ? 'Incoming video call' : 'Incoming voice call',
    target: { type: 'dm', conversationId },
  });
}

async function startCall(conversationId: string, other: PublicUser, video: boolean) {
  if (get().status !== 'idle' || !slot.isFree) return;
  if (get().elsewhere?.conversationId === conversationId) {
    await transferHere();
    return;
  }
  const talk = await startTalk();
  if (!talk) return;
  startRinging(() => void endAndNotify('CancelCall'));
  set({ status: 'outgoing', conversationId, other, video });
  const isCalling = () => !talk.isOver && get().status === 'outgoing';
  try {
    await startHub();
    if (isCalling()) await getHub().invoke('StartCall', conversationId, video);
  } catch (failure) {
    // The caller must not hear ringing while nobody is being called.
    if (isCalling()) void endAndNotify('CancelCall', { notice: getFailureText(failure) });
  }
}

async function acceptIncoming(withCamera: boolean = get().video) {
  const { status, conversationId } = get();
  if (status !== 'incoming' || !conversationId || !slot.isFree) return;
  stopRinging();
  let talk: Talk | null;
  try {
    talk = await slot.start();
  } catch (error) {
    await endAndNotify('DeclineCall', { notice: getFailureText(error) });
    return;
  }
  if (!talk) return;
  await ignoreFailure(getHub().invoke('AcceptCall', conversationId), 'joining shows if the call has ended');
  if (!talk.isOver) await enter(talk, withCamera);
}

async function transferHere() {
  const { elsewhere, status } = get();
  if (!elsewhere || status !== 'idle' || !slot.isFree) return;
  const talk = await startTalk();
  if (!talk) return;
  const { conversationId, other, video } = elsewhere;
  set({ conversationId, other, video, elsewhere: null });
  await enter(talk, false);
}

/**
 * Starts a new talk and opens its microphone. Returns null if the talk was ended while starting, or if it failed. Shows
 * the reason for a failure.
 */
async function startTalk() {
  // A notice like "They declined the call" would seem to be about the new call.
  showNotice(null);
  try {
    return await slot.start();
  } catch (error) {
    showNotice(getFailureText(error));
    return null;
  }
}

/** Joins a call that the other person has accepted, or that the user answers or takes over. */
async function enter(talk: Talk, withCamera: boolean) {
  stopRinging();
  set({ status: 'active', connecting: true });
  // Start the camera right away, so that pressing the camera button while joining turns it off.
  if (withCamera) void get().toggleCamera();
  try {
    const isIn = await slot.enter(talk);
    if (talk.isOver) return;
    if (!isIn) {
      endHere({ notice: 'That call has ended' });
      return;
    }
  } catch (error) {
    // Leave the call, or the other person would keep waiting.
    if (!talk.isOver)
      await endAndNotify('LeaveCall', {
        notice: getFailureText(error, 'Could not join the call. Please try again.'),
      });
    return;
  }
  sounds.connect();
  set({ connecting: false });
}

let stopRinging: () => void = () => undefined;
function startRinging(onEnd?: () => void) {
  stopRinging();
  const stopLoop = startRingLoop();
  const timer = onEnd && setTimeout(onEnd, RINGS_FOR_MS);
  stopRinging = () => {
    stopLoop();
    clearTimeout(timer);
  };
}

async function leave(notice?: string) {
  await endAndNotify('LeaveCall', { notice, withSound: true });
  await refreshElsewhere();
}

type EndOptions = { readonly notice?: string; readonly withSound?: boolean };

/** Ends the call on this device immediately, so that nobody can hear the user any more, then notifies the server. */
async function endAndNotify(method: 'DeclineCall' | 'CancelCall' | 'LeaveCall', options?: EndOptions) {
  const { conversationId } = get();
  endHere(options);
  if (conversationId)
    await ignoreFailure(getHub().invoke(method, conversationId), 'the call is over on this device');
}

/** Ends the call on this device. Does not notify the server. */
function endHere({ notice, withSound = false }: EndOptions = {}) {
  const wasActive = get().status === 'active';
  dropOlderAnswers();
  stopRinging();
  slot.end();
  set(NO_CALL);
  showNotice(notice ?? null);
  if (withSound && wasActive) sounds.disconnect();
}

/**
 * An offline device doesn't find out if a ringing call was answered or cancelled. If it still rings on reconnect, the server
 * announces it again.
 */
function endRinging() {
  const { status } = get();
  if (status === 'incoming' || status === 'outgoing')
    endHere({ notice: 'Call cancelled: connection interrupted' });
}

async function handleReconnected() {
  const { talk } = slot;
  const notice = endedText();
  if (!(await slot.reconnect()) && !talk?.isOver) endHere({ notice, withSound: true });
  await refreshElsewhere();
}

/** Ends the call when the user leaves the workspace. An incoming call keeps ringing on their other devices. */
function handleWorkspaceClosed() {
  const { status } = get();
  if (status === 'outgoing') void endAndNotify('CancelCall');
  else if (status === 'active') void endAndNotify('LeaveCall', { withSound: true });
  else endHere();
  set({ elsewhere: null });
}

function sendLeaveNow() {
  const { status, conversationId } = get();
  if (status === 'active' && conversationId)
    void ignoreFailure(getHub().invoke('LeaveCall', conversationId), 'the page is closing');
}

/** Used to ignore outdated responses about calls on other devices. */
const dropOlderAnswers = createLatestCheck();

async function refreshElsewhere() {
  const isLatest = dropOlderAnswers();
  try {
    const answer = await getHub().invoke('GetActiveCall');
    const [elsewhere] = validateEvent('ActiveCallChanged', [answer]) ?? [null];
    if (isLatest() && get().status === 'idle') set({ elsewhere });
  } catch {
    // This request is repeated when the hub next connects.
  }
}
