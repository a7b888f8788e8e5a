/*
 * Runs calls between the two people of a direct conversation, from ringing to the note left in the
 * conversation. A call sits in house.calls under its conversation id, and each connection that
 * takes part holds the same id in callId, so the two must change together. StartCall stores a
 * ringing call, AcceptCall sets answeredAt, and only then can join put connections into it. A call
 * that is over goes through end, which cleans up both places. Media data is not handled here:
 * CallSignal only passes payloads between connections.
 */
import type { ActiveCall, CallHubMethods, callEndpoints } from '#contract/talk/calls.ts';
import { flag, orNull, Refusal, text } from '../checks.ts';
import type { House, StoredCall, StoredConversation } from '../house.ts';
import type { Connection } from '../hub/connections.ts';
import { type Caller, type HubMethods, hubMethod } from '../hub/methods.ts';
import { accountById, publicUser } from '../people/directory.ts';
import { push } from '../people/push.ts';
import type { Handlers } from '../web/handlers.ts';
import { conversationFor, conversationToWriteIn, otherThan } from './access.ts';
import { postDirect } from './post.ts';
import { signalCheck } from './voice.ts';

/**
 * How long an answered call is kept while no connection is in it.
 */
const COMES_BACK_MS = 20_000;

/**
 * Builds a new array, so callers can clear callId on the connections while they go through it.
 */
const inCall = ({ hub }: House, conversationId: string) =>
  [...hub.connections].filter(({ callId }) => callId === conversationId);

/**
 * Finds ringing calls as well as answered ones, whichever side the person is on. StartCall relies
 * on this to see who is busy.
 */
const callOf = ({ calls }: House, userId: string) =>
  [...calls.values()].find(({ conversation }) => conversation.people.includes(userId));

/** The call that a person could go on with on this device. */
function activeCall(house: House, userId: string): ActiveCall | null {
  const call = callOf(house, userId);
  // A ringing call gives null too, as nobody can join it yet.
  if (!call?.answeredAt) return null;
  const { conversation, video } = call;
  const other = publicUser(accountById(house, otherThan(conversation, userId)));
  // True when none of the person's connections is in the call, so it is still running but they
  // would have to join again.
  const left = !inCall(house, conversation.id).some(one => one.userId === userId);
  return { conversationId: conversation.id, other, video, left };
}

function tellActiveCall(house: House, { people }: StoredConversation) {
  // Each person gets their own message, because other and left differ between the two.
  for (const userId of people) house.hub.tellPeople([userId], 'ActiveCallChanged', activeCall(house, userId));
}

/** Ends the call for both, and notes in the conversation what became of it. */
function end(house: House, { conversation, callerId, answeredAt }: StoredCall, systemType = 'call') {
  // Once the entry is gone, both people can start or get another call.
  house.calls.delete(conversation.id);
  for (const connection of inCall(house, conversation.id)) connection.callId = null;
  house.hub.tellPeople(conversation.people, 'CallEnded', { conversationId: conversation.id });
  // Stays null for a call that nobody answered. Otherwise it counts from accepting, not from
  // joining: ended 95,400 ms after answeredAt, it gives 95.
  const callDurationSeconds = answeredAt && Math.round((Date.now() - answeredAt) / 1000);
  postDirect(house, conversation, { authorId: callerId, content: '', systemType, callDurationSeconds });
}

/** Takes a connection out of its call. */
export function leaveCall(house: House, connection: Connection, dropped = false) {
  // A caller whose call still rings has no callId, so this finds nothing for them. That is why the
  // next search goes by callerConnectionId.
  const call = house.calls.get(connection.callId ?? '');
  // Whoever is still calling and loses the connection calls no more.
  const waiting = [...house.calls.values()].find(one => one.callerConnectionId === connection.id);
  // Only a lost connection stops the ringing here. An answered call is left to the steps below,
  // which give people time to come back.
  if (dropped && waiting && !waiting.answeredAt) end(house, waiting);
  if (!call) return;

  // Must come before inCall, or the leaving connection would count among the others and the call
  // would never look empty.
  connection.callId = null;
  const others = inCall(house, call.conversation.id);
  const left = { connectionId: connection.id, userId: connection.userId, dropped };
  for (const { tell } of others) tell('CallPeerLeft', left);
  // The call goes on with whoever remains. The last one to leave on purpose ends it at once, while
  // the last one to be lost only starts the wait that endEmptyCalls checks.
  if (others.length > 0) tellActiveCall(house, call.conversation);
  else if (dropped) call.emptySince = Date.now();
  else end(house, call);
}

/** Ends calls that everybody was lost from and nobody came back to. */
export function endEmptyCalls(house: House, now: number) {
  for (const call of house.calls.values()) {
    // Ringing calls have no emptySince and are passed over. With emptySince at 1,000,000, a check
    // at 1,020,000 still keeps the call and one at 1,020,001 ends it. Deleting from a Map during
    // this loop is allowed.
    if (call.emptySince && call.emptySince + COMES_BACK_MS < now) end(house, call);
  }
}

/** False when there is no such call any more. */
function join({ house, user, connection }: Caller, conversationId: string, resumes?: string): boolean {
  const { id: connectionId } = connection;
  const conversation = conversationFor(house, user, conversationId);
  // The earlier connection id comes from the client, so it is checked before anything changes.
  if (resumes) house.hub.checkResumes(connection, resumes);
  const call = house.calls.get(conversationId);
  if (!call?.answeredAt) return false;
  for (const other of inCall(house, conversationId)) {
    // A person takes part with one connection at a time, so their other devices are moved out.
    // Joining again on the same connection does not throw it out.
    if (other.userId !== user.id || other === connection) continue;
    other.tell('CallMoved', { conversationId });
    // Counts as dropped on purpose. If the old device was alone in the call, a normal leave would
    // end the call that is being joined.
    leaveCall(house, other, true);
  }
  // Clears the wait, which AcceptCall, a lost connection or the move just above may have started.
  // Otherwise endEmptyCalls would end a call with people in it.
  call.emptySince = null;
  connection.callId = conversationId;

  // Needs the callId set just before, since othersInCall looks up the call through it.
  const others = othersInCall(house, connection);
  const participants = others.map(({ userId, id }) => ({ userId, connectionId: id }));
  // A resuming client gets no list of participants. The others get the earlier connection id along
  // with the new one, so they can match the two.
  if (!resumes) connection.tell('CallParticipants', { participants });
  for (const { tell } of others) tell('CallPeerJoined', { userId: user.id, connectionId, resumes });
  tellActiveCall(house, conversation);
  return true;
}

/** A call that still rings for this person. */
function ringing({ house, user }: Caller, conversationId: string): StoredCall {
  // An ended call, an answered one and somebody else's all get the same answer.
  const call = house.calls.get(conversationId);
  if (!call || call.answeredAt || !call.conversation.people.includes(user.id)) {
    throw new Refusal(404, 'That call has ended.');
  }
  return call;
}

/** Stops the ringing on the person's other devices. */
function tellHandled({ house, user, connection }: Caller, conversationId: string) {
  for (const { userId, id, tell } of house.hub.connections) {
    // The device that accepted or declined knows already and is left out.
    if (userId === user.id && id !== connection.id) tell('CallHandled', { conversationId });
  }
}

function othersInCall(house: House, connection: Connection): Connection[] {
  // Without the check, a null callId would match the connections that are in no call at all.
  return connection.callId ? inCall(house, connection.callId).filter(one => one !== connection) : [];
}

export const callMethods = {
  StartCall: hubMethod([text(), flag], ({ house, user, connection }, conversationId, video) => {
    // Refuses the call if either of the two blocked the other.
    const conversation = conversationToWriteIn(house, user, conversationId);
    const calleeId = otherThan(conversation, user.id);
    // The order matters: a call in this very conversation would also make both people look busy,
    // so it is checked first. If B is in a call with C and A calls B, the reason is 'callee', and
    // only then is a notice left in the conversation.
    const busy = house.calls.has(conversationId)
      ? 'conversation'
      : callOf(house, user.id)
        ? 'caller'
        : callOf(house, calleeId) && 'callee';
    if (busy) {
      connection.tell('CallBusy', { conversationId, reason: busy });
      const notice = { authorId: user.id, content: '', systemType: 'call-busy' };
      if (busy === 'callee') postDirect(house, conversation, notice);
      return;
    }
    const [callerId, callerConnectionId] = [user.id, connection.id];
    // The connection is kept so that AcceptCall can answer the device that called, and leaveCall
    // can stop the ringing if that device is lost.
    const call = { conversation, callerId, callerConnectionId, video, answeredAt: null, emptySince: null };
    house.calls.set(conversationId, call);
    house.hub.tellPeople([calleeId], 'IncomingCall', { conversationId, from: publicUser(user), video });
    push(house, accountById(house, calleeId), {
      title: `${user.profile.displayName} is calling`,
      body: video ? 'Incoming video call' : 'Incoming voice call',
      urgent: true,
      data: { type: 'dm', conversationId },
    });
  }),

  AcceptCall: hubMethod([text()], (caller, conversationId) => {
    const call = ringing(caller, conversationId);
    if (call.callerId === caller.user.id) throw new Refusal(400, 'That is your own call.');
    // From now on ringing refuses this call, so a second device that accepts gets a 404. If nobody
    // joins before COMES_BACK_MS has passed, endEmptyCalls can end it.
    call.answeredAt = Date.now();
    // Both join now. Until one of them has, nobody is in the call.
    call.emptySince = Date.now();
    tellHandled(caller, conversationId);
    // Only the device that started the call is told, not the caller's other devices.
    for (const { id, tell } of caller.house.hub.connections) {
      if (id === call.callerConnectionId) tell('CallAccepted', { conversationId });
    }
  }),

  DeclineCall: hubMethod([text()], (caller, conversationId) => {
    const call = ringing(caller, conversationId);
    tellHandled(caller, conversationId);
    caller.house.hub.tellPeople([call.callerId], 'CallDeclined', { conversationId });
    end(caller.house, call, 'call-declined');
  }),

  CancelCall: hubMethod([text()], (caller, conversationId) =>
    end(caller.house, ringing(caller, conversationId)),
  ),

  JoinCall: hubMethod([text()], (caller, conversationId) => join(caller, conversationId)),

  ResumeCall: hubMethod([text(), text()], (caller, conversationId, previousConnectionId) =>
    join(caller, conversationId, previousConnectionId),
  ),

  LeaveCall: hubMethod([text()], ({ house, connection }, conversationId) => {
    if (connection.callId === conversationId) leaveCall(house, connection);
  }),

  CallSignal: hubMethod([text(), signalCheck], ({ house, user, connection }, connectionId, payload) => {
    // The target must be in the same call as the sender. For any other connection id the signal is
    // dropped without an error.
    const peer = othersInCall(house, connection).find(({ id }) => id === connectionId);
    peer?.tell('CallSignal', { fromConnectionId: connection.id, fromUserId: user.id, payload });
  }),

  CallState: hubMethod([text(), flag, flag, flag], (caller, _conversationId, muted, deafened, speaking) => {
    // The given conversation id is not used. The state goes to the call that the connection is
    // really in.
    const { house, user, connection } = caller;
    const state = { userId: user.id, connectionId: connection.id, muted, deafened, speaking };
    for (const { tell } of othersInCall(house, connection)) tell('CallStateChanged', state);
  }),

  CallVideoKinds: hubMethod(
    [text(), orNull(text()), orNull(text())],
    ({ house, user, connection }, _conversationId, cameraStreamId, screenStreamId) => {
      const kinds = { userId: user.id, cameraStreamId, screenStreamId };
      for (const { tell } of othersInCall(house, connection)) tell('CallVideoKindsChanged', kinds);
    },
  ),

  GetActiveCall: hubMethod([], ({ house, user }) => activeCall(house, user.id)),
} satisfies HubMethods<CallHubMethods>;

export const callHandlers = {
  /** On one machine the clients find each other without help. */
  ice: () => ({ iceServers: [] }),
} satisfies Handlers<typeof callEndpoints>;
