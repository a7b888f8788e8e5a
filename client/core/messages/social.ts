/*
 * Holds the messages, pins and unread counts of direct conversations in a zustand store.
 * createChats provides the shared handling of histories and counts, working on this store through
 * get and set, while the code here adds the requests and hub commands for direct messages.
 * Messages come in through hub events and loaded pages, and what the user does goes out as hub
 * commands. A conversation is marked as read on opening only if it is visible, the window is
 * active and its end is in view. Events arrive after start has been called, until the function
 * that it returns is called.
 */
import { create } from 'zustand';
import { type DirectMessage, VOICE_INVITE_MIME } from '#contract/chat/direct.ts';
import { command, silentCommand } from '../hub/commands.ts';
import { subscribeMissed } from '../hub/missed.ts';
import { combineStops } from '../listeners.ts';
import { getVisibleConversation, isUserActive } from '../notifications/focus.ts';
import { dropGroup } from '../notifications/notify.ts';
import { api } from '../requests/api.ts';
import { useSettings } from '../settings/settings.ts';
import { createChats, NO_CHATS } from './chats.ts';
import { conversations, conversationsNow } from './conversations.ts';
import { getConversationGroupKey, subscribeDirectMessages } from './hubEvents/directMessages.ts';
import { directChanges } from './messageChanges.ts';
import type { SocialData, SocialParts, SocialState } from './socialState.ts';
import { countsAsUnread } from './unread/countsAsUnread.ts';

const INITIAL_STATE: SocialData = {
  ...NO_CHATS,
  activeId: null,
};

/** The messages and unread counts of the user's direct conversations. */
export const useSocial = create<SocialState>()((set, get) => {
  const chats = createChats({
    get,
    set,
    request: api.dmHistory,
    requestPins: api.dmPins,
    async sendReadMark(conversationId, { messageId, isUnread }) {
      // Ids of 0 or less are dropped, as there is no message to mark then.
      const send = isUnread ? api.markDirectUnread : api.markDirectRead;
      if (messageId > 0) await send(conversationId, messageId);
    },
    onNewestLoaded(conversationId) {
      // Must not run before createChats has returned, because unread and isSeen get their values
      // after that.
      if (isSeen(conversationId)) void unread.markVisibleRead(conversationId, getNewestId(conversationId));
    },
    changes: directChanges,
    hasThreads: false,
  });
  const { histories, unread, getNewestId, isNewestVisible } = chats;

  /** Marks a conversation as read once its newest messages are loaded and visible. */
  async function readVisible(conversationId: string): Promise<void> {
    unread.handleOpen(conversationId);
    const isLoaded = await histories.open(conversationId);
    // If the user has left in the meantime, the conversation is marked as read when they return.
    if (!isLoaded || !isSeen(conversationId)) return;
    dropGroup(getConversationGroupKey(conversationId));
    // The notifications go away as soon as the user looks at the conversation, but someone who has
    // scrolled up hasn't seen the newest messages, so these stay unread.
    if (isNewestVisible(conversationId))
      await unread.markVisibleRead(conversationId, getNewestId(conversationId));
  }

  const isSeen = (conversationId: string) => conversationId === getVisibleConversation() && isUserActive();

  const parts: SocialParts = { ...chats, get, isSeen };

  return {
    ...INITIAL_STATE,

    start: () =>
      combineStops([
        subscribeDirectMessages(parts),
        chats.pins.start(),
        chats.subscribeSleep(),
        subscribeMissed(cause => {
          // After sleep alone, the reconnect handling is skipped, but the histories are refreshed
          // for either cause.
          if (cause !== 'sleep') histories.handleReconnect();
          void histories.refreshAll(get().activeId);
        }),
      ]),

    async selectConvo(conversationId) {
      // Passing null closes the open conversation, and then nothing is loaded or marked as read.
      histories.trimAllBut(conversationId);
      set({ activeId: conversationId });
      if (conversationId === null) return;
      // A new conversation may not be in the list yet, because people can call each other before they write.
      if (!conversationsNow().some(({ id }) => id === conversationId)) void conversations.reload();
      await readVisible(conversationId);
    },
    ...chats.reading,

    setUnread(counts, requestedAt) {
      const visibleId = getVisibleConversation();
      const visible =
        visibleId !== null && isSeen(visibleId) && isNewestVisible(visibleId)
          ? { id: visibleId, newest: getNewestId(visibleId) }
          : null;
      // The server also counts messages in muted conversations, but this page doesn't.
      const { mutedChannels } = useSettings.getState();
      // For a muted conversation the count can fall but not rise. If the server says 2 and the
      // page has 1, it stays 1.
      const updated = Object.entries(counts).map(([id, count]) =>
        mutedChannels.includes(id) ? [id, Math.min(count, get().unread[id] ?? 0)] : [id, count],
      );
      return unread.applyServerCounts(Object.fromEntries(updated), requestedAt, visible);
    },
    markConvoSeen: readVisible,
    releaseMarkedUnread: unread.releaseMarkedUnread,
    markUnread(conversationId, messageId) {
      // Counts what is loaded, so the message to mark should be in the list. Own messages don't
      // add to the number: after "two", "mine" and "three", marking "two" gives 2.
      const loaded = get().messages[conversationId] ?? [];
      const unreadAgain = loaded.filter(one => one.id >= messageId && countsAsUnread(one));
      return unread.markUnread(conversationId, messageId, unreadAgain.length);
    },
    // Marks conversations as read whose unread messages are all invites to this channel. With 3
    // unread, the last 3 messages that count are checked. If fewer are loaded or one is something
    // else, the conversation stays unread. The colon in the comparison keeps channel 12 from
    // matching an address that ends in ":112".
    markInvitesRead(channelId) {
      const isInvite = ({ attachmentType, attachmentUrl }: DirectMessage) =>
        attachmentType === VOICE_INVITE_MIME && attachmentUrl?.endsWith(`:${channelId}`);
      for (const [conversationId, count] of Object.entries(get().unread)) {
        if (count === 0) continue;
        const newest = (get().messages[conversationId] ?? []).filter(countsAsUnread).slice(-count);
        if (newest.length === count && newest.every(isInvite))
          void unread.markRead(conversationId, getNewestId(conversationId));
      }
    },

    async send(conversationId, content, attachment = null, replyToId = null) {
      // Awaited first, so that a message that couldn't be sent leaves the unread count as it was.
      await command('SendDirectMessage')(conversationId, content, attachment, replyToId);
      // The user had kept the conversation unread to reply later. Now they have replied.
      if (get().unread[conversationId] && isSeen(conversationId) && isNewestVisible(conversationId))
        void unread.markRead(conversationId, getNewestId(conversationId));
    },
    forward: command('ForwardToDirect'),
    createPoll: command('CreateDirectPoll'),
    edit: command('EditDirectMessage'),
    remove: command('DeleteDirectMessage'),

    votePoll: command('VoteDirectPoll'),
    addPollOption: command('AddDirectPollOption'),
    endPoll: command('EndDirectPoll'),
    notifyTyping: silentCommand('DirectTyping'),
    pin: command('PinDirectMessage'),
    react: (messageId, emoji, isMine) =>
      command(isMine ? 'RemoveDirectReaction' : 'AddDirectReaction')(messageId, emoji),
  };
});
