import { create } from 'zustand';
import { createLatestCheck, createQueue, ignoreFailure, withTimeout } from '../async.ts';
import { createBackoff } from '../backoff.ts';
import { ensureConnected, getHub, pingHub, startHub, subscribeHubLost } from '../hub/chatHub.ts';
import { command, reliableCommand, silentCommand } from '../hub/commands.ts';
import { type MissedCause, subscribeMissed, subscribeSlept } from '../hub/missed.ts';
import { retryUntilAnswered } from '../hub/retryUntilAnswered.ts';
import { replaceConnectionIfSlow, superviseHub } from '../hub/supervision.ts';
import { combineStops } from '../listeners.ts';
import { dropGroup } from '../notifications/notify.ts';
import { api } from '../requests/api.ts';
import { Failure, isRefused, UNREACHABLE_TEXT } from '../requests/failure.ts';
import type { ChatData, ChatParts, ChatState } from './chatState.ts';
import { createChats, NO_CHATS } from './chats.ts';
import { subscribeChannelMessages } from './hubEvents/channelMessages.ts';
import { getChannelGroupKey, getTableGroupKey } from './hubEvents/channelNotifications.ts';
import { subscribeLostCounts } from './hubEvents/lostCounts.ts';
import { createJoinedChannels } from './joinedChannels.ts';
import { channelChanges } from './messageChanges.ts';
import { useSocial } from './social.ts';

/** After the server has counted the unread messages while new ones arrived, or without knowing what was read. */
const COUNT_AGAIN_MS = 1_000;

/** A later answer would include messages that came after the channel was marked as read. */
const READ_WITHIN_MS = 5_000;

/** What waits to be told of a channel that is being read. */
function dropGroups(channelId: string): void {
  dropGroup(getChannelGroupKey(channelId));
  dropGroup(getTableGroupKey(channelId));
}

const NOTHING_YET: ChatData = {
  ...NO_CHATS,
  connected: false,
  ready: false,
  isCounted: false,
  activeId: null,
  jumpTarget: null,
  sendNotice: null,
};

/** The live state of server channels. */
export const useChat = create<ChatState>()((set, get) => {
  /** The last channel that was active. It stays whole while the user looks away. */
  let openChannelId: string | null = null;

  /** A new connection first has to join the channels again. Loading waits for that: messages in between would be missing. */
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
    readNews: 'channelRead',
    onNewest(channelId) {
      if (channelId === get().activeId) void markSeen(channelId);
    },
    changes: channelChanges,
    hasThreads: true,
  });
  const { histories, unread, newestIn, showsNewest } = chats;
  const beginLook = createLatestCheck();
  /** Marks the channel on screen as read, up to the newest loaded message. */
  async function markSeen(channelId: string): Promise<void> {
    const newest = newestIn(channelId);
    if (newest > 0 || !get().unread[channelId] || histories.isBarred(channelId))
      return unread.markSeen(channelId, newest);
    // If no message is loaded, the unread ones are entries of a table, or messages that are still being loaded.
    const held = await retryUntilAnswered(() => api.history(channelId), { isWanted: beginLook() }).catch(
      () => null,
    );
    if (held?.length === 0 && newestIn(channelId) === 0) await unread.markSeen(channelId, 0);
  }
  const joined = createJoinedChannels(
    channelId => channelId in get().messages,
    channelId => channelId === openChannelId,
    // Messages between the loading of the history and the joining were missed.
    channelId => {
      void chats.pins.changed(channelId);
      return histories.isHeard(channelId);
    },
  );

  const beginSeed = createLatestCheck();
  const countTries = createBackoff(COUNT_AGAIN_MS);

  const parts: ChatParts = {
    ...chats,
    get,
    set,
    isJoined: joined.has,
    isOpen: channelId => channelId === openChannelId,
  };

  const post = createQueue();
  /**
   * Fails also when the server has refused. It says so in an event before it ends the call, without naming the call: so
   * there is one at a time.
   */
  const taken = async (call: () => Promise<unknown>): Promise<void> => {
    await ensureConnected();
    const { connectionId } = getHub();
    return post(async () => {
      // The connection was lost with what went before: that may have to be sent again, and must not be overtaken.
      if (getHub().connectionId !== connectionId) throw new Failure('unsent', UNREACHABLE_TEXT);
      const before = get().sendNotice;
      await replaceConnectionIfSlow(call());
      const { sendNotice } = get();
      if (sendNotice && sendNotice !== before) throw new Failure('refused', sendNotice.text);
    });
  };

  /** What is said without a connection is not counted until the server tells anew. */
  const showConnected = (connected: boolean) =>
    set(connected ? { connected } : { connected, isCounted: false });

  async function catchUp(cause: MissedCause): Promise<void> {
    if (cause !== 'sleep') {
      histories.connectionIsBack();
      joining = joined.joinAgain();
      set({ connected: true, ready: true });
    }
    await get().resync();
  }

  return {
    ...NOTHING_YET,

    start() {
      const stop = combineStops([
        subscribeChannelMessages(parts),
        subscribeLostCounts(parts),
        joined.start(),
        chats.pins.start(),
        unread.followWindows(),
        chats.followSleep(),
        // The server is asked at once.
        subscribeSlept(() => set({ isCounted: false })),
        subscribeHubLost(() => showConnected(false)),
        subscribeMissed(cause => void catchUp(cause)),
        superviseHub(showConnected),
      ]);
      if (getHub().state === 'Connected') void catchUp('start');
      else {
        void ignoreFailure(startHub(), 'the hub goes on trying by itself');
        // A notification may lead on before the connection is there: what is opened begins where the unread messages do.
        void get().seedUnread();
      }
      return () => {
        stop();
        set({ connected: false, ready: false });
      };
    },

    send: (channelId, content, attachment = null, replyToId = null) =>
      taken(() => getHub().invoke('SendMessage', channelId, content, attachment, replyToId)),
    forward: (channelId, ...message) =>
      taken(() => getHub().invoke('ForwardToChannel', channelId, ...message)),
    edit: command('EditMessage'),
    remove: reliableCommand('DeleteMessage'),
    react: (messageId, emoji, isMine) =>
      reliableCommand(isMine ? 'RemoveReaction' : 'AddReaction')(messageId, emoji),
    createPoll: (channelId, ...poll) => taken(() => getHub().invoke('CreatePoll', channelId, ...poll)),

    pin: reliableCommand('PinMessage'),
    votePoll: reliableCommand('VotePoll', false),
    addPollOption: command('AddPollOption'),
    editPoll: command('EditPoll'),
    endPoll: reliableCommand('EndPoll'),
    notifyTyping: silentCommand('Typing'),

    join: channelId => ignoreFailure(joined.join(channelId), 'it is joined again when the hub is back'),
    leave: channelId => ignoreFailure(joined.leave(channelId), 'a new connection starts without it'),

    ...chats.reading,

    setActiveChannel(channelId) {
      if (channelId !== null) {
        openChannelId = channelId;
        histories.trimAllBut(channelId);
      }
      set({ activeId: channelId });
      // What is not on screen yet is read once it is.
      if (channelId === null) return;
      joined.insist(channelId);
      dropGroups(channelId);
      unread.comeTo(channelId);
      // A jump that was never carried out must not happen at a later visit.
      if (get().jumpTarget?.channelId !== channelId) set({ jumpTarget: null });
      if (showsNewest(channelId)) void markSeen(channelId);
      // Unless they are there. Who could not read the history may be allowed to by now.
      void histories.open(channelId);
    },
    setJumpTarget: jumpTarget => set({ jumpTarget }),

    async markChannelAsRead(channelId) {
      dropGroups(channelId);
      const known = histories.hasNewest(channelId) ? newestIn(channelId) : 0;
      if (known > 0) return unread.markSeen(channelId, known);
      try {
        const newest = await withTimeout(READ_WITHIN_MS, api.history(channelId));
        await unread.markSeen(channelId, newest.at(-1)?.id ?? 0);
      } catch (error) {
        // The user may not read the channel's history, but it counts unread messages: then mark them all as read.
        if (isRefused(error)) await unread.markSeen(channelId, 0);
        else console.error('Could not mark the channel as read.', error);
      }
    },
    async seedUnread() {
      const isLatest = beginSeed();
      const askedAt = performance.now();
      let isRefusal = false;
      const counted = await retryUntilAnswered(api.getUnread, { isWanted: isLatest }).catch(failure => {
        isRefusal = isRefused(failure);
        return null;
      });
      const takeOver = () => {
        if (!counted || !isLatest()) return true;
        const { activeId: id } = get();
        const isOpen = id !== null && showsNewest(id);
        const seen = isOpen && newestIn(id) > 0 ? { id, newest: newestIn(id) } : null;
        const areChannelsRight = unread.takeOver(counted.channels, askedAt, seen);
        if (isOpen && !seen && get().unread[id]) void markSeen(id);
        return useSocial.getState().setUnread(counted.conversations, askedAt) && areChannelsRight;
      };
      takeOver();
      // Also when it was refused: otherwise nothing would ever be read. What got lost is asked for at the next connection.
      if ((counted || isRefusal) && isLatest() && !get().isCounted) set({ isCounted: true });
      // The answer may arrive before the messages that it counts. After a ping they have all arrived.
      await pingHub();
      if (takeOver()) return countTries.reset();
      void countTries.pause().then(() => {
        if (isLatest()) void get().seedUnread();
      });
    },

    async resync() {
      void get().seedUnread();
      await histories.refreshAll(openChannelId);
    },
  };
});
