import { create, type StoreApi, type UseBoundStore } from 'zustand';
import type { PublicUser } from '#contract/people/session.ts';
import { createLatestCheck, ignoreFailure, withTimeout } from '#core/async.ts';
import { getHub, startHub, subscribeHubReconnected } from '#core/hub/chatHub.ts';
import { subscribeMissed } from '#core/hub/missed.ts';
import { subscribeHubEvents } from '#core/hub/subscribeHubEvents.ts';
import { checkConnectionIfSlow } from '#core/hub/supervision.ts';
import { validateEvent } from '#core/hub/validateEvent.ts';
import { combineStops } from '#core/listeners.ts';
import { getFailureText, isRefused, UNREACHABLE_TEXT } from '#core/requests/failure.ts';
import { startRingLoop } from '#core/sounds/ringLoop.ts';
import { sounds } from '#core/sounds/sounds.ts';
import type { Talk } from '../talk/talk.ts';
import { NOT_MUTED } from '../talk/talkState.ts';
import { type CallPhase, STATUS_BY_PHASE } from './callPhase.ts';
import type { CallActions, CallState } from './callState.ts';
import { IDLE_TALK } from './idleTalk.ts';
import { createIncomingCalls, RINGS_FOR_MS } from './incomingCalls.ts';
import { createShortNotice } from './shortNotice.ts';
import { createTalkActions } from './talkActions.ts';
import { createTalkSlot } from './talkSlot.ts';

/**
 * The call is cancelled if the server doesn't confirm it within this time. Otherwise the caller would hear ringing
 * while nobody is being called.
 */
const SERVER_TIMEOUT_MS = 10_000;

const INTERRUPTED = 'Call cancelled: connection interrupted';

const NO_CALL: Omit<CallState, 'elsewhere'> = {
  ...IDLE_TALK,
  ...NOT_MUTED,
  ...STATUS_BY_PHASE.none,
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

let phase: CallPhase = 'none';
function setPhase(next: CallPhase, change?: Partial<CallState>) {
  phase = next;
  set({ ...STATUS_BY_PHASE[next], ...change });
}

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
    join: sendJoin,
    resume: previousId => getHub().invoke('ResumeCall', get().conversationId ?? '', previousId),
  },
);

const incoming = createIncomingCalls({
  getCall: get,
  ring({ conversationId, from, video }) {
    // End a call that the user was about to make, because the incoming one was faster.
    slot.end();
    startRinging();
    showNotice(null);
    setPhase('ringing here', { conversationId, other: from, video });
  },
  endRinging: () => endHere({ notice: INTERRUPTED }),
});

function start() {
  return combineStops([
    slot.enable(handleWorkspaceClosed, sendLeaveNow),
    incoming.start(),
    subscribeHubReconnected(() => void handleReconnected()),
    // After a reconnect, `handleReconnected` refreshes `elsewhere` once the call on this device is restored.
    subscribeMissed(cause => cause !== 'return' && void refreshElsewhere()),
    subscribeCallEvents(),
  ]);
}

/** Handles what the server reports about calls, except for incoming ones. */
function subscribeCallEvents() {
  return subscribeHubEvents({
    CallAccepted({ conversationId }) {
      if (!isCurrent(conversationId, 'outgoing') || !slot.talk) return;
      if (phase === 'ringing there') void enter(slot.talk, get().video);
      else setPhase('accepted early');
    },
    CallDeclined({ conversationId }) {
      if (isCurrent(conversationId, 'outgoing')) endOutgoing(`${nameOr('They')} declined the call.`);
    },
    CallBusy({ conversationId, reason }) {
      if (isCurrent(conversationId, 'outgoing'))
        endHere({ notice: getBusyText(reason, nameOr('This person')) });
    },
    CallEnded({ conversationId }) {
      dropOlderAnswers();
      if (get().elsewhere?.conversationId === conversationId) set({ elsewhere: null });
      if (get().conversationId !== conversationId) return;
      if (phase === 'accepted early') endOutgoing(endedText());
      else if (phase !== 'calling')
        endHere({ notice: get().status === 'active' ? endedText() : undefined, withSound: true });
    },
    CallHandled({ conversationId }) {
      if (isCurrent(conversationId, 'incoming')) endHere();
      void refreshElsewhere();
    },
    CallMoved({ conversationId }) {
      if (isCurrent(conversationId, 'active') && !slot.isJoining)
        endHere({ notice: 'Call moved to your other device' });
      void refreshElsewhere();
    },
    ActiveCallChanged(elsewhere) {
      dropOlderAnswers();
      if (get().status === 'idle') set({ elsewhere });
    },
    CallParticipants({ participants }) {
      slot.handleLetIn();
      slot.talk?.peers.handleParticipants(participants);
    },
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

async function startCall(conversationId: string, other: PublicUser, video: boolean) {
  await lastLeave;
  if (get().status !== 'idle' || !slot.isFree) return;
  if (get().elsewhere?.conversationId === conversationId) {
    await transferHere();
    return;
  }
  const talk = await startTalk();
  if (!talk) return;
  startRinging(() => void endAndNotify('CancelCall'));
  setPhase('calling', { conversationId, other, video });
  try {
    await withTimeout(SERVER_TIMEOUT_MS, sendStartCall(talk, conversationId, video));
    if (talk.isOver) return;
    if (phase === 'accepted early') void enter(talk, video);
    else setPhase('ringing there');
  } catch (failure) {
    if (talk.isOver || get().status !== 'outgoing') return;
    await endAndNotify('CancelCall', { notice: getFailureText(failure, UNREACHABLE_TEXT) });
  }
}

async function sendStartCall(talk: Talk, conversationId: string, video: boolean) {
  await startHub();
  if (!talk.isOver) await checkConnectionIfSlow(getHub().invoke('StartCall', conversationId, video));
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
  if (talk) await enter(talk, withCamera);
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
  setPhase(phase === 'ringing here' ? 'answering' : 'joining');
  // Start the camera right away, so that pressing the camera button while joining turns it off.
  if (withCamera) void get().toggleCamera();
  try {
    const isIn = await slot.enter();
    if (talk.isOver) return;
    if (!isIn) {
      endHere({ notice: 'That call has ended' });
      // The other person may have cancelled on a bad connection and called again.
      incoming.ringWaiting();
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
  setPhase('talking');
}

/** Joins the call on the server, and accepts it first if the user is being called. */
async function sendJoin() {
  const conversationId = get().conversationId ?? '';
  if (phase === 'answering') {
    const isSame = slot.rememberTalk();
    await sendAnswer('AcceptCall', conversationId);
    if (!isSame()) return false;
    // A later attempt may already have joined.
    if (phase === 'answering') setPhase('joining');
  }
  return getHub().invoke('JoinCall', conversationId);
}

async function sendAnswer(method: 'AcceptCall' | 'DeclineCall', conversationId: string) {
  try {
    await getHub().invoke(method, conversationId);
  } catch (failure) {
    // A refusal means that the call has ended or was already answered. After accepting, joining shows which.
    if (!isRefused(failure)) throw failure;
  }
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

/**
 * Ends an outgoing call that the other person has declined or left. After a stalled connection, the event about
 * this may arrive together with the confirmation that the call rings, or be about the previous call. The server
 * then has to end this call, too.
 */
function endOutgoing(notice: string) {
  if (phase === 'ringing there') endHere({ notice });
  else void endAndNotify('CancelCall', { notice });
}

type EndOptions = { readonly notice?: string; readonly withSound?: boolean };

/** Until this resolves, the server may still send events about the call that the user has left. */
let lastLeave: Promise<void> = Promise.resolve();

/**
 * Ends the current call on this device immediately, so that nobody can hear the user any more, then notifies the server
 * with `method`. Pass null for a call that was lost with its connection: the server then receives that connection's id.
 */
function endAndNotify(method: 'DeclineCall' | 'CancelCall' | 'LeaveCall' | null, options?: EndOptions) {
  const { conversationId } = get();
  const isDeclined = method === 'DeclineCall' || phase === 'answering';
  endHere(options);
  if (!conversationId) return lastLeave;
  const sending =
    method &&
    Promise.all([
      isDeclined && sendAnswer('DeclineCall', conversationId),
      method === 'CancelCall' && sendCancel(conversationId),
      method === 'LeaveCall' && getHub().invoke(method, conversationId),
    ]);
  lastLeave = slot.notifyLeft(
    sending,
    // The user may be in a call on another device by then. The connection id makes sure that only the call from here ends.
    connectionId => getHub().invoke('LeaveCall', conversationId, connectionId),
    () => get().conversationId === conversationId,
  );
  return lastLeave;
}

/**
 * Cancels an outgoing call on the server. If both people were calling each other, the server may have already connected
 * them, and refuses. The other person is then waiting in the call, so leave it.
 */
async function sendCancel(conversationId: string) {
  try {
    await getHub().invoke('CancelCall', conversationId);
  } catch (failure) {
    if (!isRefused(failure)) throw failure;
    if (!isCurrent(conversationId, 'active')) await getHub().invoke('LeaveCall', conversationId);
  }
}

/** Ends the call on this device. Does not notify the server. */
function endHere({ notice, withSound = false }: EndOptions = {}) {
  const wasActive = get().status === 'active';
  dropOlderAnswers();
  stopRinging();
  slot.end();
  setPhase('none', NO_CALL);
  showNotice(notice ?? null);
  if (withSound && wasActive) sounds.disconnect();
}

async function handleReconnected() {
  // End an outgoing call, because it may have been answered while this device was offline.
  if (phase === 'ringing there') void endAndNotify(null, { notice: INTERRUPTED });
  const isSame = slot.rememberTalk();
  const notice = endedText();
  try {
    if (!(await slot.reconnect()) && isSame()) endHere({ notice, withSound: true });
  } catch (refusal) {
    if (isSame()) endHere({ notice: getFailureText(refusal, notice), withSound: true });
  }
  incoming.ringWaiting();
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
