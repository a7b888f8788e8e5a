import type { ActiveCall, CallHubMethods, callEndpoints, IncomingCallEvent } from '#contract/voice/calls.ts';
import { flag, orNull, text } from '#rules/checks.ts';
import { Refusal } from '../checks.ts';
import type { Database } from '../database.ts';
import type { Connection } from '../hub/connections.ts';
import { type Caller, type HubMethods, hubMethod } from '../hub/methods.ts';
import { getConversationFor, getOtherPersonId, getWritableConversation } from '../messages/access.ts';
import { postDirect } from '../messages/post.ts';
import type { StoredConversation } from '../messages/stored.ts';
import { getAccount, toPublicUser } from '../people/directory.ts';
import { push } from '../people/push.ts';
import type { Handlers } from '../web/handlers.ts';
import {
  findEarlierPeer,
  getPeers,
  joinPeers,
  leavePeers,
  PLACE_KEPT_MS,
  resumePeer,
  sendSound,
  sendStreamKinds,
  signalCheck,
  signalPeer,
} from './peers.ts';
import type { StoredCall } from './stored.ts';

const getCallPeers = (database: Database, { conversation }: StoredCall) =>
  getPeers(database, 'callId', conversation.id);

/**
 * True if the connection was lost so long ago that the person counts as gone. They may still be talking
 * over their direct connection.
 */
const isLongLost = ({ lostAt }: Connection) => lostAt !== null && lostAt + PLACE_KEPT_MS < Date.now();

/** True if the person was in the call and has left it. A recently lost connection doesn't count as leaving. */
const hasLeft = (database: Database, call: StoredCall, userId: string) =>
  call.joinedBy.has(userId) &&
  !getCallPeers(database, call).some(one => one.userId === userId && !isLongLost(one));

/**
 * Returns when the last person in the call lost their connection. Null while someone is connected, and
 * if nobody has joined yet.
 */
function getDesertedTime(database: Database, call: StoredCall): number | null {
  const last = Math.max(
    ...getCallPeers(database, call).map(({ lostAt }) => lostAt ?? Number.POSITIVE_INFINITY),
  );
  return Number.isFinite(last) ? last : null;
}

/**
 * True if everyone in the call lost their connection long ago. They may still be talking without the server, but
 * they no longer count as busy.
 */
function isDeserted(database: Database, call: StoredCall) {
  const peers = getCallPeers(database, call);
  return peers.length > 0 && peers.every(isLongLost);
}

/** Returns the call that makes this person busy. */
const findCurrentCall = (database: Database, userId: string) =>
  [...database.calls.values()].find(
    call =>
      call.conversation.people.includes(userId) &&
      !hasLeft(database, call, userId) &&
      !isDeserted(database, call),
  );

/**
 * How long a call lasts when both people have lost their connection to the server. They may still be talking
 * over their direct connection.
 */
const MAX_OFFLINE_CALL_MS = 600_000;

/** Returns the answered call that this person can join on another device, or return to after leaving it. */
function getActiveCall(database: Database, userId: string): ActiveCall | null {
  const call =
    findCurrentCall(database, userId) ??
    [...database.calls.values()].find(({ conversation }) => conversation.people.includes(userId));
  // A call that nobody is connected to isn't returned, so that "Start voice call" rings instead of joining it. When someone
  // returns to the call, people are notified of it again.
  if (!call?.answeredAt || getCallPeers(database, call).every(({ lostAt }) => lostAt !== null)) return null;
  const { conversation, video } = call;
  const other = toPublicUser(getAccount(database, getOtherPersonId(conversation, userId)));
  return { conversationId: conversation.id, other, video, left: hasLeft(database, call, userId) };
}

function sendActiveCall(database: Database, { people }: StoredConversation) {
  for (const userId of people)
    database.hub.sendToPeople([userId], 'ActiveCallChanged', getActiveCall(database, userId));
}

type Ending = { readonly systemType?: string; readonly endedAt?: number };

/** Removes the call, and posts in the conversation how it ended. */
function remove(
  database: Database,
  call: StoredCall,
  { systemType = 'call', endedAt = Date.now() }: Ending = {},
) {
  const { conversation, callerId, answeredAt, aloneSince } = call;
  database.calls.delete(conversation.id);
  for (const connection of getCallPeers(database, call)) connection.callId = null;
  const callDurationSeconds = answeredAt && Math.round(((aloneSince ?? endedAt) - answeredAt) / 1000);
  postDirect(database, conversation, { authorId: callerId, content: '', systemType, callDurationSeconds });
}

/** Ends the call for both people. */
function end(database: Database, call: StoredCall, ending?: Ending) {
  const { id, people } = call.conversation;
  remove(database, call, ending);
  database.hub.sendToPeople(people, 'CallEnded', { conversationId: id });
}

/** Call this when one person blocks the other. Ends their call, even if it is still ringing. */
export function endCallBetween(database: Database, userId: string, otherId: string) {
  for (const call of database.calls.values()) {
    const { people } = call.conversation;
    if (people.includes(userId) && people.includes(otherId)) end(database, call);
  }
}

/** Removes a connection from its call. The call ends unless someone in it is still connected. */
export function leaveCall(database: Database, connection: Connection) {
  const call = database.calls.get(connection.callId ?? '');
  if (!call) return;
  leavePeers(database, 'callId', connection);
  call.aloneSince ??= Date.now();
  if (getCallPeers(database, call).some(({ lostAt }) => lostAt === null))
    sendActiveCall(database, call.conversation);
  else end(database, call);
}

/**
 * Called when a connection drops. If it has started or accepted a call without joining it, the call ends, because the other
 * person must not keep waiting. In a call that it has joined, the connection keeps its place.
 */
export function handleLostCaller(database: Database, { id, userId }: Connection) {
  for (const call of database.calls.values()) {
    const isMeant = [call.callerConnectionId, call.answererConnectionId].includes(id);
    if (isMeant && !call.joinedBy.has(userId)) end(database, call);
  }
}

/** Ends calls that no one joined, or that no one returned to. */
export function endEmptyCalls(database: Database, now: number) {
  for (const call of database.calls.values()) {
    const { answeredAt } = call;
    if (answeredAt === null) continue;
    const lostAt = getDesertedTime(database, call);
    const wasNeverJoined = getCallPeers(database, call).length === 0 && answeredAt + PLACE_KEPT_MS < now;
    if (wasNeverJoined) end(database, call);
    else if (lostAt !== null && lostAt + MAX_OFFLINE_CALL_MS < now) end(database, call, { endedAt: lostAt });
  }
}

/**
 * Removes a call that everyone has lost their connection to, so that a new call rings the other person instead of waiting
 * for them. Clients aren't notified, because that would end the new call.
 */
function removeDeserted(database: Database, conversationId: string) {
  const call = database.calls.get(conversationId);
  const endedAt = call && getDesertedTime(database, call);
  if (call && endedAt) remove(database, call, { endedAt });
}

/** Joins a call that has been answered. Returns false if there is none. */
function join({ database, user, connection }: Caller, conversationId: string): boolean {
  const conversation = getConversationFor(database, user, conversationId);
  const call = database.calls.get(conversationId);
  if (!call?.answeredAt) return false;
  if (connection.callId && connection.callId !== conversationId) leaveCall(database, connection);
  for (const other of getCallPeers(database, call)) {
    if (other.userId !== user.id) continue;
    if (other !== connection) other.send('CallMoved', { conversationId });
    leavePeers(database, 'callId', other);
  }
  call.joinedBy.add(user.id);
  joinPeers(database, 'callId', connection, conversationId);
  if (getCallPeers(database, call).length > 1) call.aloneSince = null;
  sendActiveCall(database, conversation);
  return true;
}

/** Returns the call if it is still ringing and this person is part of it. */
function getRingingCall({ database, user }: Caller, conversationId: string): StoredCall {
  const call = database.calls.get(conversationId);
  if (!call || call.answeredAt || !call.conversation.people.includes(user.id)) {
    throw new Refusal(404, 'That call has ended.');
  }
  return call;
}

const toIncomingCall = (
  database: Database,
  { conversation, callerId, video }: StoredCall,
): IncomingCallEvent => ({
  conversationId: conversation.id,
  from: toPublicUser(getAccount(database, callerId)),
  video,
});

/** Sends the calls that are ringing for this user. After a reconnect, clients only keep ringing if they get this. */
export function sendRingingCalls(database: Database, { userId, send }: Connection) {
  for (const call of database.calls.values()) {
    const { conversation, callerId, answeredAt } = call;
    if (answeredAt === null && callerId !== userId && conversation.people.includes(userId))
      send('IncomingCall', toIncomingCall(database, call));
  }
}

/** Stops the ringing on the person's other devices. */
function sendCallHandled({ database, user, connection }: Caller, conversationId: string) {
  for (const { userId, id, send } of database.hub.connections) {
    if (userId === user.id && id !== connection.id) send('CallHandled', { conversationId });
  }
}

function answer(caller: Caller, call: StoredCall) {
  const conversationId = call.conversation.id;
  call.answeredAt = Date.now();
  call.aloneSince = call.answeredAt;
  call.answererConnectionId = caller.connection.id;
  sendCallHandled(caller, conversationId);
  for (const { id, send } of caller.database.hub.connections) {
    if (id === call.callerConnectionId) send('CallAccepted', { conversationId });
  }
}

export const callMethods = {
  StartCall: hubMethod([text(), flag], (caller, conversationId, video) => {
    const { database, user, connection } = caller;
    const conversation = getWritableConversation(database, user, conversationId);
    removeDeserted(database, conversationId);
    const open = database.calls.get(conversationId);
    // Both people called each other before either call reached the other person. The second call answers the first.
    if (open && !open.answeredAt && open.callerId !== user.id) {
      answer(caller, open);
      connection.send('CallAccepted', { conversationId });
      return;
    }
    const calleeId = getOtherPersonId(conversation, user.id);
    const busy = open
      ? 'conversation'
      : findCurrentCall(database, user.id)
        ? 'caller'
        : findCurrentCall(database, calleeId) && 'callee';
    if (busy) {
      connection.send('CallBusy', { conversationId, reason: busy });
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
    database.hub.sendToPeople([calleeId], 'IncomingCall', toIncomingCall(database, call));
    push(database, getAccount(database, calleeId), {
      title: `${user.profile.displayName} is calling`,
      body: video ? 'Incoming video call' : 'Incoming voice call',
      urgent: true,
      data: { type: 'dm', conversationId },
    });
  }),

  AcceptCall: hubMethod([text()], (caller, conversationId) => {
    const call = getRingingCall(caller, conversationId);
    if (call.callerId === caller.user.id) throw new Refusal(400, "That's your own call.");
    answer(caller, call);
  }),

  DeclineCall: hubMethod([text()], (caller, conversationId) => {
    const call = getRingingCall(caller, conversationId);
    sendCallHandled(caller, conversationId);
    caller.database.hub.sendToPeople([call.callerId], 'CallDeclined', { conversationId });
    end(caller.database, call, { systemType: 'call-declined' });
  }),

  CancelCall: hubMethod([text()], (caller, conversationId) => {
    const { database, user } = caller;
    const call = database.calls.get(conversationId);
    // The other person may have answered at the same moment. End the call anyway, so that they don't wait for
    // someone who isn't coming.
    if (call?.conversation.people.includes(user.id) && !call.joinedBy.has(user.id)) call.answeredAt = null;
    end(database, getRingingCall(caller, conversationId));
  }),

  JoinCall: hubMethod([text()], (caller, conversationId) => join(caller, conversationId)),

  ResumeCall: hubMethod([text(), text()], (caller, conversationId, previousId) => {
    const { database, user, connection } = caller;
    const conversation = getConversationFor(database, user, conversationId);
    const place = findEarlierPeer(database, 'callId', connection, conversationId, previousId);
    if (place) {
      resumePeer(database, 'callId', connection, place);
      sendActiveCall(database, conversation);
      return true;
    }
    // The person continued the call on another device while this client was offline.
    const isElsewhere = getPeers(database, 'callId', conversationId).some(
      ({ userId, lostAt }) => userId === user.id && lostAt === null,
    );
    if (isElsewhere) connection.send('CallMoved', { conversationId });
    return !isElsewhere && join(caller, conversationId);
  }),

  LeaveCall: hubMethod([text()], ({ database, user, connection }, conversationId) => {
    if (connection.callId === conversationId) {
      leaveCall(database, connection);
      return;
    }
    const call = database.calls.get(conversationId);
    // If the caller or callee can't join, the other person must not keep waiting.
    if (call?.answeredAt && call.conversation.people.includes(user.id) && !call.joinedBy.has(user.id))
      end(database, call);
  }),

  CallSignal: hubMethod([text(), signalCheck], (caller, connectionId, payload) =>
    signalPeer(caller, 'callId', connectionId, payload),
  ),

  CallState: hubMethod(
    [text(), flag, flag, flag],
    ({ database, connection }, conversationId, muted, deafened, speaking) => {
      if (connection.callId === conversationId)
        sendSound(database, 'callId', connection, { muted, deafened, speaking });
    },
  ),

  CallVideoKinds: hubMethod(
    [text(), orNull(text()), orNull(text())],
    ({ database, connection }, conversationId, cameraStreamId, screenStreamId) => {
      if (connection.callId === conversationId)
        sendStreamKinds(database, 'callId', connection, { cameraStreamId, screenStreamId });
    },
  ),

  GetActiveCall: hubMethod([], ({ database, user }) => getActiveCall(database, user.id)),
} satisfies HubMethods<CallHubMethods>;

export const callHandlers = {
  /** On one machine, clients find each other without ICE servers. */
  ice: () => ({ iceServers: [] }),
} satisfies Handlers<typeof callEndpoints>;
