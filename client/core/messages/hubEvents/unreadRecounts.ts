import { debounce } from '../../async.ts';
import { subscribeHubEvents } from '../../hub/subscribeHubEvents.ts';
import { combineStops } from '../../listeners.ts';
import { blocks } from '../../people/blocks.ts';
import { useAuth } from '../../session/auth.ts';
import type { ChatParts } from '../chatState.ts';
import { useSocial } from '../social.ts';
import type { UnreadByChat } from '../unread/unreadCounts.ts';

/**
 * How often the counts are checked. The server sends no event when something is read on another device, or when a message is
 * deleted in a channel that was never opened here.
 */
const RECOUNT_EVERY_MS = 60_000;

/** Debounce delay after an event. */
const RECOUNT_DELAY_MS = 500;

/** Requests the unread counts again after changes that this page can't count itself. Returns a function that stops it. */
export function startUnreadRecounts({ get }: ChatParts): () => void {
  const recountNow = () => void get().seedUnread();
  const recountSoon = debounce(recountNow, RECOUNT_DELAY_MS);
  const recount = (unread: UnreadByChat, chatId: string) => {
    if (unread[chatId]) recountSoon();
  };
  const isOwn = (authorId: string) => authorId === useAuth.getState().user?.id;
  const stopEvents = subscribeHubEvents({
    // Unread messages in a deleted channel could never be read. A channel that the user can see again
    // may have unread messages.
    ChannelsChanged: recountNow,
    ServersChanged: recountNow,
    RolesChanged: recountNow,
    // The deleted message may have been unread.
    MessageDeleted: ({ channelId }) => recount(get().unread, channelId),
    DirectMessageDeleted: ({ conversationId }) => recount(useSocial.getState().unread, conversationId),
    // The user has sent a message from another device. They have probably read the channel there, too.
    MessageReceived: ({ channelId, authorId }) => {
      if (isOwn(authorId)) recount(get().unread, channelId);
    },
    DirectMessageReceived: ({ conversationId, authorId }) => {
      if (isOwn(authorId)) recount(useSocial.getState().unread, conversationId);
    },
  });
  // Messages of blocked people don't count.
  const stopBlocks = blocks.store.subscribe(
    ({ data = [] }, { data: before = [] }) => data.length !== before.length && recountNow(),
  );
  const hasUnread = () =>
    [get().unread, useSocial.getState().unread].some(unread => Object.values(unread).some(Boolean));
  const interval = setInterval(() => {
    if (!document.hidden && hasUnread()) recountNow();
  }, RECOUNT_EVERY_MS);
  return combineStops([stopEvents, stopBlocks, recountSoon.cancel, () => clearInterval(interval)]);
}
