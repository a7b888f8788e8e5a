/*
 * Builds the store that holds channel messages, unread counts and presence, together with the
 * actions that change them. Hub events come in through the `hear` functions, which read and write
 * the state through `parts`; actions go out as hub invocations or API requests. `init` registers
 * the handlers, starts the hub and then fetches what the live events don't bring. After a
 * reconnection, channels are joined again before `resync` catches up. Unread marks, histories and
 * joined channels live beside the state, shared by the actions and the event handlers.
 */
import { HubConnectionState } from '@microsoft/signalr';
import { create } from 'zustand';
import { ignoreFailure, once } from '../async.ts';
import { getHub, startHub, subscribeHubReconnected } from '../hub/chatHub.ts';
import { superviseHub } from '../hub/supervision.ts';
import { syncMutedChannels } from '../preferences/mutedSync.ts';
import { api } from '../requests/api.ts';
import { useAuth } from '../session/auth.ts';
import type { ChatData, ChatParts, ChatState } from './chatState.ts';
import { messageHistories } from './histories.ts';
import { hearChanges } from './hubEvents/changes.ts';
import { hearChannelMessages } from './hubEvents/channelMessages.ts';
import { hearPresence } from './hubEvents/presence.ts';
import { joinedChannels } from './joinedChannels.ts';
import { trimInactiveLists } from './messageLists.ts';
import { quietly } from './quietly.ts';
import { useServers } from './servers.ts';
import { useSocial } from './social.ts';
import { unreadMarks, withUnread } from './unreadMarks.ts';
import { voice } from './voiceLink.ts';

/**
 * The records start empty, and a missing channel is read as nothing: no messages and 0 unread.
 */
const NOTHING_YET: ChatData = {
  connected: false,
  ready: false,
  directoryVersion: 0,
  channelsVersion: 0,
  membersVersion: 0,
  messages: {},
  historyComplete: {},
  typing: {},
  pinned: {},
  online: [],
  away: [],
  dnd: [],
  phone: [],
  denUsers: [],
  activities: {},
  spotifyActivities: {},
  unread: {},
  channelServer: {},
  activeChannelId: null,
  jumpTarget: null,
  sendNotice: null,
};

/** The live state of server channels and of everybody's presence. */
export const useChat = create<ChatState>()((set, get) => {
  // Looks up the newest message held at the moment of the call, and sends 0 if the channel has
  // none here.
  const marks = unreadMarks(channelId =>
    api.markChannelRead(channelId, get().messages[channelId]?.at(-1)?.id ?? 0),
  );
  /** The last channel that was active. It stays whole while the user looks away. */
  let openChannelId: string | null = null;

  // The histories work directly on the lists in the store, so they see messages that arrived live
  // and lists that `setActiveChannel` has trimmed.
  const histories = messageHistories({
    read: () => ({ lists: get().messages, complete: get().historyComplete }),
    write: ({ lists, complete }) => set({ messages: lists, historyComplete: complete }),
    request: api.history,
  });

  const joined = joinedChannels(async channelId => {
    // What was said between the loading of the history and the joining has reached nobody here.
    if (histories.wasRequested(channelId)) await histories.refresh(channelId);
  });

  const parts: ChatParts = {
    get,
    set,
    histories,
    isJoined: joined.has,
    // Compares with the last opened channel, not with `activeChannelId`, so this stays true after
    // `setActiveChannel(null)`.
    isOpen: channelId => channelId === openChannelId,
    // The first message in a channel without a count makes it 1. The arrival is also noted in
    // `marks`, which `seedUnread` later uses to correct the server's counts.
    countUnread(channelId) {
      marks.arrived(channelId);
      const { unread } = get();
      set({ unread: withUnread(unread, channelId, (unread[channelId] ?? 0) + 1) });
    },
  };

  // Messages and unread counts stay in place, so the user can go on reading while the hub is away.
  const connectionLost = () => {
    set({ connected: false, denUsers: [] });
    joined.connectionLost();
    histories.connectionLost();
  };

  // Limited to one run because `init` may be called again, and handlers registered twice would
  // count each new message twice.
  const wire = once(() => {
    const hub = getHub();
    hearChannelMessages(hub, parts);
    hearPresence(hub, parts);
    hearChanges(hub, parts);
    hub.onreconnecting(connectionLost);
    hub.onclose(connectionLost);
    // Also after a first start that failed: then this is what `init` could not finish.
    subscribeHubReconnected(async () => {
      set({ connected: true, ready: true });
      // Joining comes before the reload: a message sent after the histories were fetched then
      // still arrives live, instead of falling into a gap.
      await joined.joinAgain();
      await get().resync();
    });
    superviseHub({ setConnected: connected => set({ connected }), resync: () => get().resync() });
  });

  return {
    ...NOTHING_YET,

    async init() {
      // The handlers must be in place before the connection starts, or the first events could be
      // missed. If the start fails, `init` rejects here and `ready` stays false until the hub is
      // back.
      wire();
      await startHub();
      set({ connected: true, ready: true });
      void get().seedUnread();
      void syncMutedChannels();
      voice().refreshElsewhere();
      // A conversation may have been opened before its messages came live.
      void useSocial.getState().resyncDms();
    },

    send: (channelId, content, attachment = null, replyToId = null) =>
      getHub().invoke('SendMessage', channelId, content, attachment, replyToId),
    forward: (...message) => getHub().invoke('ForwardToChannel', ...message),
    edit: (messageId, content) => getHub().invoke('EditMessage', messageId, content),
    remove: (channelId, messageId) => getHub().invoke('DeleteMessage', channelId, messageId),
    addReaction: (messageId, emoji) => getHub().invoke('AddReaction', messageId, emoji),
    removeReaction: (messageId, emoji) => getHub().invoke('RemoveReaction', messageId, emoji),
    createPoll: (...poll) => getHub().invoke('CreatePoll', ...poll),

    pin: (messageId, pinned) => quietly(getHub().invoke('PinMessage', messageId, pinned)),
    votePoll: (pollId, optionId) => quietly(getHub().invoke('VotePoll', pollId, optionId)),
    addPollOption: (pollId, text) => quietly(getHub().invoke('AddPollOption', pollId, text)),
    editPoll: (...poll) => quietly(getHub().invoke('EditPoll', ...poll)),
    endPoll: pollId => quietly(getHub().invoke('EndPoll', pollId)),
    notifyTyping: channelId => quietly(getHub().invoke('Typing', channelId)),
    // The local status changes only after the hub has accepted the new one, so a failed call
    // leaves the old status showing.
    setStatus: status =>
      quietly(
        getHub()
          .invoke('SetStatus', status)
          .then(() => useAuth.getState().setStatusLocal(status)),
      ),

    join: channelId => ignoreFailure(joined.join(channelId), 'it is joined again when the hub is back'),
    leave: channelId => ignoreFailure(joined.leave(channelId), 'a new connection starts without it'),

    async loadHistory(channelId) {
      try {
        if (!(await histories.loadNewest(channelId))) return;
      } catch {
        // The next call tries again.
        return;
      }
      // The user may have gone to another channel while the history was loading, and this one must
      // not be marked as read then.
      if (get().activeChannelId === channelId) await get().markRead(channelId);
    },
    loadOlder: histories.loadOlder,
    // Reads `pinned` when the answer arrives, not when the request starts, so pins loaded for
    // other channels in the meantime are kept.
    loadPins: channelId =>
      ignoreFailure(
        api.channelPins(channelId).then(pins => set({ pinned: { ...get().pinned, [channelId]: pins } })),
        'the pins shown stay the last ones known',
      ),

    setActiveChannel(channelId) {
      // Leaves `openChannelId` as it is, so `resync` still passes the channel that the user was
      // last in to `refreshAll`.
      if (channelId === null) {
        set({ activeChannelId: null });
        return;
      }
      openChannelId = channelId;
      const { messages, historyComplete, unread } = get();
      const trimmed = trimInactiveLists({ lists: messages, complete: historyComplete }, channelId);
      // One update for all three, so no subscriber sees the new channel active with its old unread
      // count. If there was nothing to trim, the spread adds nothing and the lists stay the same
      // objects.
      set({
        ...(trimmed && { messages: trimmed.lists, historyComplete: trimmed.complete }),
        activeChannelId: channelId,
        unread: withUnread(unread, channelId, 0),
      });
      void get().markRead(channelId);
    },
    // Merges into the known channels. An id that is registered again takes the new server.
    registerChannels: (serverId, channelIds) =>
      set({
        channelServer: {
          ...get().channelServer,
          ...Object.fromEntries(channelIds.map(id => [id, serverId])),
        },
      }),
    setJumpTarget: jumpTarget => set({ jumpTarget }),

    markRead: marks.read,
    markChannelAsRead(channelId) {
      set({ unread: withUnread(get().unread, channelId, 0) });
      return get().markRead(channelId);
    },
    async seedUnread() {
      // Taken before the request, because messages can arrive or be read while the server's answer
      // is on its way.
      const askedAt = Date.now();
      const counted = await api.getUnread().catch(() => null);
      if (!counted) return;
      const { unread, activeChannelId } = get();
      const correct = marks.correct(counted.channels, unread, askedAt);
      // The server can still count messages in the channel the user is looking at. If it reports 2
      // there, the store shows 0 and the channel is marked as read again. Without an active
      // channel, the corrected counts are used unchanged.
      const isActiveBehind = activeChannelId !== null && (correct[activeChannelId] ?? 0) > 0;
      set({ unread: isActiveBehind ? withUnread(correct, activeChannelId, 0) : correct });
      if (isActiveBehind) void get().markRead(activeChannelId);
      useSocial.getState().setUnread(counted.conversations, askedAt);
    },

    async resync() {
      ignoreFailure(useServers.getState().load(), 'the list shown stays the last one known');
      const { directoryVersion, channelsVersion, membersVersion } = get();
      set({
        directoryVersion: directoryVersion + 1,
        channelsVersion: channelsVersion + 1,
        membersVersion: membersVersion + 1,
      });
      const hub = getHub();
      // `invoke` rejects on a hub that isn't connected, while the API requests below work without
      // it.
      if (hub.state === HubConnectionState.Connected) {
        void quietly(hub.invoke('RequestPresence'));
        const voiceChannelId = voice().joinedChannelId();
        if (voiceChannelId) void quietly(hub.invoke('RequestMusicState', voiceChannelId));
      }
      void useSocial.getState().resyncDms();
      voice().refreshElsewhere();
      void syncMutedChannels();
      // Must finish before the counts are seeded: `seedUnread` may mark the active channel as read
      // up to the newest message held, and with an old list that would be an old message.
      await histories.refreshAll(openChannelId);
      await get().seedUnread();
    },
  };
});
