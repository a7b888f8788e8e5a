import { create } from 'zustand';
import { createLatestCheck, createQueue, ignoreFailure } from '../async.ts';
import { createBackoff } from '../backoff.ts';
import { getHub, pingHub, startHub, subscribeHubLost } from '../hub/chatHub.ts';
import { command, silentCommand } from '../hub/commands.ts';
import { type MissedCause, subscribeMissed, subscribeSlept } from '../hub/missed.ts';
import { retryUntilAnswered } from '../hub/retryUntilAnswered.ts';
import { superviseHub } from '../hub/supervision.ts';
import { combineStops } from '../listeners.ts';
import { dropGroup } from '../notifications/notify.ts';
import { api } from '../requests/api.ts';
import { Failure, isRefused, UNREACHABLE_TEXT } from '../requests/failure.ts';
import type { ChatData, ChatParts, ChatState } from './chatState.ts';
import { createChats, NO_CHATS } from './chats.ts';
import { subscribeChannelMessages } from './hubEvents/channelMessages.ts';
import { getChannelGroupKey, getTableGroupKey } from './hubEvents/channelNotifications.ts';
import { startUnreadRecounts } from './hubEvents/unreadRecounts.ts';
import { createJoinedChannels } from './joinedChannels.ts';
import { channelChanges } from './messageChanges.ts';
import { useSocial } from './social.ts';

/**
 * First pause before the unread counts are requested again. That is needed if messages arrived or were read
 * while the server was counting.
 */
const RECOUNT_DELAY_MS = 1_000;

/** Drops the pending notifications of a channel that the user is reading. */
function dropGroups(channelId: string): void {
  dropGroup(getChannelGroupKey(channelId));
  dropGroup(getTableGroupKey(channelId));
}

const INITIAL_STATE: ChatData = {
  ...NO_CHATS,
  connected: false,
  ready: false,
  isCounted: false,
  activeId: null,
  jumpTarget: null,
  sendNotice: null,
};

/** The messages, unread counts and connection state of server channels. */
export const useChat = create<ChatState>()((set, get) => {
  /** The last active channel. It stays open, with all its loaded messages, while the window is in the background. */
  let openChannelId: string | null = null;

  /**
   * After a reconnect, the channels are joined again first. Loading waits for that, because messages sent
   * in between would be missed.
   */
  let joining = Promise.resolve();

  const chats = createChats({
    get,
    set,
    async request(...page) {
      await joining;
      return api.history(...page);
    },
    requestPins: api.channelPins,
    sendReadMark: (channelId, { messageId }) => api.markChannelRead(channelId, messageId),
    onNewestLoaded(channelId) {
      if (channelId === get().activeId) void markActiveRead(channelId);
    },
    changes: channelChanges,
    hasThreads: true,
  });
  const { histories, unread, getNewestId, isNewestVisible } = chats;
  /** Marks the channel on screen as read, up to the newest loaded message. */
  const markActiveRead = (channelId: string) => unread.markRead(channelId, getNewestId(channelId));

  const joined = createJoinedChannels(
    channelId => channelId in get().messages,
    channelId => channelId === openChannelId,
    // Messages may have been missed between loading the history and joining the channel.
    channelId => {
      void chats.pins.refresh(channelId);
      return histories.handleJoined(channelId);
    },
  );

  const startCount = createLatestCheck();
  const recountBackoff = createBackoff(RECOUNT_DELAY_MS);

  const parts: ChatParts = {
    ...chats,
    get,
    set,
    isJoined: joined.has,
    isOpen: channelId => channelId === openChannelId,
  };

  const enqueue = createQueue();
  /**
   * Runs a call that sends something, and rejects if the server refuses it. The server reports a refusal in an event just
   * before `call` resolves, without saying which call was refused. So only one call runs at a time.
   */
  const sendOnce = async (call: () => Promise<unknown>): Promise<void> => {
    await startHub();
    const { connectionId } = getHub();
    return enqueue(async () => {
      // The connection was replaced, and earlier calls may have been lost with the old one. They
      // have to be sent again first.
      if (getHub().connectionId !== connectionId) throw new Failure('unsent', UNREACHABLE_TEXT);
      const before = get().sendNotice;
      await call();
      const { sendNotice } = get();
      if (sendNotice && sendNotice !== before) throw new Failure('refused', sendNotice.text);
    });
  };

  /**
   * Messages that arrive at the server while this page is offline aren't counted here. The counts are unknown until
   * the server sends them again.
   */
  const showConnected = (connected: boolean) =>
    set(connected ? { connected } : { connected, isCounted: false });

  async function catchUp(cause: MissedCause): Promise<void> {
    if (cause !== 'sleep') {
      histories.handleReconnect();
      joining = joined.rejoinAll();
      set({ connected: true, ready: true });
    }
    await get().resync();
  }

  return {
    ...INITIAL_STATE,

    start() {
      const stop = combineStops([
        subscribeChannelMessages(parts),
        startUnreadRecounts(parts),
        joined.start(),
        chats.pins.start(),
        chats.subscribeSleep(),
        // After a sleep, the counts are unknown until the server has answered. They are requested immediately.
        subscribeSlept(() => set({ isCounted: false })),
        subscribeHubLost(() => showConnected(false)),
        subscribeMissed(cause => void catchUp(cause)),
        superviseHub(showConnected),
      ]);
      if (getHub().state === 'Connected') void catchUp('start');
      else {
        void ignoreFailure(startHub(), 'the hub keeps trying to connect');
        // A notification may open a chat before the hub connects. The chat needs its unread count to start at
        // the first unread message.
        void get().seedUnread();
      }
      return () => {
        stop();
        set({ connected: false, ready: false });
      };
    },

    send: (channelId, content, attachment = null, replyToId = null) =>
      sendOnce(() => getHub().invoke('SendMessage', channelId, content, attachment, replyToId)),
    forward: (channelId, ...message) =>
      sendOnce(() => getHub().invoke('ForwardToChannel', channelId, ...message)),
    edit: command('EditMessage'),
    remove: command('DeleteMessage'),
    react: (messageId, emoji, isMine) => command(isMine ? 'RemoveReaction' : 'AddReaction')(messageId, emoji),
    createPoll: (channelId, ...poll) => sendOnce(() => getHub().invoke('CreatePoll', channelId, ...poll)),

    pin: command('PinMessage'),
    votePoll: command('VotePoll'),
    addPollOption: command('AddPollOption'),
    editPoll: command('EditPoll'),
    endPoll: command('EndPoll'),
    notifyTyping: silentCommand('Typing'),

    join: channelId => ignoreFailure(joined.join(channelId), 'the channel is joined again on reconnect'),

    ...chats.reading,

    setActiveChannel(channelId) {
      if (channelId !== null) {
        openChannelId = channelId;
        histories.trimAllBut(channelId);
      }
      set({ activeId: channelId });
      // Nothing is marked as read while the window is in the background.
      if (channelId === null) return;
      dropGroups(channelId);
      unread.handleOpen(channelId);
      // Drop a jump that never happened, so that it doesn't happen on a later visit.
      if (get().jumpTarget?.channelId !== channelId) set({ jumpTarget: null });
      if (isNewestVisible(channelId)) void markActiveRead(channelId);
      // Loads the newest messages if they are missing. A user who wasn't allowed to read the history may be allowed to now.
      void histories.open(channelId);
    },
    setJumpTarget: jumpTarget => set({ jumpTarget }),

    async markChannelAsRead(channelId) {
      dropGroups(channelId);
      const loadedUpTo = histories.hasNewest(channelId) ? getNewestId(channelId) : 0;
      if (loadedUpTo > 0) return unread.markRead(channelId, loadedUpTo);
      try {
        const page = await api.history(channelId);
        await unread.markRead(channelId, page.at(-1)?.id ?? 0);
      } catch (error) {
        // Someone who isn't allowed to read the history still gets an unread count, so mark everything as read.
        if (isRefused(error)) await unread.markRead(channelId, 0);
        else console.error('Could not mark the channel as read.', error);
      }
    },
    async seedUnread() {
      const isLatest = startCount();
      const requestedAt = performance.now();
      const counted = await retryUntilAnswered(api.getUnread, { isWanted: isLatest }).catch(() => null);
      const applyCounts = () => {
        if (!counted || !isLatest()) return true;
        const { activeId: id } = get();
        const isOpen = id !== null && isNewestVisible(id);
        const visible = isOpen && getNewestId(id) > 0 ? { id, newest: getNewestId(id) } : null;
        const areChannelsFinal = unread.applyServerCounts(counted.channels, requestedAt, visible);
        if (isOpen && !visible && get().unread[id]) void markActiveRead(id);
        return useSocial.getState().setUnread(counted.conversations, requestedAt) && areChannelsFinal;
      };
      applyCounts();
      // Set this after a refusal, too: otherwise nothing would ever be marked as read.
      if (isLatest() && !get().isCounted) set({ isCounted: true });
      // The counts may arrive before the messages they include. After a ping, those messages have arrived, so the
      // counts are applied again.
      await pingHub();
      if (applyCounts()) return recountBackoff.reset();
      void recountBackoff.pause().then(() => {
        if (isLatest()) void get().seedUnread();
      });
    },

    async resync() {
      void get().seedUnread();
      await histories.refreshAll(openChannelId);
    },
  };
});
