/*
 * Turns hub events into a store's record of who is writing: lists of users per channel, and one
 * flag per direct conversation. Each sign of typing shows the writer and restarts a timer. The
 * writer is hidden when that timer runs out or when their message arrives.
 */
import { hearHub } from '../hub/hearHub.ts';
import { mayCallUser } from '../people/blocks.ts';
import { useAuth } from '../session/auth.ts';
import { slidingTimers } from '../slidingTimers.ts';
import type { ChatParts } from './chatState.ts';
import type { SocialParts } from './socialState.ts';

/** Someone counts as writing until this long after the last sign of it, or until the message is there. */
const SHOWN_MS = 4_000;

export function hearChannelTyping({ get, set }: ChatParts): () => void {
  const shown = slidingTimers(SHOWN_MS);
  const typers = (channelId: string) => get().typing[channelId] ?? [];
  const show = (channelId: string, userIds: readonly string[]) =>
    set({ typing: { ...get().typing, [channelId]: userIds } });
  // The same user can be writing in two channels at once, so each pair needs its own timer.
  const keyOf = (channelId: string, userId: string) => `${channelId} ${userId}`;

  function hide(channelId: string, userId: string): void {
    shown.cancel(keyOf(channelId, userId));
    const others = typers(channelId).filter(id => id !== userId);
    // This runs for every received message, so the state is written only if the author was in the
    // list.
    if (others.length < typers(channelId).length) show(channelId, others);
  }
  return hearHub({
    UserTyping: ({ channelId, userId }) => {
      if (!mayCallUser(userId)) return;
      if (!typers(channelId).includes(userId)) show(channelId, [...typers(channelId), userId]);
      // Stands outside the condition above, so that a repeated sign extends the time without
      // listing the user twice.
      shown.restart(keyOf(channelId, userId), () => hide(channelId, userId));
    },
    MessageReceived: ({ channelId, authorId }) => hide(channelId, authorId),
  });
}

export function hearDirectTyping({ get, set }: SocialParts): () => void {
  const shown = slidingTimers(SHOWN_MS);
  const show = (conversationId: string, isTyping: boolean) => {
    if (isTyping !== (get().dmTyping[conversationId] ?? false)) {
      set({ dmTyping: { ...get().dmTyping, [conversationId]: isTyping } });
    }
  };
  return hearHub({
    DirectTyping: ({ conversationId }) => {
      show(conversationId, true);
      shown.restart(conversationId, () => show(conversationId, false));
    },
    DirectMessageReceived: ({ conversationId, authorId }) => {
      // The user's own message says nothing about whether the other side is still writing.
      if (authorId === useAuth.getState().user?.id) return;
      shown.cancel(conversationId);
      show(conversationId, false);
    },
  });
}
