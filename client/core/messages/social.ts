import { create } from 'zustand';
import { command, reliableCommand, silentCommand } from '../hub/commands.ts';
import { subscribeMissed } from '../hub/missed.ts';
import { replaceConnectionIfSlow } from '../hub/supervision.ts';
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

const NOTHING_YET: SocialData = {
  ...NO_CHATS,
  activeId: null,
};

/** What is said in the user's direct conversations. */
export const useSocial = create<SocialState>()((set, get) => {
  const chats = createChats({
    get,
    set,
    request: api.dmHistory,
    requestPins: api.dmPins,
    async sendReadMark(conversationId, { messageId, isUnread }) {
      const tell = isUnread ? api.markDirectUnread : api.markDirectRead;
      if (messageId > 0) await tell(conversationId, messageId);
    },
    readNews: 'directRead',
    onNewest(conversationId) {
      if (isSeen(conversationId)) void unread.readOn(conversationId, newestIn(conversationId));
    },
    changes: directChanges,
    hasThreads: false,
  });
  const { histories, unread, newestIn, showsNewest } = chats;

  /** What is not on screen yet is read once it is. */
  async function look(conversationId: string): Promise<void> {
    unread.comeTo(conversationId);
    const isLoaded = await histories.open(conversationId);
    // A user who has gone elsewhere meanwhile reads it when they come back.
    if (!isLoaded || !isSeen(conversationId)) return;
    dropGroup(getConversationGroupKey(conversationId));
    if (showsNewest(conversationId)) await unread.readOn(conversationId, newestIn(conversationId));
  }

  const isSeen = (conversationId: string) => conversationId === getVisibleConversation() && isUserActive();

  const parts: SocialParts = { ...chats, get, isSeen };

  return {
    ...NOTHING_YET,

    start: () =>
      combineStops([
        subscribeDirectMessages(parts),
        chats.pins.start(),
        unread.followWindows(),
        chats.followSleep(),
        subscribeMissed(cause => {
          if (cause !== 'sleep') histories.connectionIsBack();
          void histories.refreshAll(get().activeId);
        }),
      ]),

    async selectConvo(conversationId) {
      histories.trimAllBut(conversationId);
      set({ activeId: conversationId });
      if (conversationId === null) return;
      // The conversation may be new: somebody can call before they write.
      if (!conversationsNow().some(({ id }) => id === conversationId)) void conversations.reload();
      await look(conversationId);
    },
    ...chats.reading,

    setUnread(counts, askedAt) {
      const shown = getVisibleConversation();
      const seen =
        shown !== null && isSeen(shown) && showsNewest(shown) ? { id: shown, newest: newestIn(shown) } : null;
      // The server counts on in muted conversations; here they stay as they are.
      const { mutedChannels } = useSettings.getState();
      const heard = Object.entries(counts).map(([id, count]) =>
        mutedChannels.includes(id) ? [id, Math.min(count, get().unread[id] ?? 0)] : [id, count],
      );
      return unread.takeOver(Object.fromEntries(heard), askedAt, seen);
    },
    markConvoSeen: look,
    leaveMarked: unread.leaveMarked,
    markUnread(conversationId, messageId) {
      const said = get().messages[conversationId] ?? [];
      const again = said.filter(one => one.id >= messageId && countsAsUnread(one));
      return unread.markUnread(conversationId, messageId, again.length);
    },

    async send(conversationId, content, attachment = null, replyToId = null) {
      await command('SendDirectMessage', replaceConnectionIfSlow)(
        conversationId,
        content,
        attachment,
        replyToId,
      );
      // What was kept unread to be answered later has been answered.
      if (get().unread[conversationId] && isSeen(conversationId) && showsNewest(conversationId))
        void unread.markSeen(conversationId, newestIn(conversationId));
    },
    forward: command('ForwardToDirect', replaceConnectionIfSlow),
    createPoll: command('CreateDirectPoll', replaceConnectionIfSlow),
    edit: command('EditDirectMessage'),
    remove: reliableCommand('DeleteDirectMessage'),

    votePoll: reliableCommand('VoteDirectPoll', false),
    addPollOption: command('AddDirectPollOption'),
    endPoll: reliableCommand('EndDirectPoll'),
    notifyTyping: silentCommand('DirectTyping'),
    pin: reliableCommand('PinDirectMessage'),
    react: (messageId, emoji, isMine) =>
      reliableCommand(isMine ? 'RemoveDirectReaction' : 'AddDirectReaction')(messageId, emoji),
  };
});
