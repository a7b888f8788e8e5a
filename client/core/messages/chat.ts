import { HubConnectionState } from '@microsoft/signalr';
import { create } from 'zustand';
import { ignoreFailure, inTurn, latestOnly, oneAtATime } from '../async.ts';
import { getHub, type Missed, startHub, subscribeHubLost, subscribeMissed } from '../hub/chatHub.ts';
import { command, quietCommand } from '../hub/commands.ts';
import { hearHub } from '../hub/hearHub.ts';
import { answered, superviseHub } from '../hub/supervision.ts';
import { together } from '../listeners.ts';
import { api } from '../requests/api.ts';
import type { ChatData, ChatParts, ChatState } from './chatState.ts';
import { messageHistories } from './histories.ts';
import { hearChannelMessages } from './hubEvents/channelMessages.ts';
import { joinedChannels } from './joinedChannels.ts';
import { useSocial } from './social.ts';
import { unreadCounts } from './unreadCounts.ts';
import { validMessage, validPage } from './validMessage.ts';

/** After the server has counted the unread messages while new ones arrived. */
const COUNT_AGAIN_MS = 1_000;

const NOTHING_YET: ChatData = {
  connected: false,
  ready: false,
  messages: {},
  historyComplete: {},
  typing: {},
  pinned: {},
  unread: {},
  activeChannelId: null,
  jumpTarget: null,
  sendNotice: null,
};

/** The live state of server channels. */
export const useChat = create<ChatState>()((set, get) => {
  const unread = unreadCounts({
    get: () => get().unread,
    set: counts => set({ unread: counts }),
    // 0 stands for everything.
    tellServer: channelId => api.markChannelRead(channelId, get().messages[channelId]?.at(-1)?.id ?? 0),
  });
  /** The last channel that was active. It stays whole while the user looks away. */
  let openChannelId: string | null = null;

  const histories = messageHistories({
    read: () => ({ lists: get().messages, complete: get().historyComplete }),
    write: ({ lists, complete }) => set({ messages: lists, historyComplete: complete }),
    request: async (channelId, before) => validPage(await api.history(channelId, before)),
    onNews(channelId) {
      if (channelId === get().activeChannelId) void unread.markRead(channelId);
    },
  });
  // What was said between the loading of the history and the joining has reached nobody here.
  const joined = joinedChannels(histories.refresh);

  const beginSeed = latestOnly();

  const parts: ChatParts = {
    get,
    set,
    histories,
    isJoined: joined.has,
    isOpen: channelId => channelId === openChannelId,
    countUnread: unread.raise,
  };

  const post = inTurn();
  /**
   * Fails also when the server has refused. That it says in an event before it ends the call, and not of which call: so
   * there is one at a time.
   */
  const taken = (call: () => Promise<unknown>): Promise<void> =>
    post(async () => {
      const before = get().sendNotice;
      await answered(call());
      const { sendNotice } = get();
      if (sendNotice && sendNotice !== before) throw new Error(sendNotice.text);
    });

  const connectionLost = () => set({ connected: false });

  /** The server does not know yet which channels this connection wants to hear. */
  function connectionIsNew(): Promise<void> {
    histories.connectionIsBack();
    // Before the views learn of it and join channels themselves, each of which would be loaded once more.
    const joining = joined.joinAgain();
    set({ connected: true, ready: true });
    return joining;
  }

  async function catchUp(cause: Missed): Promise<void> {
    if (cause !== 'sleep') await connectionIsNew();
    await get().resync();
  }

  return {
    ...NOTHING_YET,

    start() {
      // Nobody could ever read what was unread in a channel that is gone.
      const forgetGoneChannels = () => void get().seedUnread();
      const stop = together([
        hearChannelMessages(parts),
        hearHub({ ChannelsChanged: forgetGoneChannels, ServersChanged: forgetGoneChannels }),
        subscribeHubLost(connectionLost),
        subscribeMissed(cause => void catchUp(cause)),
        superviseHub(connected => set({ connected })),
      ]);
      if (getHub().state === HubConnectionState.Connected) void catchUp('start');
      else void ignoreFailure(startHub(), 'the hub goes on trying by itself');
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
    remove: command('DeleteMessage'),
    addReaction: command('AddReaction'),
    removeReaction: command('RemoveReaction'),
    createPoll: (channelId, ...poll) => taken(() => getHub().invoke('CreatePoll', channelId, ...poll)),

    pin: quietCommand('PinMessage'),
    votePoll: quietCommand('VotePoll'),
    addPollOption: command('AddPollOption'),
    editPoll: command('EditPoll'),
    endPoll: quietCommand('EndPoll'),
    notifyTyping: quietCommand('Typing'),

    join: channelId => ignoreFailure(joined.join(channelId), 'it is joined again when the hub is back'),
    leave: channelId => ignoreFailure(joined.leave(channelId), 'a new connection starts without it'),

    loadHistory: histories.open,
    loadOlder: histories.loadOlder,
    catchUp: histories.catchUp,
    loadPins: oneAtATime(channelId =>
      ignoreFailure(
        api
          .channelPins(channelId)
          .then(pins => set({ pinned: { ...get().pinned, [channelId]: pins.map(validMessage) } })),
        'the pins shown stay the last ones known',
      ),
    ),

    setActiveChannel(channelId) {
      if (channelId !== null) {
        openChannelId = channelId;
        histories.trimAllBut(channelId);
        void unread.markSeen(channelId);
      }
      set({ activeChannelId: channelId });
    },
    setJumpTarget: jumpTarget => set({ jumpTarget }),

    markRead: unread.markRead,
    markChannelAsRead: unread.markSeen,
    async seedUnread() {
      const isLatest = beginSeed();
      const askedAt = performance.now();
      const counted = await api.getUnread().catch(() => null);
      if (!counted || !isLatest()) return;
      const areChannelsRight = unread.takeOver(counted.channels, askedAt, get().activeChannelId);
      const areConversationsRight = useSocial.getState().setUnread(counted.conversations, askedAt);
      if (areChannelsRight && areConversationsRight) return;
      setTimeout(() => isLatest() && get().seedUnread(), COUNT_AGAIN_MS);
    },

    async resync() {
      void get().seedUnread();
      await histories.refreshAll(openChannelId);
    },
  };
});
