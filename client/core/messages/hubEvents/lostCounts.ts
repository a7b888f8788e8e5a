import { createIdleTimers } from '../../async.ts';
import { subscribeHubEvents } from '../../hub/subscribeHubEvents.ts';
import { combineStops } from '../../listeners.ts';
import { useBlockedIds } from '../../people/blocks.ts';
import { subscribeOtherWindows } from '../../platform/otherWindows.ts';
import { useAuth } from '../../session/auth.ts';
import { syncMutedChannels } from '../../settings/mutedSync.ts';
import type { ChatParts } from '../chatState.ts';
import { useSocial } from '../social.ts';
import type { UnreadByChat } from '../unread/unreadCounts.ts';

/**
 * The server does not tell what was read or muted on another device, nor what was deleted in a channel that was never
 * opened.
 */
const LOOK_AGAIN_MS = 60_000;

/** After the last of several such events in a row. */
const COUNT_AGAIN_MS = 500;

/** Asks for the unread counts where only the server knows what has become of them. Gives the function that ends it. */
export function subscribeLostCounts({ get }: ChatParts): () => void {
  const waiting = createIdleTimers(COUNT_AGAIN_MS);
  const countAgain = (unread: UnreadByChat, chatId: string) => {
    if (unread[chatId]) waiting.restart('', () => get().seedUnread());
  };
  // What another window has read at once may be told to this one later.
  const readElsewhere = createIdleTimers(COUNT_AGAIN_MS);
  const isOwn = (authorId: string) => authorId === useAuth.getState().user?.id;
  // Unread messages of a channel that is gone could never be read. In one that is back, there may be some.
  const countAll = () => void get().seedUnread();
  const hear = subscribeHubEvents({
    ChannelsChanged: countAll,
    ServersChanged: countAll,
    RolesChanged: countAll,
    // That may have been an unread one.
    MessageDeleted: ({ channelId }) => countAgain(get().unread, channelId),
    DirectMessageDeleted: ({ conversationId }) => countAgain(useSocial.getState().unread, conversationId),
    // A message of the user's own from another device: most are written where one has just read.
    MessageReceived: ({ channelId, authorId }) => {
      if (isOwn(authorId)) countAgain(get().unread, channelId);
    },
    DirectMessageReceived: ({ conversationId, authorId }) => {
      if (isOwn(authorId)) countAgain(useSocial.getState().unread, conversationId);
    },
  });
  // What blocked people have said no longer counts.
  const follow = useBlockedIds.subscribe(countAll);
  const followWindows = combineStops([
    subscribeOtherWindows('channelRead', ({ chatId }) =>
      readElsewhere.restart(chatId, () => countAgain(get().unread, chatId)),
    ),
    subscribeOtherWindows('directRead', ({ chatId }) =>
      readElsewhere.restart(chatId, () => countAgain(useSocial.getState().unread, chatId)),
    ),
  ]);
  const looking = setInterval(() => {
    // Also in the background: that is where it would go on ringing.
    void syncMutedChannels();
    const counts = [get().unread, useSocial.getState().unread].flatMap(unread => Object.values(unread));
    if (!document.hidden && counts.some(count => count > 0)) void get().seedUnread();
  }, LOOK_AGAIN_MS);
  return combineStops([
    hear,
    follow,
    followWindows,
    readElsewhere.cancelAll,
    waiting.cancelAll,
    () => clearInterval(looking),
  ]);
}
