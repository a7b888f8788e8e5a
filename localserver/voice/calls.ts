import type { ActiveCall, CallHubMethods, callEndpoints, IncomingCallEvent } from '#contract/voice/calls.ts';
import { flag, optional, orNull, text } from '#rules/checks.ts';
import { Refusal } from '../checks.ts';
import type { Database } from '../database.ts';
import type { Connection } from '../hub/connections.ts';
import { type Caller, type HubMethods, hubMethod } from '../hub/methods.ts';
import { conversationFor, conversationToWriteIn, otherThan } from '../messages/access.ts';
import { postDirect } from '../messages/post.ts';
import type { StoredConversation } from '../messages/stored.ts';
import { accountById, publicUser } from '../people/directory.ts';
import { push } from '../people/push.ts';
import type { Handlers } from '../web/handlers.ts';
import {
  earlierPlace,
  joinPeers,
  leavePeers,
  PLACE_KEPT_MS,
  peersIn,
  resumePeer,
  signalCheck,
  signalPeer,
  tellSound,
  tellVideo,
} from './peers.ts';
import type { StoredCall } from './stored.ts';

const peersOf = (database: Database, { conversation }: StoredCall) =>
  peersIn(database, 'callId', conversation.id);

/** Whether they have been lost for so long that they count as gone, though their link may go on without the server. */
const isLongLost = ({ lostAt }: Connection) => lostAt !== null && lostAt + PLACE_KEPT_MS < Date.now();

/** Whether the person was in the call and is in it no more, neither here nor on a connection that was just lost. */
const hasLeft = (database: Database, call: StoredCall, userId: string) =>
  call.joinedBy.has(userId) &&
  !peersOf(database, call).some(one => one.userId === userId && !isLongLost(one));

/** When the last of those who were in the call was lost. Null while somebody is there, or nobody has come yet. */
function desertedAt(database: Database, call: StoredCall): number | null {
  const last = Math.max(...peersOf(database, call).map(({ lostAt }) => lostAt ?? Number.POSITIVE_INFINITY));
  return Number.isFinite(last) ? last : null;
}

/** Whether everybody who was in the call has been lost for long: it may go on without the server, and keeps nobody busy. */
function isDeserted(database: Database, call: StoredCall) {
  const peers = peersOf(database, call);
  return peers.length > 0 && peers.every(isLongLost);
}

/** The call that keeps this person busy. */
const callOf = (database: Database, userId: string) =>
  [...database.calls.values()].find(
    call =>
      call.conversation.people.includes(userId) &&
      !hasLeft(database, call, userId) &&
      !isDeserted(database, call),
  );

/** Two people whose own link goes on need no server to talk, and it may be away from them both for so long. */
const TALK_ON_MS = 600_000;

/** The call that a person could go on with on this device. */
function activeCall(database: Database, userId: string): ActiveCall | null {
  const call =
    callOf(database, userId) ??
    [...database.calls.values()].find(({ conversation }) => conversation.people.includes(userId));
  // Nobody is there who could be met: "Start voice call" is to ring. Those who come back are told.
  if (!call?.answeredAt || peersOf(database, call).every(({ lostAt }) => lostAt !== null)) return null;
  const { conversation, video } = call;
  const other = publicUser(accountById(database, otherThan(conversation, userId)));
  return { conversationId: conversation.id, other, video, left: hasLeft(database, call, userId) };
}

function tellActiveCall(database: Database, { people }: StoredConversation) {
  for (const userId of people)
    database.hub.tellPeople([userId], 'ActiveCallChanged', activeCall(database, userId));
}

/** Ends the call for both, and notes in the conversation what became of it. */
function end(database: Database, call: StoredCall, { systemType = 'call', endedAt = Date.now() } = {}) {
  const { conversation, callerId, answeredAt, aloneSince } = call;
  database.calls.delete(conversation.id);
  for (const connection of peersOf(database, call)) connection.callId = null;
  database.hub.tellPeople(conversation.people, 'CallEnded', { conversationId: conversation.id });
  const callDurationSeconds = answeredAt && Math.round(((aloneSince ?? endedAt) - answeredAt) / 1000);
  postDirect(database, conversation, { authorId: callerId, content: '', systemType, callDurationSeconds });
}

/** Nobody goes on talking to whom they have just blocked, nor does the phone go on ringing. */
export function endCallBetween(database: Database, userId: string, otherId: string) {
  for (const call of database.calls.values()) {
    const { people } = call.conversation;
    if (people.includes(userId) && people.includes(otherId)) end(database, call);
  }
}

/** Takes a connection out of its call, which ends when nobody is left to hear it. */
export function leaveCall(database: Database, connection: Connection) {
  const call = database.calls.get(connection.callId ?? '');
  if (!call) return;
  leavePeers(database, 'callId', connection);
  call.aloneSince ??= Date.now();
  if (peersOf(database, call).some(({ lostAt }) => lostAt === null))
    tellActiveCall(database, call.conversation);
  else end(database, call);
}

/** A connection broke. It keeps its place in a call, but a call that still rings ends. */
export function loseFromCall(database: Database, { id }: Connection) {
  const waiting = [...database.calls.values()].find(one => one.callerConnectionId === id && !one.answeredAt);
  if (waiting) end(database, waiting);
}

/** Ends calls that nobody came to, or came back to. */
export function endEmptyCalls(database: Database, now: number) {
  for (const call of database.calls.values()) {
    const { answeredAt } = call;
    if (answeredAt === null) continue;
    const lostAt = desertedAt(database, call);
    const hasNobodyCome = peersOf(database, call).length === 0 && answeredAt + PLACE_KEPT_MS < now;
    if (hasNobodyCome) end(database, call);
    else if (lostAt !== null && lostAt + TALK_ON_MS < now) end(database, call, { endedAt: lostAt });
  }
}

/** A new call does not wait for a place that is kept for a client that died: the other's phone rings. */
function endDeserted(database: Database, conversationId: string) {
  const call = database.calls.get(conversationId);
  const endedAt = call && desertedAt(database, call);
  if (call && endedAt) end(database, call, { endedAt });
}

/** False when there is no such call any more. */
function join({ database, user, connection }: Caller, conversationId: string, previousId?: string): boolean {
  const conversation = conversationFor(database, user, conversationId);
  const call = database.calls.get(conversationId);
  if (!call?.answeredAt) return false;
  if (connection.callId && connection.callId !== conversationId) leaveCall(database, connection);
  for (const other of peersOf(database, call)) {
    if (other.userId !== user.id) continue;
    if (other !== connection) other.tell('CallMoved', { conversationId });
    leavePeers(database, 'callId', other);
  }
  call.joinedBy.add(user.id);
  joinPeers(database, 'callId', connection, { id: conversationId, previousId });
  if (peersOf(database, call).length > 1) call.aloneSince = null;
  tellActiveCall(database, conversation);
  return true;
}

/** A call that still rings for this person. */
function ringing({ database, user }: Caller, conversationId: string): StoredCall {
  const call = database.calls.get(conversationId);
  if (!call || call.answeredAt || !call.conversation.people.includes(user.id)) {
    throw new Refusal(404, 'That call has ended.');
  }
  return call;
}

const ringOf = (database: Database, { conversation, callerId, video }: StoredCall): IncomingCallEvent => ({
  conversationId: conversation.id,
  from: publicUser(accountById(database, callerId)),
  video,
});

/** A client that was away for a moment goes on ringing only if it hears so again. */
export function tellRinging(database: Database, { userId, tell }: Connection) {
  for (const call of database.calls.values()) {
    const { conversation, callerId, answeredAt } = call;
    if (answeredAt === null && callerId !== userId && conversation.people.includes(userId))
      tell('IncomingCall', ringOf(database, call));
  }
}

/** Stops the ringing on the person's other devices. */
function tellHandled({ database, user, connection }: Caller, conversationId: string) {
  for (const { userId, id, tell } of database.hub.connections) {
    if (userId === user.id && id !== connection.id) tell('CallHandled', { conversationId });
  }
}

function answer(caller: Caller, call: StoredCall) {
  const conversationId = call.conversation.id;
  call.answeredAt = Date.now();
  call.aloneSince = call.answeredAt;
  call.answererConnectionId = caller.connection.id;
  tellHandled(caller, conversationId);
  for (const { id, tell } of caller.database.hub.connections) {
    if (id === call.callerConnectionId) tell('CallAccepted', { conversationId });
  }
}

export const callMethods = {
  StartCall: hubMethod([text(), flag], (caller, conversationId, video) => {
    const { database, user, connection } = caller;
    const conversation = conversationToWriteIn(database, user, conversationId);
    endDeserted(database, conversationId);
    const open = database.calls.get(conversationId);
    // Both call each other at once, and neither hears the other's ring: the second call answers the first.
    if (open && !open.answeredAt && open.callerId !== user.id) {
      answer(caller, open);
      connection.tell('CallAccepted', { conversationId });
      return;
    }
    const calleeId = otherThan(conversation, user.id);
    const busy = open
      ? 'conversation'
      : callOf(database, user.id)
        ? 'caller'
        : callOf(database, calleeId) && 'callee';
    if (busy) {
      connection.tell('CallBusy', { conversationId, reason: busy });
      const notice = { authorId: user.id, content: '', systemType: 'call-busy' };
      if (busy === 'callee') postDirect(database, conversation, notice);
      return;
    }
    const call: StoredCall = {
      conversation,
      callerId: user.id,
      callerConnectionId: connection.id,
      answererConnectionId: null,
      video,
      answeredAt: null,
      aloneSince: null,
      joinedBy: new Set(),
    };
    database.calls.set(conversationId, call);
    database.hub.tellPeople([calleeId], 'IncomingCall', ringOf(database, call));
    push(database, accountById(database, calleeId), {
      title: `${user.profile.displayName} is calling`,
      body: video ? 'Incoming video call' : 'Incoming voice call',
      urgent: true,
      data: { type: 'dm', conversationId },
    });
  }),

  AcceptCall: hubMethod([text()], (caller, conversationId) => {
    const call = ringing(caller, conversationId);
    if (call.callerId === caller.user.id) throw new Refusal(400, "That's your own call.");
    answer(caller, call);
  }),

  DeclineCall: hubMethod([text()], (caller, conversationId) => {
    const call = ringing(caller, conversationId);
    tellHandled(caller, conversationId);
    caller.database.hub.tellPeople([call.callerId], 'CallDeclined', { conversationId });
    end(caller.database, call, { systemType: 'call-declined' });
  }),

  CancelCall: hubMethod([text()], (caller, conversationId) => {
    const { database, user } = caller;
    const call = database.calls.get(conversationId);
    // Answered in the same instant: the one who accepted must not wait for somebody who never comes.
    if (call?.callerId === user.id && !call.joinedBy.has(user.id)) call.answeredAt = null;
    end(database, ringing(caller, conversationId));
  }),

  JoinCall: hubMethod([text()], (caller, conversationId) => join(caller, conversationId)),

  ResumeCall: hubMethod([text(), text()], (caller, conversationId, previousId) => {
    const { database, user, connection } = caller;
    const conversation = conversationFor(database, user, conversationId);
    const place = earlierPlace(database, 'callId', connection, conversationId, previousId);
    if (place) {
      resumePeer(database, 'callId', connection, place);
      tellActiveCall(database, conversation);
      return true;
    }
    // The person went on with the call elsewhere while this client was away.
    const isElsewhere = peersIn(database, 'callId', conversationId).some(({ userId }) => userId === user.id);
    if (isElsewhere) connection.tell('CallMoved', { conversationId });
    return !isElsewhere && join(caller, conversationId, previousId);
  }),

  LeaveCall: hubMethod([text(), optional(text())], (caller, conversationId, lostId) => {
    const { database, user, connection } = caller;
    const place = earlierPlace(database, 'callId', connection, conversationId, lostId ?? connection.id);
    if (place) {
      leaveCall(database, place);
      return;
    }
    const call = database.calls.get(conversationId);
    if (!call?.conversation.people.includes(user.id) || call.joinedBy.has(user.id)) return;
    // A caller or callee who cannot come must not leave the other waiting.
    const isMeant =
      lostId === undefined
        ? call.answeredAt !== null
        : [call.callerConnectionId, call.answererConnectionId].includes(lostId);
    if (isMeant) end(database, call);
  }),

  CallSignal: hubMethod([text(), signalCheck], (caller, connectionId, payload) =>
    signalPeer(caller, 'callId', connectionId, payload),
  ),

  CallState: hubMethod(
    [text(), flag, flag, flag],
    ({ database, connection }, conversationId, muted, deafened, speaking) => {
      if (connection.callId === conversationId)
        tellSound(database, 'callId', connection, { muted, deafened, speaking });
    },
  ),

  CallVideoKinds: hubMethod(
    [text(), orNull(text()), orNull(text())],
    ({ database, connection }, conversationId, cameraStreamId, screenStreamId) => {
      if (connection.callId === conversationId)
        tellVideo(database, 'callId', connection, { cameraStreamId, screenStreamId });
    },
  ),

  GetActiveCall: hubMethod([], ({ database, user }) => activeCall(database, user.id)),
} satisfies HubMethods<CallHubMethods>;

export const callHandlers = {
  /** On one machine the clients find each other without help. */
  ice: () => ({ iceServers: [] }),
} satisfies Handlers<typeof callEndpoints>;
